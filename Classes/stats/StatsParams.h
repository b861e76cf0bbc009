#pragma once

#include <QtGlobal>

#include <array>

// clang-format off
/// The plain counters. Each name gives a field, such as `nVoice`, and the call that counts it, `onVoice()`.
#define KEMLIN_USAGE_COUNTERS(X) \
    X(RunTimes) X(CrashTimes) X(QueryTimes) X(SuccessQueryTimes) X(FailedQueryTimes) X(QueryLocalDict) \
    X(QuerySuggest) X(QueryWebDict) X(QuerySentences) X(QueryWiki) X(QueryHistory) X(Voice) \
    X(WordBookTimes) X(ViewWordInWordBook) X(QueryWebInWordBook) X(AddToWordBook) X(DeleteInDictView) \
    X(DeleteInWordBookView) X(AutoplayTimes) X(SyncTimes) \
    X(OCRUses) X(OCROpen) X(OCRClose) X(OCRBegin) X(OCRPause) X(OCRFreeDetail) X(OCRFreeReturn) \
    X(OCRFreeLocalExp) X(OCRLockDetail) X(OCRLockReturn) \
    X(PluginFromDict) X(PluginFromSetting) X(ShakeTimes) X(ShakeCountPage0) X(ShakeCountPage1) X(Share0) \
    X(Share1) X(Share2) \
    X(DailyPullUp) X(DailyPullDown) X(DailyTap) X(DailyPushView) X(Page0Show) X(Page1Show) X(Page2Show) \
    X(ArticleView) \
    X(DictviewPronunUkLocal) X(DictviewPronunUsLocal) X(DictviewPronunUkWeb) X(DictviewPronunUsWeb) \
    X(ClickCorvaneApp)
// clang-format on

/// What this run has counted.
struct StatsParams {
#define KEMLIN_FIELD(name) qint64 n##name = 0;
    KEMLIN_USAGE_COUNTERS(KEMLIN_FIELD)
#undef KEMLIN_FIELD

    qint64 nQueryTran = 0;
    qint64 nClipboardQuery = 0;
    qint64 nClipboardQueryClick = 0;
    qint64 nClipboardNeedActive = 0;
    qint64 nClipboardActived = 0;
    qint64 nSetClipboardOn = 0;
    qint64 nSetClipboardOff = 0;
    qint64 nSplashAdShow = 0;
    qint64 nShowSplashAdId = 0;

    struct AppClicks {
        qint64 open = 0;
        qint64 appStore = 0;
        bool operator==(const AppClicks&) const = default;
    };
    static constexpr int kFirstAppCode = 1050;
    /// For each of the recommended apps, by its code.
    std::array<AppClicks, 8> corvaneApps;

    /// When the counters were last reset, in seconds since 1970.
    qint64 nCommitTime = 0;

    /// Part of the record, but never written: a query's start is a stamp, and its end is `onQueryDuration`.
    qint64 nQueryStartTime = 0;
    qint64 nQueryEndTime = 0;

    // Milliseconds, summed
    qint64 nRunDuration = 0;
    qint64 nQueryDuration = 0;
    qint64 nOCRTotalTime = 0;
    qint64 nWordBookDuration = 0;
    qint64 nDisplayOrderedByDateDuration = 0;
    qint64 nDisplayOrderedByASCDuration = 0;
    qint64 nDisplayInShowingIntpDuration = 0;
    qint64 nDisplayInHidingIntpDuration = 0;

    // Milliseconds of the latest one
    qint64 nStartAppDuration = 0;
    qint64 nPronunciationLoadDuration = 0;
    qint64 nQueryResultLoadDuration = 0;

    bool operator==(const StatsParams&) const = default;
};
