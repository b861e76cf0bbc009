/*
 * Logs a person in with OAuth 2 and sends requests under the bearer token. authorize() tries the
 * refresh token first and otherwise shows the service's page, whose code requestToken() exchanges
 * for a session. The caller must store that session with storeAuthData() before post() can use it,
 * because post() reads the token from the store. Callbacks that need the client capture a copy, so
 * they do not depend on the original still being there.
 */
#include "share/clients/OAuth2Client.h"

#include "core/Clock.h"
#include "core/Json.h"
#include "share/base/Refusal.h"
#include "share/screens/OAuthView.h"

#include <QUuid>

using Percent::Fields;

// The store takes the host from the member, since the parameter has been moved from by then. This
// relies on service_ being declared before stored_.
OAuth2Client::OAuth2Client(QString title, ShareService service, const QString& storeKey)
    : title_(std::move(title)), service_(std::move(service)), stored_(storeKey, service_.host)
{
    // The page and the exchange of the code must name the same callback, so the default is settled
    // once, here.
    if (service_.callback.isEmpty())
        service_.callback = service_.host + "/oauth2/done";
}

OAuth2Client::Session OAuth2Client::session() const
{
    const QVariantMap values = stored_();
    return {values["AccessTokenKey"].toString(), values["ExpirationDateKey"].toDateTime(),
            values["UserIDKey"].toString(), values["refresh_token"].toString()};
}

void OAuth2Client::storeAuthData(const Session& session) const
{
    stored_.set({{"AccessTokenKey", session.accessToken},
                 {"ExpirationDateKey", session.expirationDate},
                 {"UserIDKey", session.userId},
                 {"refresh_token", session.refreshToken}});
}

// This looks only at the stored values and does not ask the service. A token that expires at 13:00
// is no longer valid at 13:00 exactly.
bool OAuth2Client::isAuthValid() const
{
    const Session stored = session();
    return !stored.accessToken.isEmpty() && stored.expirationDate > Clock::now();
}

// The service gives a lifetime, which is kept as a moment: 3600 seconds granted at 12:00 expire at
// 13:00. Only the access token is required; the other values may be empty.
std::optional<OAuth2Client::Session> OAuth2Client::sessionOf(const QJsonObject& grant)
{
    const Session session{Json::text(grant["access_token"]), Clock::now().addSecs(Json::integer(grant["expires_in"])),
                          Json::text(grant["uid"]), Json::text(grant["refresh_token"])};
    return session.accessToken.isEmpty() ? std::nullopt : std::optional(session);
}

void OAuth2Client::authorize(Owner owner, const QStringList& permissions, LoginDone done) const
{
    const QString refreshToken = session().refreshToken;
    if (refreshToken.isEmpty())
        return showPage(owner, permissions, done);
    requestToken(owner, {{"grant_type", "refresh_token"}, {"refresh_token", refreshToken}},
                 [=, client = *this](const Login& login) {
                     // If the service has answered but gave no token, the refresh token is of no
                     // use and the person is asked on the page. Without an answer the page would
                     // hardly load either, so the failure goes to the caller.
                     if (login.failure && login.failure->answered())
                         client.showPage(owner, permissions, done);
                     else
                         done(login);
                 });
}

void OAuth2Client::showPage(Owner owner, const QStringList& permissions, LoginDone done) const
{
    // A fresh random value goes out with each page and must come back with the code, which ties
    // the answer to this very login.
    const QString state = QUuid::createUuid().toString(QUuid::Id128);
    const Fields query{{"client_id", service_.key},
                       {"redirect_uri", service_.callback},
                       {"response_type", "code"},
                       {"scope", permissions.join(' ')},
                       {"state", state}};
    const auto view = makeScreen<OAuthView>(owner, title_, service_.url("/oauth2/authorize?" + Percent::query(query)),
                                            service_.callback);
    view->onCancel = [done] { done({}); };
    view->onFinish = [=, client = *this](const OAuthView::Values& answer) {
        // An answer with another state or without a code counts as declined: the login has neither
        // session nor failure.
        if (answer["state"] != state || answer["code"].isEmpty())
            return done({});
        client.requestToken(owner,
                            {{"grant_type", "authorization_code"},
                             {"code", answer["code"]},
                             {"redirect_uri", client.service_.callback}},
                            done);
    };
    view->show();
}

void OAuth2Client::requestToken(Owner owner, const Fields& grant, LoginDone done) const
{
    const Fields app{{"client_id", service_.key}, {"client_secret", service_.secret}};
    Http::Request request = Http::Request::form(service_.url("/oauth2/access_token"), app + grant);
    request.cookies = false;
    Http::send(owner, request, [done](const Http::Response& response) {
        const auto session = response.ok() ? sessionOf(Json::parse(response.body).toObject()) : std::nullopt;
        // A successful response without an access token is a failure as well, and carries that
        // response.
        done(session ? Login{.session = session} : Login{.failure = response});
    });
}

void OAuth2Client::post(Owner owner, const QString& path, const Fields& fields, std::optional<Multipart::Part> file,
                        Http::Done done) const
{
    Http::Request request = Http::Request::form(service_.url(path), fields);
    // The multipart request replaces the form altogether, so the cookie setting and the
    // Authorization header must come after this block. The fields go first and the file last.
    if (file) {
        QList<Multipart::Part> parts;
        for (const auto& [name, value] : fields)
            parts.append({name, value.toUtf8()});
        request = Multipart::encode(parts << *file).request(request.url);
    }
    request.cookies = false;
    request.headers.append({"Authorization", "Bearer " + session().accessToken.toUtf8()});
    Http::send(owner, request, [client = *this, done](const Http::Response& response) {
        // The stored login changes before the caller hears of it, so a check of isAuthValid()
        // inside `done` already sees the token gone.
        if (refusalIn(response))
            client.forgetRefusedToken(response);
        done(response);
    });
}

/// Services do not agree on how to say that it is the token they refuse. Unless the status says so, it may have been
/// the text: then the login can be renewed without asking the person.
void OAuth2Client::forgetRefusedToken(const Http::Response& refusal) const
{
    // A 401 drops the refresh token too, so the next authorize() goes straight to the page.
    if (refusal.status == 401)
        return logOut();
    // Only the access token is emptied. isAuthValid() is false from then on, while the refresh
    // token stays for authorize() to use.
    Session spent = session();
    spent.accessToken.clear();
    storeAuthData(spent);
}
