#pragma once

#include "stats/StatsParams.h"

#include <QString>

#include <map>
#include <mutex>

/// Counts and durations of this run, in memory only. Usable on any thread.
class UsageCounters {
public:
    enum class QueryKind { Dictionary, Encyclopedia, Translation };

    UsageCounters();

    StatsParams statsParams() const;

    void onRunTimes() { add(&StatsParams::nRunTimes); }
    void onCrashTimes() { add(&StatsParams::nCrashTimes); }
    void onQueryTimes() { add(&StatsParams::nQueryTimes); }
    void onSuccessQueryTimes() { add(&StatsParams::nSuccessQueryTimes); }
    void onFailedQueryTimes() { add(&StatsParams::nFailedQueryTimes); }
    void onQueryWebDict() { add(&StatsParams::nQueryWebDict); }
    void onQueryTrans() { add(&StatsParams::nQueryTran); }
    void onVoice() { add(&StatsParams::nVoice); }
    void onViewWordInWordBook() { add(&StatsParams::nViewWordInWordBook); }
    void onQueryWebInWordBook() { add(&StatsParams::nQueryWebInWordBook); }
    void onDeleteInWordBookView() { add(&StatsParams::nDeleteInWordBookView); }
    void onAutoplayTimes() { add(&StatsParams::nAutoplayTimes); }
    void onOCRUses() { add(&StatsParams::nOCRUses); }
    void onOCROpen() { add(&StatsParams::nOCROpen); }
    void onOCRClose() { add(&StatsParams::nOCRClose); }
    void onOCRBegin() { add(&StatsParams::nOCRBegin); }
    void onOCRPause() { add(&StatsParams::nOCRPause); }
    void onOCRFreeDetail() { add(&StatsParams::nOCRFreeDetail); }
    void onOCRFreeReturn() { add(&StatsParams::nOCRFreeReturn); }
    void onOCRFreeLocalExp() { add(&StatsParams::nOCRFreeLocalExp); }
    void onOCRLockDetail() { add(&StatsParams::nOCRLockDetail); }
    void onOCRLockReturn() { add(&StatsParams::nOCRLockReturn); }
    void onPluginFromSetting() { add(&StatsParams::nPluginFromSetting); }
    void onShare0() { add(&StatsParams::nShare0); }
    void onShare2() { add(&StatsParams::nShare2); }
    /// "kClipboardQuery", "kSetClipboardOn" and their like; an unknown name is ignored.
    void onClipboardQueryEvent(const QString& name);
    void onBootAdsShowEvent(qint64 adId);

    // Each of these starts a measurement…
    void setDictTime() { stamp(Stamp::Dictionary); }
    void setBaikeTime() { stamp(Stamp::Encyclopedia); }
    void setTransTime() { stamp(Stamp::Translation); }
    void setWordBookTime() { stamp(Stamp::WordBook); }
    void setOCRTime() { stamp(Stamp::OCR); }
    void setPronunciationTime() { stamp(Stamp::Pronunciation); }
    void setQueryResultLoadTime() { stamp(Stamp::QueryResultLoad); }

    // …and these take it; one that was never started counts as 0.
    void onRunDuration() { add(&StatsParams::nRunDuration, since(Stamp::Launch)); }
    void onQueryDuration(QueryKind kind);
    void onOCRTotalTime() { add(&StatsParams::nOCRTotalTime, since(Stamp::OCR)); }
    void onDisplayOrderedByDateDuration() { add(&StatsParams::nDisplayOrderedByDateDuration, since(Stamp::WordBook)); }
    void onDisplayOrderedByASCDuration() { add(&StatsParams::nDisplayOrderedByASCDuration, since(Stamp::WordBook)); }
    void onDisplayInShowingIntpDuration() { add(&StatsParams::nDisplayInShowingIntpDuration, since(Stamp::WordBook)); }
    void onDisplayInHidingIntpDuration() { add(&StatsParams::nDisplayInHidingIntpDuration, since(Stamp::WordBook)); }
    void onWordBookDuration();
    /// Both answer the time in seconds, as DictStatistics takes it.
    double onPronunciationLoadDuration()
    {
        return keep(&StatsParams::nPronunciationLoadDuration, Stamp::Pronunciation);
    }
    double onQueryResultLoadDuration() { return keep(&StatsParams::nQueryResultLoadDuration, Stamp::QueryResultLoad); }

private:
    enum class Stamp { Launch, Dictionary, Encyclopedia, Translation, WordBook, OCR, Pronunciation, QueryResultLoad };
    using Field = qint64 StatsParams::*;

    void add(Field field, qint64 amount = 1);
    double keep(Field field, Stamp start);
    void stamp(Stamp start);
    qint64 since(Stamp start) const;

    mutable std::mutex mutex_;
    StatsParams params_;
    std::map<Stamp, qint64> stamps_;
};
