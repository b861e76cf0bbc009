#pragma once

#include "ui/controls/Button.h"

class ViewController;

/// What the ads' views have in common.
namespace AdParts {

/// The small mark that tells an ad from the app's own content.
View* makeMark();
/// A dark pill for the upper right corner of an ad that fills the window.
Button* makeCornerButton(const QString& title, std::function<void()> onTap);

/// Opens a web address in the app's browser, on the stack of `from`, and a link of the app's own where it leads.
/// Anything else is refused.
void openLink(ViewController& from, const QString& link);

} // namespace AdParts
