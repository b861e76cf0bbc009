#pragma once

#include "stats/UsageCounters.h"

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

    /// Whether the camera lookup may be offered.
    static bool OCRSupported();

    const QString deviceID;
    const QString macID;
    const QString sysVersion;
    const QString model;

private:
    StatManager();
};
