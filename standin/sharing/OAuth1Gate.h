#pragma once

#include "standin/StandIn.h"

#include <QSet>

namespace standin {

/// The OAuth 1.0 side of a service: hands out tokens, and checks signatures without any of the app's code.
class OAuth1Gate {
public:
    struct Service {
        QString title;
        QString key;
        QString secret;
        QString requestTokenPath;
        QString authorizePath;
        QString accessTokenPath;
        /// Takes the OAuth values in the query only, and ends its page on an address of its own.
        bool isTencent = false;
        /// To a token that it does not know.
        Reply refusal = {.status = 401, .body = "Unauthorized"};
    };

    OAuth1Gate(StandIn& server, Service service);

    const Service& service() const { return service_; }
    /// `handler` sees only requests over HTTPS that are signed once, with a good access token.
    void route(const QString& path, StandIn::Handler handler);
    void revokeTokens() { tokens_.clear(); }

    /// Tokens from now on say that they last this many seconds, and come with a handle to renew them.
    int tokenSeconds = 0;

private:
    struct Token {
        QString secret;
        bool isAccess = false;
        QString callback;
        QString verifier;
        QString sessionHandle;
    };
    using Values = QMultiMap<QString, QString>;

    /// Every signed value; nothing when the signature is wrong or was seen before.
    std::optional<Values> verified(const Request& request);
    Reply requestToken(const Request& request);
    Reply authorize(const Request& request);
    Reply accessToken(const Request& request);
    Reply issue(Token token);

    StandIn& server_;
    const Service service_;
    QMap<QString, Token> tokens_;
    QSet<QString> nonces_;
};

} // namespace standin
