/*
 * Turns the shared item into one QQ content and gives it to the installed client. A picture is
 * first shrunk to bytes, while text and links go as they stand. Both paths meet in `hand`, and the
 * result of sending decides whether the share goes on waiting for QQ or ends as failed.
 */
#include "share/sharers/TencentQQSharer.h"

#include "share/base/SharePicture.h"
#include "ui/screens/Alert.h"
#include "util/KLUtils.h"

using Kind = QQApi::Content::Kind;

namespace {

constexpr qsizetype kLargestPicture = 32'768;

QString describe(QQApi::SendResult result)
{
    using enum QQApi::SendResult;
    // The three kinds of bad content share one message, and a result without a case of its own
    // gets the general one.
    switch (result) {
    case NotInstalled: return "未安装手Q";
    case ApiNotSupported: return "API接口不支持";
    case KindInvalid:
    case ContentMissing:
    case ContentInvalid: return "发送参数错误";
    case AppNotRegistered: return "App未注册";
    default: return "发送失败";
    }
}

} // namespace

bool TencentQQSharer::login(Owner owner, LoginDelegate loginDoneWithData)
{
    // Without QQ the `&&` stops before `authorize`, so the delegate is not called. The inner
    // lambda holds its own copy of the delegate, which may be needed after this method has
    // returned.
    return isQQInstalled() &&
           QQApi::authorize(owner, {"get_simple_userinfo"}, [=](const QString& openId, const QString& token) {
               loginDoneWithData({OutsideLogin::Service::QQ, token, openId});
           });
}

void TencentQQSharer::send()
{
    if (isPicture())
        sendImage();
    else
        sendStatus();
}

void TencentQQSharer::sendStatus()
{
    if (KLUtils::isURLVaild(item.imageUrl) && !item.url.isEmpty())
        hand({.kind = Kind::News, .url = item.url, .title = item.title, .previewImageUrl = item.imageUrl});
    else
        hand({.text = isLink() ? item.title + ": " + item.url : item.text});
}

void TencentQQSharer::sendImage()
{
    displayActivity("正在打开QQ");
    SharePicture::shrink(this, item.image, kLargestPicture, [this](const QByteArray& jpeg) {
        if (item.url.isEmpty())
            return hand({.kind = Kind::Image, .previewImageData = jpeg, .imageData = jpeg});
        hand({.kind = Kind::News,
              .url = item.url,
              .title = item.cnTitle,
              .description = item.enTitle,
              .previewImageData = jpeg});
    });
}

void TencentQQSharer::hand(const QQApi::Content& content)
{
    handleSendResult(QQApi::sendReq(this, content, [this](int code) { peerDidAnswer(code); }));
}

void TencentQQSharer::handleSendResult(QQApi::SendResult result)
{
    // `Sent` does not end the share, because QQ's answer comes later as a code to `peerDidAnswer`.
    // Other results get no such wait and end it here.
    if (result == QQApi::SendResult::Sent)
        return waitForPeer();
    Alert::show(Owner::app(), "分享失败", describe(result), {{"取消", Choice::Role::Cancel}});
    end({ShareOutcome::Kind::Failed, describe(result)});
}
