/*
 * Wins a token by the OAuth 1.0 steps and then sends requests signed with it. promptAuthorization
 * either refreshes a stored login or goes through tokenRequest, tokenAuthorize and tokenAccess,
 * each started by the answer to the one before. Both ways store their result with storeAccessToken
 * and report through authDidFinish or sendDidFail; closing the service's page reports a cancel.
 * The token is read from the stored login whenever a request is built, so a logout counts from the
 * next request on.
 */
#include "share/base/OAuthSharer.h"

#include "core/Clock.h"
#include "core/Json.h"
#include "share/base/Refusal.h"
#include "share/base/SharePicture.h"
#include "ui/screens/Alert.h"

using Method = SignedRequest::Method;

namespace {

const QString kSessionHandle = QStringLiteral("oauth_session_handle");

OAuthView::Values valuesOf(const Http::Response& response)
{
    // A line break at the end of the body would stay on the last value:
    // "oauth_token=a&oauth_token_secret=b\n" would give a secret that signs wrongly. A failed
    // response gives no values, which tokenOf turns into null.
    const Percent::Fields fields = response.ok() ? Percent::parseQuery(response.text().trimmed()) : Percent::Fields();
    return {fields.begin(), fields.end()};
}

std::optional<OAuthToken> tokenOf(const OAuthView::Values& values)
{
    const OAuthToken token{values["oauth_token"], values["oauth_token_secret"]};
    return token.key.isEmpty() || token.secret.isEmpty() ? std::nullopt : std::optional(token);
}

} // namespace

OAuthSharer::OAuthSharer(const QString& configurationPrefix, Endpoints endpoints)
    : service(KLShareConfigurator::shared().service(configurationPrefix)), endpoints(std::move(endpoints))
{
}

// ---- Authorisation

OAuthToken OAuthSharer::accessToken() const
{
    const QVariantMap stored = login()();
    return {stored["key"].toString(), stored["secret"].toString()};
}

// A login without "expires" does not run out. One stored at 12:00 for 3600 seconds holds until
// 13:00; after that its key and session handle are still stored, so promptAuthorization can
// refresh it.
bool OAuthSharer::isAuthorized() const
{
    const QVariant expires = login()().value("expires");
    return !accessToken().key.isEmpty() && (!expires.isValid() || expires.toDateTime() > Clock::now());
}

void OAuthSharer::promptAuthorization()
{
    if (login()().value(kSessionHandle).toString().isEmpty())
        tokenRequest();
    else
        refreshToken();
}

void OAuthSharer::refreshToken()
{
    const auto request = accessTokenRequest(accessToken(), {});
    request->extraOAuthParameters.append({kSessionHandle, login()().value(kSessionHandle).toString()});
    Http::send(this, request->prepare(), [this](const Http::Response& response) {
        if (storeAccessToken(response))
            return authDidFinish();
        // Without an answer nothing is known against the old token, so it stays for another try.
        // An answer that brings no token ends the old login, and the person goes through the
        // service's page again.
        if (!response.answered())
            return sendDidFail(response);
        logout();
        tokenRequest();
    });
}

std::unique_ptr<SignedRequest> OAuthSharer::requestTokenRequest() const
{
    auto request = std::make_unique<SignedRequest>(service, endpoints.requestToken, OAuthToken(), Method::Post);
    if (!service.callback.isEmpty())
        request->extraOAuthParameters = {{"oauth_callback", service.callback}};
    return request;
}

void OAuthSharer::tokenRequest()
{
    displayActivity("正在连接" + title());
    Http::send(this, requestTokenRequest()->prepare(), [this](const Http::Response& response) {
        hideActivity();
        if (const auto token = tokenOf(valuesOf(response)))
            tokenAuthorize(*token);
        else
            sendDidFail(response);
    });
}

QString OAuthSharer::authorizeAddress(const QString& requestKey) const
{
    Percent::Fields query{{"oauth_token", requestKey}};
    if (!service.callback.isEmpty())
        query.append({"oauth_callback", service.callback});
    return service.host + endpoints.authorize + '?' + Percent::query(query);
}

