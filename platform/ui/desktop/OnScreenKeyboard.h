#pragma once

class View;

/// The keyboard that a tablet shows while a text is edited. At a desk there is none.
namespace OnScreenKeyboard {

bool isShowing();
/// From now on `view` is hidden whenever the keyboard is.
void showOnlyWithIt(View* view);
/// For tests: as if it were showing, or as the system says.
void force(bool showing);

} // namespace OnScreenKeyboard
