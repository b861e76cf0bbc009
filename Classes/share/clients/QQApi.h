#pragma once

#include "core/Lifetime.h"

#include <QString>

/// The way to the QQ app.
namespace QQApi {

struct Content {
    enum class Kind { Text, News, Image };

    Kind kind = Kind::Text;
    QString text;
    QString url;
    QString title;
    QString description;
    QString previewImageUrl;
    QByteArray previewImageData;
    QByteArray imageData;
};

enum class SendResult {
    Failed = -1,
    Sent,
    NotInstalled,
    ApiNotSupported,
    KindInvalid,
    ContentMissing,
    ContentInvalid,
    AppNotRegistered,
};

/// Empty when none is configured.
QString appId();
/// The scheme of QQ's answers.
QString returnScheme();
/// Installed, and new enough to take messages.
bool isInstalled();

/// Only after `Sent` does QQ answer: 0 for sent, -2 when the person went back.
SendResult sendReq(Owner owner, const Content& content, std::function<void(int code)> onResp);
/// False when QQ could not be opened. `granted` is called only when the person agrees.
bool authorize(Owner owner, const QStringList& permissions,
               std::function<void(const QString& openId, const QString& accessToken)> granted);

} // namespace QQApi
