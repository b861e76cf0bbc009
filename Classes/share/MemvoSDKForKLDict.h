#pragma once

#include "core/Lifetime.h"

#include <QString>

class WebView;

/// Speaks to the maker's note app on this desktop.
namespace MemvoSDKForKLDict {

/// By which the note app comes back.
inline const QString kCallbackScheme = QStringLiteral("kldictProapp");

bool isMemvoInstalled();
bool isMemvoVersionSupportFavoriteFromKLDict();
/// False when no address is configured for it.
bool viewMemvoInAppStore();
/// True when favourites can be kept; otherwise it offers to get the app, or a newer one.
bool isReadyOrOffered(Owner owner);

/// Hands over the element "article" of the page, or else its whole body, as a favourite. `done` always comes; it says
/// no when the page went first, or is too large for a link.
void getContentFromWebView(Owner owner, WebView& page, const QString& title, const QString& category, int style,
                           const QString& callbackScheme, std::function<void(bool opened)> done);
bool viewFavoritesInMemvoWithCallbackScheme(const QString& callbackScheme);

QString base64EncodingForString(const QString& text);

} // namespace MemvoSDKForKLDict
