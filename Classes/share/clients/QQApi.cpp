/*
 * Passes content and login requests to the QQ app through PeerCall. sendReq() first checks what it
 * needs and reports the first thing that is missing; only then does it open QQ, whose answer
 * arrives later through the callback. Both calls name returnScheme() as the way back.
 */
#include "share/clients/QQApi.h"

#include "share/KLShareConfigurator.h"
#include "share/base/PeerApps.h"
#include "share/base/PeerCall.h"

using Percent::Fields;

namespace {

/// Empty when what matters is missing.
Fields fieldsOf(const QQApi::Content& content)
{
    using enum QQApi::Content::Kind;
    // News and pictures share these fields, and any of them may be empty. Only the content proper
    // decides whether there is something to send: a News without a url gives no fields, even with
    // a title and a preview.
    const Fields card{{"title", content.title},
                      {"description", content.description},
                      {"preview_url", content.previewImageUrl},
                      {"thumb", PeerCall::pack(content.previewImageData)}};
    if (content.kind == Text && !content.text.isEmpty())
        return {{"type", "text"}, {"text", content.text}};
    if (content.kind == News && !content.url.isEmpty())
        return Fields{{"type", "news"}, {"url", content.url}} + card;
    if (content.kind == Image && !content.imageData.isEmpty())
        return Fields{{"type", "image"}, {"image", PeerCall::pack(content.imageData)}} + card;
    return {};
}

} // namespace

QString QQApi::appId()
{
    return KLShareConfigurator::shared().text("tencentQQAppId");
}

QString QQApi::returnScheme()
{
    // An id of 1234 gives "tencent1234". Without an id the result is empty rather than the bare
    // prefix.
    return appId().isEmpty() ? QString() : "tencent" + appId();
}

bool QQApi::isInstalled()
{
    return PeerApps::canOpen(PeerApps::kQQ) && PeerApps::canOpen(PeerApps::kQQApi);
}

QQApi::SendResult QQApi::sendReq(Owner owner, const Content& content, std::function<void(int)> onResp)
{
    // These are the two conditions of isInstalled(), tested one by one so that the caller can tell
    // a missing app from one that does not take messages.
    if (!PeerApps::canOpen(PeerApps::kQQ))
        return SendResult::NotInstalled;
    if (!PeerApps::canOpen(PeerApps::kQQApi))
        return SendResult::ApiNotSupported;
    if (appId().isEmpty())
        return SendResult::AppNotRegistered;
    // No fields means that the content for its kind is missing, so QQ is not opened for nothing.
    const Fields fields = fieldsOf(content);
    if (fields.isEmpty())
        return SendResult::ContentMissing;
    const bool opened =
        PeerCall::start(owner, PeerApps::kQQApi, "send", Fields{{"appid", appId()}} + fields, returnScheme(),
                        [onResp](const PeerCall::Answer& answer) { onResp(PeerCall::codeOf(answer)); });
    return opened ? SendResult::Sent : SendResult::Failed;
}

bool QQApi::authorize(Owner owner, const QStringList& permissions,
                      std::function<void(const QString&, const QString&)> granted)
{
    return PeerCall::start(owner, PeerApps::kQQApi, "authorize", {{"appid", appId()}, {"scope", permissions.join(',')}},
                           returnScheme(), [granted](const PeerCall::Answer& answer) {
                               // An answer without a token is dropped silently, so a caller must
                               // not wait for `granted` to learn that the person declined.
                               if (!answer["access_token"].isEmpty())
                                   granted(answer["openid"], answer["access_token"]);
                           });
}
