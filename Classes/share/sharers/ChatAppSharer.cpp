/*
 * Prepares an item and hands it to another app. A link is shortened first, and proceed() resumes
 * the share from the callback; a picture skips the form and is shrunk before sending. Both ways
 * end in handedOver(), which waits for the app or fails.
 */
#include "share/sharers/ChatAppSharer.h"

#include "core/Setting.h"
#include "share/base/SharePicture.h"

void ChatAppSharer::logout() const
{
    Setting<QVariantMap>(userInfoKey()).clear();
}

bool ChatAppSharer::prepareItem()
{
    if (isLink())
        shortenURL([this] { proceed(); });
    return !isLink();
}

void ChatAppSharer::show()
{
    if (isPicture())
        return send();
    status = isLink() ? item.title + ": " + item.url : item.text;
    showForm();
}

void ChatAppSharer::send()
{
    if (!isPicture())
        return handedOver(sendStatus());
    displayActivity("正在打开" + title());
    SharePicture::shrink(this, item.image, largestPicture_,
                         [this](const QByteArray& jpeg) { handedOver(sendImage(jpeg)); });
}

void ChatAppSharer::handedOver(bool opened)
{
    if (opened)
        waitForPeer();
    else
        sendDidFail("无法交给" + title());
}
