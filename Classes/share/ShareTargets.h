#pragma once

#include "share/base/Sharer.h"

struct KLShareMenuItem {
    QString title;
    QString imageName;
    QString sharerName;
    /// What the statistics call it.
    QString type;
    /// False for a chat.
    bool isTimeline = true;
};

/// The one place that knows every sharer.
namespace ShareTargets {

/// The entries of a menu whose sharers are available now, in the order shown. The browser alone makes no menu.
QList<KLShareMenuItem> itemsOf(ShareItem::Menu menu);

/// Null for a name that is not known.
std::shared_ptr<Sharer> makeSharer(const QString& name);

/// Ends every share and every login to a service. The app is somebody else's now.
void logout();

/// The schemes by which other apps answer. All but the note app's follow from the configured ids.
QStringList returnSchemes();
/// Whether the link has such a scheme. One that nobody waits for does nothing.
bool handleOpenURL(const QString& link);

} // namespace ShareTargets
