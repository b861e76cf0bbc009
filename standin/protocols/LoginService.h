#pragma once

#include "standin/StandIn.h"

#include <QNetworkCookie>

struct evp_pkey_st;

namespace standin {

/// The account service under /login/acc/, which speaks HTTPS only, with its login and registration pages.
///
/// A session is not a record but a signed account id, so that it stays good from one run of the stand-in to the next.
class LoginService {
public:
    static constexpr auto kDemoAccount = "demo@example.org";
    static constexpr auto kDemoPassword = "demo";
    /// Whom the peer apps' tokens stand for.
    static constexpr auto kQQAccount = "QQ用户@cqq";
    static constexpr auto kSinaAccount = "微博用户@tsina";

    explicit LoginService(StandIn& server);

    /// The name is the account's id too; its part before the "@" is the nickname.
    void addAccount(const QString& name, const QString& password);
    void lock(const QString& name) { accounts_[name].locked = true; }
    /// Ends every session that has been given out.
    void expireSessions() { ++generation_; }

    /// The account whose session cookies the request carries; empty when there is none. For other protocols.
    QString accountOf(const Request& request) const;
    /// The cookies that a login to this account would leave.
    QList<QNetworkCookie> cookiesFor(const QString& account) const;

private:
    struct Account {
        QString digest;
        bool locked = false;
        int failures = 0;
    };
    /// A one-time id that was handed out, and the account that has been proved for it.
    struct Ticket {
        QString key;
        QString account;
        QString kind;
    };

    Reply login(const Request& request);
    Reply loginEncrypted(const Request& request);
    Reply loginWithToken(const Request& request);
    Reply loginPage(const Request& request);
    Reply registrationPage(const Request& request);
    Reply issueTicket(const Request& request);
    Reply poll(const Request& request);
    Reply checkSession(const Request& request);
    Reply handOver(const Request& request);
    Reply arrive(const Request& request);

    /// The service's code for a refusal; 0 when the credentials are right.
    int refusalOf(const QString& name, const QString& digest);
    Reply judge(const QString& name, const QString& digest);
    Reply welcome(const QString& account, QJsonObject reply = {}) const;
    Reply withCookies(Reply reply, const QString& account) const;
    QByteArray sign(const QByteArray& purpose, const QString& account) const;
    QString signer(const QByteArray& purpose, const QByteArray& signedId) const;
    QString accountOfCookies(const QByteArray& session, const QByteArray& login) const;

    StandIn& server_;
    QMap<QString, Account> accounts_;
    QMap<QString, Ticket> tickets_;
    int generation_ = 0;
    std::shared_ptr<evp_pkey_st> rsaKey_;
};

} // namespace standin
