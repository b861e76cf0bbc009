/*
 * Passes a status or a picture message to the WeChat client, whose later answer goes to
 * `peerDidAnswer`.
 */
#pragma once

#include "share/clients/WeixinApi.h"
#include "share/sharers/ChatAppSharer.h"

class TencentWeixinSharer : public ChatAppSharer {
public:
    TencentWeixinSharer() : ChatAppSharer(32'768) {}

    QString name() const override { return "TencentWeixinSharer"; }
    QString title() const override { return "微信"; }
    bool isAvailable() const override { return !WeixinApi::appId().isEmpty() && WeixinApi::isInstalled(); }

private:
    bool sendStatus() override { return hand({.scene = scene(), .text = status}); }

    bool sendImage(const QByteArray& jpeg) override
    {
        /* Members are filled by position, so this line depends on their order in
           `WeixinApi::Message`. The same picture bytes fill two of them. */
        return hand({scene(), item.title, item.cnTitle, item.enTitle, jpeg, jpeg});
    }

    bool hand(const WeixinApi::Message& message)
    {
        return WeixinApi::sendReq(this, message, [this](int code) { peerDidAnswer(code); });
    }
};
