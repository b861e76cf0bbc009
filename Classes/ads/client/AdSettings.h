#pragma once

#include "core/Setting.h"

/// Where banners come from. The numbers are stored. Only the app's own can be shown: the networks have no kit here.
enum class BannerSource { Own = 1, Network2, Network3, Network4, None };

/// What the ads remember between runs, besides their files.
namespace AdSettings {

inline const ChoiceSetting<BannerSource::None> adType{"default_key_ad_type"};
/// Which server's ads are stored, and whose impressions.
inline const Setting<QString> listsFrom{"default_key_ad_lists_from"};
inline const Setting<QString> logsFor{"default_key_ad_logs_for"};
/// Seconds for which a closed banner stays closed.
inline const Setting<double> adReappearInteval{"default_key_ad_reappear_interval", 86400};
/// Seconds since 1970; not set while the banner is open.
inline const Setting<double> bannerClosedAt{"default_key_ad_close_time"};

/// Plays the animation at every launch, whatever its period.
inline const Setting<bool> willingForWatchAd{"willing_watch_ad"};

} // namespace AdSettings
