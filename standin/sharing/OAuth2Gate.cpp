/*
 * Hands out codes and bearer tokens, and lets requests through to the handlers by them.
 * authorize() answers a consent with a one-time code, accessToken() swaps that for what grant()
 * makes, and route() admits a request whose token is still in tokens_. Nothing drops a token when
 * its announced time is up; only revokeTokens() does.
 */
#include "standin/sharing/OAuth2Gate.h"

#include "standin/sharing/Pages.h"

namespace standin {

OAuth2Gate::OAuth2Gate(StandIn& server, Service service) : server_(server), service_(std::move(service))
{
    server.route(service_.root + "/oauth2/authorize", [this](const Request& request) { return authorize(request); });
    server.route(service_.root + "/oauth2/access_token",
                 [this](const Request& request) { return accessToken(request); });
}

void OAuth2Gate::route(const QString& path, StandIn::Handler handler)
{
    server_.route(service_.root + path, [this, handler](const Request& request) {
        if (request.secure() && knows(tokenOf(request)))
            return handler(request);
        return Reply::json(QJsonObject{{"error_code", 100}, {"error_msg", "授权已过期"}}, service_.refusalStatus);
    });
}

QString OAuth2Gate::tokenOf(const Request& request) const
{
    if (!service_.takesTokenAsField)
        return QString(request.header("Authorization")).remove("Bearer ");
    // A part wins over a form field. With neither, the token is empty and knows() does not find
    // it.
    const QByteArray part = request.part("access_token");
    return part.isEmpty() ? request.form("access_token") : part;
}

QJsonObject OAuth2Gate::grant()
{
    return {{"access_token", *tokens_.insert(randomId())},
            {"refresh_token", *vouchers_.insert(randomId())},
            {"expires_in", kTokenSeconds},
            {"uid", "1001"}};
}

void OAuth2Gate::revokeTokens()
{
    tokens_.clear();
    // Without this a refresh token would still buy a new grant.
    vouchers_.clear();
}

Reply OAuth2Gate::authorize(const Request& request)
{
    if (request.query("client_id") != service_.key)
        return plainPage(service_.title, "<p>未注册的应用");
    if (request.method != "POST")
        return consentPage(service_.title);
    Percent::Fields answer{{"state", request.query("state")}};
    if (request.form("agree").isEmpty())
        answer.emplaceBack("error", "access_denied");
    else
        answer.append({"code", *vouchers_.insert(randomId())});
    // Expects a redirect_uri without a query of its own, as the "?" is added here.
    return Reply::redirect(request.query("redirect_uri") + '?' + Percent::query(answer));
}

Reply OAuth2Gate::accessToken(const Request& request)
{
    const bool isApp = request.secure() && request.form("client_id") == service_.key &&
                       request.form("client_secret") == service_.secret;
    const QString voucher = request.form(request.form("grant_type") == "refresh_token" ? "refresh_token" : "code");
    // isApp is tested first, so a wrong secret does not spend the voucher. remove() is true just
    // once for each, which bars a second use.
    return isApp && vouchers_.remove(voucher) ? Reply::json(grant())
                                              : Reply::json(QJsonObject{{"error", "invalid_grant"}}, 400);
}

} // namespace standin