std::shared_ptr<OAuthView> OAuthSharer::authorizeView(const QString& requestKey)
{
    return makeScreen<OAuthView>(this, title(), authorizeAddress(requestKey), service.callback);
}

void OAuthSharer::tokenAuthorize(const OAuthToken& requestToken)
{
    const auto view = authorizeView(requestToken.key);
    view->onCancel = [this] { authDidCancel(); };
    // The request token is kept here because the access token request is signed with its secret,
    // which the page does not hand back.
    view->onFinish = [this, requestToken](const OAuthView::Values& answer) {
        if (answer.contains("denied") || answer.contains("error"))
            authDidCancel();
        else
            tokenAccess(requestToken, answer);
    };
    view->show();
}

std::unique_ptr<SignedRequest> OAuthSharer::accessTokenRequest(const OAuthToken& token,
                                                               const OAuthView::Values& answer) const
{
    auto request = std::make_unique<SignedRequest>(service, endpoints.accessToken, token, Method::Post);
    if (answer.contains("oauth_verifier"))
        request->extraOAuthParameters = {{"oauth_verifier", answer["oauth_verifier"]}};
    return request;
}

void OAuthSharer::tokenAccess(const OAuthToken& requestToken, const OAuthView::Values& answer)
{
    displayActivity("正在授权");
    Http::send(this, accessTokenRequest(requestToken, answer)->prepare(), [this](const Http::Response& response) {
        if (storeAccessToken(response))
            authDidFinish();
        else
            sendDidFail(response);
    });
}

bool OAuthSharer::storeAccessToken(const Http::Response& response) const
{
    const OAuthView::Values values = valuesOf(response);
    const auto token = tokenOf(values);
    if (!token)
        return false;
    // The handle is stored even when it is empty: promptAuthorization takes an empty one to mean
    // that there is nothing to refresh with.
    QVariantMap stored{{"key", token->key}, {"secret", token->secret}, {kSessionHandle, values[kSessionHandle]}};
    // A missing or unreadable lifetime reads as 0 and leaves "expires" out.
    if (const int seconds = values["oauth_expires_in"].toInt(); seconds > 0)
        stored["expires"] = Clock::now().addSecs(seconds);
    login().set(stored);
    return true;
}

// ---- Sending

SignedRequest OAuthSharer::post(const QString& path) const
{
    return {service, path, accessToken(), Method::Post};
}

void OAuthSharer::handleUnsuccessfulTicket(const Http::Response& response)
{
    logout();
    sendDidFail(response);
}

void OAuthSharer::sendAndReport(const Http::Request& request)
{
    Http::send(this, request, [this](const Http::Response& response) {
        // The refusal is looked for first, as it can come with status 200. It ends the login, and
        // so does an answered failure such as 500. No answer at all, or a 200 whose body is not
        // JSON, says nothing about the tokens and leaves them.
        if (refusalIn(response) || (response.answered() && !response.ok()))
            handleUnsuccessfulTicket(response);
        else if (response.ok() && !Json::parse(response.body).isUndefined())
            sendDidFinish();
        else
            sendDidFail(response);
    });
}

void OAuthSharer::uploadPicture(std::function<Http::Request(const QByteArray&)> request, const QString& addressMember,
                                const QString& refusal, std::function<void(const QString&)> next)
{
    const auto uploaded = [=, this](const Http::Response& response) {
        if (refusalIn(response))
            logout();
        // Given as text, this is a plain failure even if the upload may have arrived.
        if (refusalIn(response) || !response.ok())
            return sendDidFail(refusal);
        const QString address = Json::text(Json::parse(response.body)[addressMember]);
        // Without an address only the text would go out, so the person is asked first. A quiet
        // share has nobody to ask and goes on with an empty address, as a profile update does.
        if (!address.isEmpty() || item.profileUpdate || quiet)
            return next(address);
        Alert::show(this, "图片上传失败", "只发送文字。", {{"继续", Choice::Role::Default, [next] { next({}); }}});
    };
    SharePicture::compress(this, item.image,
                           [=, this](const QByteArray& jpeg) { Http::send(this, request(jpeg), uploaded); });
}
