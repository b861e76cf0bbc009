#pragma once

#include <QtGlobal>

/// What this run has counted.
struct StatsParams {
    qint64 nRunTimes = 0;
    qint64 nCrashTimes = 0;
    qint64 nQueryTimes = 0;
    qint64 nSuccessQueryTimes = 0;
    qint64 nFailedQueryTimes = 0;
    qint64 nQueryWebDict = 0;
    qint64 nQueryTran = 0;
    qint64 nVoice = 0;
    qint64 nViewWordInWordBook = 0;
    qint64 nQueryWebInWordBook = 0;
    qint64 nDeleteInWordBookView = 0;
    qint64 nAutoplayTimes = 0;
    qint64 nOCRUses = 0;
    qint64 nOCROpen = 0;
    qint64 nOCRClose = 0;
    qint64 nOCRBegin = 0;
    qint64 nOCRPause = 0;
    qint64 nOCRFreeDetail = 0;
    qint64 nOCRFreeReturn = 0;
    qint64 nOCRFreeLocalExp = 0;
    qint64 nOCRLockDetail = 0;
    qint64 nOCRLockReturn = 0;
    qint64 nPluginFromSetting = 0;
    qint64 nShare0 = 0;
    qint64 nShare2 = 0;
    qint64 nClipboardQuery = 0;
    qint64 nClipboardQueryClick = 0;
    qint64 nClipboardNeedActive = 0;
    qint64 nClipboardActived = 0;
    qint64 nSetClipboardOn = 0;
    qint64 nSetClipboardOff = 0;
    qint64 nSplashAdShow = 0;
    qint64 nShowSplashAdId = 0;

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
    qint64 nPronunciationLoadDuration = 0;
    qint64 nQueryResultLoadDuration = 0;
};
