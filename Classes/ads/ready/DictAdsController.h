#pragma once

#include "core/Lifetime.h"

#include <QString>

/// The text ad of one position, fetched at most once an hour. Main thread.
///
/// Nothing calls it yet: no screen has a place for a text ad.
class DictAdsController {
public:
    /// Posted when a text has come, with the position under "adPos".
    static inline const QString kLoadAdsSuccess = QStringLiteral("kLoadAdsSucess");

    explicit DictAdsController(int adPos) : adPos_(adPos) {}

    /// Answers the text that is held, which may be empty or of an earlier hour, and asks for a new one if that is due.
    QString requestAds(int dictNum);
    bool needRequestAds() const;

private:
    const int adPos_;
    QString lastAdHour_;
    QString adsText_;
    bool isLoadingAds_ = false;
    Lifetime lifetime_;
};
