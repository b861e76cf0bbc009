#pragma once

#include "kit/Routes.h"
#include "share/base/Sharer.h"
#include "share/clients/QQApi.h"

/// Hands an item to QQ at once, without a form, and asks QQ for logins.
class TencentQQSharer : public Sharer {
public:
    static bool isQQInstalled() { return !QQApi::appId().isEmpty() && QQApi::isInstalled(); }
    /// False when QQ cannot be asked. `loginDoneWithData` is called only when the person agrees.
    static bool login(Owner owner, LoginDelegate loginDoneWithData);

    QString name() const override { return "TencentQQSharer"; }
    QString title() const override { return "QQ"; }
    bool isAvailable() const override { return isQQInstalled(); }

private:
    void show() override { send(); }
    void send() override;
    void sendStatus();
    void sendImage();
    void hand(const QQApi::Content& content);
    void handleSendResult(QQApi::SendResult result);
};
