#pragma once

#include "ui/controls/Button.h"

class ViewController;

/// What the ads' views have in common.
namespace AdParts {

/// The small mark that tells an ad from the app's own content.
View* makeMark();
/// A dark pill for the upper right corner of an ad that fills the window.
Button* makeCornerButton(const QString& title, std::function<void()> onTap);

/// On the stack of `from`. False when there is none, or the link is no web address.
bool openInBrowser(ViewController& from, const QString& link);
/// A web address in the browser, and a link of the app's own where it leads. Anything else is refused.
void openLink(ViewController& from, const QString& link);

} // namespace AdParts
