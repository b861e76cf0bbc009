#pragma once

#include "core/Lifetime.h"

#include <QString>

/// The way to the WeChat app.
namespace WeixinApi {

struct Message {
    /// 0 for a chat, 1 for the friends' timeline.
    int scene = 0;
    QString text;
    /// Of a picture.
    QString title;
    QString description;
    QByteArray thumbData;
    /// Empty for a text.
    QByteArray imageData;
};

/// Also the scheme of WeChat's answers; empty when none is configured.
QString appId();
/// Installed, and new enough to take messages.
bool isInstalled();
/// False when WeChat could not be opened. The code of its answer is 0 for sent and -2 when the person went back.
bool sendReq(Owner owner, const Message& message, std::function<void(int code)> onResp);

} // namespace WeixinApi
