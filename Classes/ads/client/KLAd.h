#pragma once

#include <QDateTime>
#include <QJsonObject>
#include <QVariantMap>

/// One ad of the app's own, for the launch or for the banner.
struct KLAd {
    QString adId;
    QString clickUrl;
    /// Invalid when the server named none.
    QDateTime startTime;
    QDateTime endTime;
    QString advType;
    /// What its impressions are counted under.
    QString entity;
    QString memberId;
    QString closeLink;
    QString monitorUrl;
    QString imageUrl;
    bool isBootAd = false;

    /// From an entry of the ad server's reply.
    static KLAd parseReply(const QJsonObject& entry, const QString& memberId, bool isBootAd);
    /// The stored form, in which times are local and cut to seconds.
    static KLAd parseFormDictionary(const QVariantMap& stored, bool isBootAd);
    QVariantMap getDictionary() const;

    /// Shared by ads with the same picture; empty for an ad without one.
    QString imagePath() const;
    bool imageDownloaded() const;

    bool isAvailableAtDate(const QDateTime& date) const;
    bool isShownTodayOrTomorrow() const;

    /// Counts one impression, with the ad server and with the advertiser's monitor.
    void logSelfShown() const;
    /// Reports that a person has closed it.
    void closeAd() const;

    bool operator==(const KLAd&) const = default;
};
