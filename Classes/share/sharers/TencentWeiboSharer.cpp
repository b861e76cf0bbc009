/*
 * Logs a person in to Tencent Weibo and posts a status there, with or without a picture. The three
 * token steps each supply a request or a page to the base class, which passes the result of one
 * into the next. Both kinds of post end in one signed request, whose answer finishes the share or
 * fails it and may end the login.
 */
#include "share/sharers/TencentWeiboSharer.h"

#include "core/Json.h"
#include "share/base/Refusal.h"
#include "share/base/SharePicture.h"
#include "share/sharers/TencentOAuthView.h"
#include "share/sharers/TencentSignedRequest.h"
#include "stats/StatManager.h"

#include <QNetworkInterface>

using Method = SignedRequest::Method;

TencentWeiboSharer::TencentWeiboSharer()
    : MicroBlogSharer("tencentWeibo", {"/cgi-bin/request_token", "/cgi-bin/authorize", "/cgi-bin/access_token"})
{
}

QString TencentWeiboSharer::getIPAddress()
{
    // The first IPv4 address on a running link that is not the loopback wins. A link with only
    // IPv6 addresses is passed over for the next.
    for (const QNetworkInterface& link : QNetworkInterface::allInterfaces()) {
        if (!(link.flags() & QNetworkInterface::IsRunning) || (link.flags() & QNetworkInterface::IsLoopBack))
            continue;
        for (const QNetworkAddressEntry& entry : link.addressEntries()) {
            if (entry.ip().protocol() == QAbstractSocket::IPv4Protocol)
                return entry.ip().toString();
        }
    }
    return "error";
}

void TencentWeiboSharer::share()
{
    StatManager::sharedInstance().onShare2();
    MicroBlogSharer::share();
}

std::unique_ptr<SignedRequest> TencentWeiboSharer::requestTokenRequest() const
{
    auto request = std::make_unique<TencentSignedRequest>(service, endpoints.requestToken, OAuthToken(), Method::Get);
    // Parameters set here are covered by the signature, since `prepare` reads them only when the
    // request is built.
    request->parameters = {{"oauth_callback", service.callback}};
    return request;
}

std::shared_ptr<OAuthView> TencentWeiboSharer::authorizeView(const QString& requestKey)
{
    return makeScreen<TencentOAuthView>(
        this, title(), service.url(endpoints.authorize + '?' + Percent::query({{"oauth_token", requestKey}})));
}

std::unique_ptr<SignedRequest> TencentWeiboSharer::accessTokenRequest(const OAuthToken& token,
                                                                      const OAuthView::Values& answer) const
{
    auto request = std::make_unique<TencentSignedRequest>(service, endpoints.accessToken, token, Method::Get);
    request->parameters = {{"oauth_verifier", answer["v"]}};
    return request;
}

void TencentWeiboSharer::send()
{
    sendDidStart();
    if (isPicture())
        sendImage();
    else
        sendStatus("/api/t/add", {});
}

void TencentWeiboSharer::sendImage()
{
    SharePicture::compress(this, item.image, [this](const QByteArray& jpeg) {
        // The status stands in the form as well as among the query parameters that `sendStatus`
        // adds.
        sendStatus("/api/t/add_pic",
                   Multipart::encode({{"pic", jpeg, "pic", "image/jpg"}, {"content", status.toUtf8()}}, kBoundary));
    });
}

void TencentWeiboSharer::sendStatus(const QString& path, std::optional<Multipart::Body> body)
{
    // Parameters must be complete before `prepare`, which computes both the query and the
    // signature from them.
    TencentSignedRequest signer(service, path, accessToken(), Method::Post);
    signer.parameters = {{"format", "json"}, {"clientip", getIPAddress()}, {"content", status}};
    signer.body = body;
    Http::Request request = signer.prepare();
    // The boundary comes from the body itself, so the header names the one that separates its
    // parts. A post without a picture has no body and needs no such header.
    if (body)
        request.headers = {{"Content-Type", "multipart/form-data;  charset=utf-8; boundary=" + body->boundary}};

    Http::send(this, request, [this](const Http::Response& response) {
        // Success takes both a good HTTP status and a `ret` of "0". A good status with `ret` "1"
        // logs the person out and fails the share; with no `ret` at all, the login ends only if
        // `refusalIn` sees a refusal.
        const QString result = Json::text(Json::parse(response.body)["ret"]);
        if (response.ok() && result == "0")
            return sendDidFinish();
        // Nothing else would ever ask for a new token.
        if (!result.isEmpty() || refusalIn(response))
            logout();
        response.answered() ? sendDidFail() : sendDidFail(response);
    });
}
