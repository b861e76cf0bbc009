#pragma once

#include "ads/client/KLAd.h"
#include "core/MainQueue.h"

#include <QJsonArray>

class KLAdsDelegate {
public:
    virtual ~KLAdsDelegate() = default;

    /// A check has ended, well or not, and its pictures are on the disk.
    virtual void KLAdsAreDownloaded() {}
};

/// Keeps the lists of the app's own ads up to date, with their pictures, and hands the ads out. Main thread.
/// Without an ad server it has no ads and asks for none.
class KLAdsManager {
public:
    struct BootAd {
        KLAd ad;
        /// How long it stays at launch.
        std::chrono::seconds interval;
    };

    static KLAdsManager& sharedInstance();

    /// Not owned.
    KLAdsDelegate* delegate = nullptr;

    /// Takes up the stored lists of this server, and checks for new ones soon and then every five minutes. May be
    /// called again.
    void startAdsManager();
    /// Also cancels a check that is under way.
    void stopTimer();
    /// Goes on checking after a stop. The first check comes soon, unless the lists are still fresh.
    void startTimer();
    /// Checks now, unless there is no network, or it is a mobile one and the lists are less than an hour old.
    void timerFired();

    // Whoever shows an ad counts its impression.

    /// The boot ad that is running, if its picture is there. Counts as one of the day's.
    std::optional<BootAd> getBootAd();
    /// Whether `getBootAd` would answer one. Counts nothing.
    bool hasBootAd() const;
    /// The banners in turn.
    std::optional<KLAd> getBannerAd();

private:
    using Parser = void (KLAdsManager::*)(const QJsonArray&);

    const KLAd* getTodayBootAd() const;
    void checkAds();
    void fetchList(const QUrl& url, Parser parse, std::function<void(bool succeeded)> done);
    void parseBootAds(const QJsonArray& reply);
    void parseBannerAds(const QJsonArray& reply);
    void setBannerAds(QList<KLAd> ads);
    void downloadImages(QList<KLAd> ads);
    void loadAds();
    void saveAds() const;

    QList<KLAd> bootAds_;
    QList<KLAd> bannerAds_;
    qsizetype bannerIndex_ = 0;
    /// Of the last check in which both lists came.
    QDateTime lastRequestTime_;
    Timer timer_;
    Lifetime check_;
    Lifetime missingPicture_;
};
