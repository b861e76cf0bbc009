#pragma once

#include "standin/StandIn.h"

#include <QSet>

namespace standin {

/// The OAuth 2.0 side of a service, under `root`/oauth2/: a page that gives a code, and bearer tokens for it.
class OAuth2Gate {
public:
    struct Service {
        QString title;
        QString key;
        QString secret;
        QString root;
        /// Looks for the token among the fields, not in the header.
        bool takesTokenAsField = false;
        /// With which it refuses a token.
        int refusalStatus = 401;
    };

    static constexpr int kTokenSeconds = 3600;

    OAuth2Gate(StandIn& server, Service service);

    const Service& service() const { return service_; }
    /// `handler` sees only requests over HTTPS with a good token.
    void route(const QString& path, StandIn::Handler handler);
    /// What the service's page, or its app, ends with.
    QJsonObject grant();
    bool knows(const QString& token) const { return tokens_.contains(token); }
    void revokeTokens();

private:
    QString tokenOf(const Request& request) const;
    Reply authorize(const Request& request);
    Reply accessToken(const Request& request);

    StandIn& server_;
    const Service service_;
    /// Codes and refresh tokens: each is good for one grant.
    QSet<QString> vouchers_;
    QSet<QString> tokens_;
};

} // namespace standin
