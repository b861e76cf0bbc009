#pragma once

#include "ui/view/Picture.h"

class Control;

/// Nothing calls it yet: the bars of the reader's screens have icons.
namespace MBarButtonItem {

/// An item for a navigation bar: a small white title on a picture that is stretched to it. It has no owner yet.
Control* barButtonItemWithTitle(const QString& title, const Picture& normalImage, const Picture& highligtedImage,
                                std::function<void()> action);

} // namespace MBarButtonItem
