#pragma once

#include "stats/UsageCounters.h"

#include <QSizeF>

/// The device facts that the servers are told, and the usage counters. Usable on any thread.
class StatManager : public UsageCounters {
public:
    /// First asked for at launch, from which the run's duration counts.
    static StatManager& sharedInstance();

    /// The fields that nearly every request carries after its own; begins with "&" and is escaped already. Built anew
    /// each time, so that a login shows in the next request.
    QString commonParam() const;

    /// The shorter list of such fields that the home feed's server expects.
    QString getDictCommonPara() const;

    /// Path and query on the ad server: for the ads of a `slot` ("memberid=…"), and for the upload of impressions.
    QString adListRequest(const QString& slot, QSizeF screen) const;
    QString adLogRequest() const;
    /// The address of the boot ads, whatever their strategy.
    QUrl getBootAdsUrlString(QSizeF screen) const;

    /// The name by which the servers know a hardware identifier; most are their own name.
    static QString version2platform(const QString& phoneVersion);

    /// Whether the camera lookup may be offered. The caller says whether there is a camera: one can be plugged in at
    /// any time, and asking at launch would load the media system.
    bool OCRSupported(bool hasCamera) const { return hasCamera && isFitForOCR(sysVersion, model); }
    static bool isFitForOCR(const QString& sysVersion, const QString& model);

    /// Kept free for the counters, which are not stored.
    static QString statsFilePath();

    const QString deviceID;
    const QString macID;
    const QString sysVersion;
    /// The hardware identifier.
    const QString phoneVersion;
    const QString model;

private:
    StatManager();

    QString adClientFields() const;
};
