/*
 * Builds requests for Brelo and matches its answer to the share that asked. hand() records the
 * sharer in waiting once a request has gone out, handleOpenURL() passes an incoming link to that
 * sharer if it still lives, and onReceiveResponse() clears the record and reports the code.
 */
#include "share/sharers/CorvaneBreloSharer.h"

#include "share/KLShareConfigurator.h"

namespace {

/// The clipboard carries one message, so only the last to send can be answered.
std::weak_ptr<CorvaneBreloSharer> waiting;

} // namespace

QString CorvaneBreloSharer::appId()
{
    return KLShareConfigurator::shared().text("corvaneBreloAppId");
}

bool CorvaneBreloSharer::isAvailable() const
{
    return !appId().isEmpty() && BRApi::isBRAppInstalled() && BRApi::isBRAppSupportApi();
}

bool CorvaneBreloSharer::handleOpenURL(const QString& link)
{
    const auto sharer = waiting.lock();
    return sharer && Owner(*sharer).alive() && BRApi::handleOpenURL(link, *sharer);
}

SendMessageToBRReq CorvaneBreloSharer::newRequest() const
{
    BRApi::registerApp(appId());
    SendMessageToBRReq request;
    request.scene = scene();
    return request;
}

bool CorvaneBreloSharer::sendStatus()
{
    SendMessageToBRReq request = newRequest();
    request.bText = true;
    request.text = status;
    return hand(request);
}

bool CorvaneBreloSharer::sendImage(const QByteArray& jpeg)
{
    SendMessageToBRReq request = newRequest();
    request.message = BRMediaMessage{item.cnTitle, item.enTitle, jpeg, BRImageObject{.imageData = jpeg}};
    return hand(request);
}

bool CorvaneBreloSharer::hand(const SendMessageToBRReq& request)
{
    if (!BRApi::sendReq(request))
        return false;
    // Only after a successful send, so a request that fails leaves an earlier share waiting.
    waiting = std::static_pointer_cast<CorvaneBreloSharer>(shared_from_this());
    return true;
}

void CorvaneBreloSharer::onReceiveResponse(const BRBaseResp& response)
{
    // Cleared before the answer is passed on, so a later link finds nobody waiting.
    waiting.reset();
    peerDidAnswer(response.code);
}
