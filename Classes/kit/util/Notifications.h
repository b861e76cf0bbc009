#pragma once

#include <QString>

/// The names of the app's broadcasts. The platform and the wordbook library name their own: Reachability::kChanged,
/// Files::kDamageReported, WordBookNotification.
namespace Notifications {

// The app's life
/// The window is no longer the active one, and is that again. Whatever must not be lost is saved at the first.
inline const QString kWillResignActive = QStringLiteral("kWillResignActive");
inline const QString kDidBecomeActive = QStringLiteral("kDidBecomeActive");
/// The window is minimised or closed, and shows again. Both come while it is not active.
inline const QString kWillEnterBackground = QStringLiteral("kWillEnterBackGround");
inline const QString kWillEnterForeground = QStringLiteral("kWillEnterForeground");
inline const QString kScrollToTop = QStringLiteral("kScrollToTop");
/// A person has asked for the caches to be emptied.
inline const QString kClearCache = QStringLiteral("kClearCache");

// Account: somebody has logged in or out, or the server has renewed the session
inline const QString kAccountChanged = QStringLiteral("kAccountChanged");
/// Whoever was logged in has logged out, or another has logged in in their place. Comes before the one above.
inline const QString kAccountLeft = QStringLiteral("kAccountLeft");

// Offline dictionaries: the catalogue, a download or an installed pack has changed
inline const QString kOfflineDictsChanged = QStringLiteral("kOfflineDictsChanged");

// Pronunciation
inline const QString kPlayMp3Success = QStringLiteral("kPlayMp3Sucess");
inline const QString kPlayMp3Fail = QStringLiteral("kPlayMp3Fail");

// Home
inline const QString kCancelIndexInput = QStringLiteral("CANCEL_INDEX_INPUT");
inline const QString kQueryWordButtonClicked = QStringLiteral("QueryWordButtonClickedNotification");
inline const QString kCameraButtonClicked = QStringLiteral("CameraButtonClickedNotification");

// Ads
inline const QString kStartAnimation = QStringLiteral("StartAnimationNotification");
inline const QString kLaunchingBootAdsShowingFinished = QStringLiteral("kLaunchingBootAdsShowingFinished");
inline const QString kAdUrlClicked = QStringLiteral("AdUrlClickedNotification");
inline const QString kCloseAdWebViewController = QStringLiteral("CloseAdWebViewControllerNotification");
inline const QString kAdsLoadSuccess = QStringLiteral("kAdsLoadSucess");
inline const QString kAdsLoadFail = QStringLiteral("kAdsLoadFail");

// The makers' site. "sender" names the kind of request, since feedback and the update check share the first two.
inline const QString kFeedbackSuccess = QStringLiteral("FeedbackSuccess");
inline const QString kFeedbackFailure = QStringLiteral("FeedbackFailure");
inline const QString kNPSSuccess = QStringLiteral("NPSSuccess");
inline const QString kNPSFailure = QStringLiteral("NPSFailure");

// Rating: the app has been of use once more
inline const QString kSignificantEvent = QStringLiteral("kSignificantEvent");

// Sharing
inline const QString kSharerQQReturn = QStringLiteral("kSharerQQReturn");

// Books
/// The reader has changed between day and night; "night" says to which.
inline const QString kNight = QStringLiteral("Notification_Night");
inline const QString kEventRefreshBook = QStringLiteral("kEventRefreshBook");
inline const QString kBookImported = QStringLiteral("bookImported");
inline const QString kBookBeUploaded = QStringLiteral("NOTIFICATIONBOOKBEUPLOADED");

} // namespace Notifications
