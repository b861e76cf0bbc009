#pragma once

#include "core/Setting.h"

/// The preferences that belong to the reading service's own screens, which this app does not show. Like the reader's,
/// they store their default when they are first read; the font style alone has none. Nothing calls them yet: older
/// versions left them in the app's settings.
namespace MSSettings {

namespace Stored {
inline const Setting<int> fontStyle{"kKeyForFontStyle"};
inline const Setting<bool> autoRefresh{"autoRefreshOn", false};
inline const Setting<bool> alsoShareToKemlinNote{"kKeyForAlsoShareToKemlinNote", false};
inline const Setting<int> homePageMode{"SettingColumnsMode", 10000};
inline const Setting<bool> mailClose{"kKeeForMailClose", false};
inline const Setting<bool> mailPush{"kKeeForMailPush", true};
inline const Setting<int> localBookCategory{"kKeyForLocalBookCategory", 1};
inline const Setting<int> picMode{"K_PIC_MODE", 0};
} // namespace Stored

// clang-format off
/// Invalid when absent. For keys that are known only at run time.
inline QVariant localValueForKey(const QString& key) { return Setting<QVariant>(key)(); }
inline void setLocalValue(const QVariant& value, const QString& key) { Setting<QVariant>(key).set(value); }

inline int valueForFontStyle() { return Stored::fontStyle(); }
inline bool valueForAutoRefresh() { return Stored::autoRefresh.pinned(); }
inline bool valueForAlsoShareToKemlinNote() { return Stored::alsoShareToKemlinNote.pinned(); }
inline int valueForHomePageMode() { return Stored::homePageMode.pinned(); }
inline bool valueForMailClose() { return Stored::mailClose.pinned(); }
inline bool valueForMailPush() { return Stored::mailPush.pinned(); }
inline int valueForLocalBookCategory() { return Stored::localBookCategory.pinned(); }
inline int valueForPicMode() { return Stored::picMode.pinned(); }

inline void setValueForFontStyle(int style) { Stored::fontStyle.set(style); }
inline void setValueForAutoRefresh(bool on) { Stored::autoRefresh.set(on); }
inline void setValueForAlsoShareToKemlinNote(bool on) { Stored::alsoShareToKemlinNote.set(on); }
inline void setValueForHomePageMode(int mode) { Stored::homePageMode.set(mode); }
inline void setValueForMailClose(bool on) { Stored::mailClose.set(on); }
inline void setValueForMailPush(bool on) { Stored::mailPush.set(on); }
inline void setValueForLocalBookCategory(int category) { Stored::localBookCategory.set(category); }
inline void setValueForPicMode(int mode) { Stored::picMode.set(mode); }
// clang-format on

} // namespace MSSettings
