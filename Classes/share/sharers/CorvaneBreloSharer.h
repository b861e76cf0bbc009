#pragma once

#include "share/brelo/BRApi.h"
#include "share/sharers/ChatAppSharer.h"

class CorvaneBreloSharer : public ChatAppSharer, private BRApiDelegate {
public:
    CorvaneBreloSharer() : ChatAppSharer(65'536) {}

    /// Also the scheme of Brelo's answers; empty when none is configured.
    static QString appId();
    /// False, leaving the clipboard alone, when no share waits for Brelo.
    static bool handleOpenURL(const QString& link);

    QString name() const override { return "CorvaneBreloSharer"; }
    QString title() const override { return "Brelo"; }
    bool isAvailable() const override;

private:
    bool sendStatus() override;
    bool sendImage(const QByteArray& jpeg) override;
    SendMessageToBRReq newRequest() const;
    bool hand(const SendMessageToBRReq& request);
    void onReceiveResponse(const BRBaseResp& response) override;
};
