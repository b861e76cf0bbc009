#pragma once

#include <QString>

class BSBaseViewController;

/// The ways out of the store's screens that several of them take.
namespace StoreVisits {

/// In the in-app browser.
void openWebPage(BSBaseViewController& from, const QString& address);
/// True when somebody is logged in. Otherwise it pushes the login screen, with `tip` for why.
bool requireLogin(BSBaseViewController& from, const QString& tip);

} // namespace StoreVisits
