#pragma once

#include "share/brelo/BRMessages.h"

#include <QImage>

class BRApiDelegate {
public:
    virtual ~BRApiDelegate() = default;

    /// `type` tells which request or response it is.
    virtual void onReceiveRequest(const BRBaseReq&) {}
    virtual void onReceiveResponse(const BRBaseResp&) {}
};

struct BRShareAppInfo {
    QString appID;
    QString appName;
    QImage appIcon;
};

/// For the receiving side, which remembers the apps that have written to it.
class BRAppCacheDelegate {
public:
    virtual ~BRAppCacheDelegate() = default;

    virtual bool appInfoCached(const QString& appID) = 0;
    virtual bool saveAppInfos(const QList<BRShareAppInfo>& infos) = 0;
    virtual void saveAppInfo(const BRShareAppInfo&) {}
};

/// Exchanges messages with Brelo: each side writes one to the clipboard and wakes the other by a link. Main thread.
class BRAPIManager {
public:
    /// What Brelo itself registers with.
    static constexpr auto kBreloOwnID = "6f1d2c84-9b3a-4e57-a0c6-58d7e1b2f309";

    static BRAPIManager& sharedManager();

    /// Leaves the clipboard alone: the app introduces itself with each message that it sends.
    void registerApp(const QString& appID);
    QString appID() const { return appID_; }
    bool isBreloApp() const { return isBreloApp_; }

    static QString urlForThirdpart(const QString& appID) { return appID + "://product=brelo"; }
    static QString urlForOpenBrelo();
    static QString urlForBreloShare();

    /// Whether the other side was opened. Nothing is written for a message that is invalid or not addressed.
    bool send(BRMessage message);
    /// Whether the link is this app's and a message was there. A message is delivered once.
    bool handleOpenURL(const QString& link, BRApiDelegate& delegate);

    /// Tells the console and Brelo's log why a message was refused.
    void log(const QString& text) const;

    /// Not owned. It is handed the apps that it does not know yet.
    void setCacheDelegate(BRAppCacheDelegate* delegate);
    std::optional<BRShareAppInfo> infoFromAppID(const QString& appID) const;

private:
    BRAPIManager() = default;

    QCborMap getAppRegisterInfoDic() const;
    bool setMessageToPasteBoard(auto& message);
    BRMessage getMessageFromPasteBoard();
    void saveAppInfos();

    QString appID_;
    bool isBreloApp_ = false;
    BRAppCacheDelegate* cacheDelegate_ = nullptr;
};
