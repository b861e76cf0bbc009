#pragma once

#include "core/Multipart.h"
#include "share/KLShareConfigurator.h"
#include "share/base/StoredLogin.h"

/// The login to a service that gives a bearer token for a code from its page, and the requests that carry the token.
/// It holds nothing but its configuration, so a copy is as good as the original.
class OAuth2Client {
public:
    struct Session {
        QString accessToken;
        QDateTime expirationDate;
        QString userId;
        QString refreshToken;
    };
    struct Login {
        std::optional<Session> session;
        /// Why there is no session; nothing when the person has declined.
        std::optional<Http::Response> failure;
    };
    using LoginDone = std::function<void(const Login&)>;

    OAuth2Client(QString title, ShareService service, const QString& storeKey);

    const ShareService& service() const { return service_; }
    Session session() const;
    bool isAuthValid() const;
    void storeAuthData(const Session& session) const;
    void logOut() const { stored_.clear(); }

    /// Renews a session that has run out, or else presents the service's page. Stores nothing.
    void authorize(Owner owner, const QStringList& permissions, LoginDone done) const;

protected:
    /// Nothing without a token.
    static std::optional<Session> sessionOf(const QJsonObject& grant);
    /// A form, or a multipart body when there is a file. After a refusal the token is forgotten before `done` is told.
    void post(Owner owner, const QString& path, const Percent::Fields& fields, std::optional<Multipart::Part> file,
              Http::Done done) const;

private:
    void showPage(Owner owner, const QStringList& permissions, LoginDone done) const;
    void forgetRefusedToken(const Http::Response& refusal) const;
    void requestToken(Owner owner, const Percent::Fields& grant, LoginDone done) const;

    QString title_;
    ShareService service_;
    StoredLogin stored_;
};
