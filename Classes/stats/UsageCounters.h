#pragma once

#include "stats/StatsParams.h"

#include <QString>

#include <map>
#include <mutex>

/// Counts and durations of this run, in memory only: no server is told of them, and only tests read them. What is to
/// be reported goes through DictStatistics. Usable on any thread.
class UsageCounters {
public:
    enum class QueryKind { Dictionary, Encyclopedia, Translation };

    UsageCounters();

    StatsParams statsParams() const;
    /// Starts counting anew. The durations of the latest start, pronunciation and result stay.
    void resetAllStats();

#define KEMLIN_CALL(name)                                                                                              \
    void on##name() { add(&StatsParams::n##name); }
    KEMLIN_USAGE_COUNTERS(KEMLIN_CALL)
#undef KEMLIN_CALL

    void onQueryTrans() { add(&StatsParams::nQueryTran); }
    /// "kClipboardQuery", "kSetClipboardOn" and their like; an unknown name is ignored.
    void onClipboardQueryEvent(const QString& name);
    void onBootAdsShowEvent(qint64 adId);
    /// An app that is not one of the recommended is ignored.
    void onClickCorvaneApp(int appCode, bool toOpen);

    /// These three count nothing; the last field is set by `resetAllStats` alone.
    void onQueryStartTime() {}
    void onQueryEndTime() {}
    void onCommitTime() {}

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
    void onStartAppDuration() { keep(&StatsParams::nStartAppDuration, Stamp::Launch); }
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
