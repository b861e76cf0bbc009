#pragma once

#include <QStringList>
#include <QUrl>

class ViewController;

namespace Links {

/// The schemes that the desktop is asked to hand to the app.
inline const QStringList kIncomingSchemes = {"dictapi", "kldict", "kldictinfoline", "kldictproapp"};

/// The schemes by which pages speak to the app.
QStringList pageSchemes();

/// Whether a link of the app's own names a book, an account or a list of the store.
bool leadsToStore(const QString& link);
/// Follows what a page or a card of the feed may name of the app: a word, the login, or something of the store. False
/// for anything else. A card is none of it, since it could name itself and go round for ever.
bool follow(ViewController& from, const QString& link);

/// Hands an address to the system's browser, and says so when there is none. Anything but http and https is refused:
/// other schemes start programs.
bool openInSafari(const QString& address);

} // namespace Links
