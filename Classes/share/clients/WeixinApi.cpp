/*
 * Passes a text or a picture to the WeChat app through PeerCall and hands the code of its answer
 * to the callback.
 */
#include "share/clients/WeixinApi.h"

#include "share/KLShareConfigurator.h"
#include "share/base/PeerApps.h"
#include "share/base/PeerCall.h"

QString WeixinApi::appId()
{
    return KLShareConfigurator::shared().text("tencentWeixinAppId");
}

bool WeixinApi::isInstalled()
{
    return PeerApps::canOpen(PeerApps::kWeixin) && PeerApps::canOpen(PeerApps::kWeixinApi);
}

bool WeixinApi::sendReq(Owner owner, const Message& message, std::function<void(int)> onResp)
{
    Percent::Fields fields{{"appid", appId()}, {"scene", QString::number(message.scene)}, {"text", message.text}};
    // The image decides the kind. Without it the title, description and thumbnail are not sent,
    // even if they are set; with it the text still goes along.
    if (!message.imageData.isEmpty()) {
        fields += Percent::Fields{{"title", message.title},
                                  {"description", message.description},
                                  {"thumb", PeerCall::pack(message.thumbData)},
                                  {"image", PeerCall::pack(message.imageData)}};
    }
    // The app's id serves as the return scheme as it stands, without a prefix.
    return PeerCall::start(owner, PeerApps::kWeixinApi, "send", fields, appId(),
                           [onResp](const PeerCall::Answer& answer) { onResp(PeerCall::codeOf(answer)); });
}
