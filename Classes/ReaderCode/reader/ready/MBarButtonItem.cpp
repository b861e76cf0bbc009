/*
 * Assembles a bar button from a tappable control with three layers: a stretched picture, a shadow
 * title and the title itself. A single state handler picks the picture and the colours, and runs
 * once by hand so that the new item starts out in the right look.
 */
#include "readerready/MBarButtonItem.h"

#include "ui/controls/Control.h"
#include "ui/controls/ImageView.h"
#include "ui/controls/Label.h"

namespace {
constexpr TextStyle kTitle = Type::detail.bold();
constexpr double kPadding = 24;
constexpr QColor kDisabledTitle{201, 146, 144};
} // namespace

Control* MBarButtonItem::barButtonItemWithTitle(const QString& title, const Picture& normalImage,
                                                const Picture& highligtedImage, std::function<void()> action)
{
    auto* item = new Control;
    item->setAccessibleName(title);
    item->onTap = std::move(action);
    item->resize({measureText(title, kTitle).width() + kPadding, normalImage.size().height()});

    auto* background = item->add<ImageView>(normalImage, ImageView::Mode::Stretch);
    auto* shadow = item->add<Label>(title, kTitle);
    auto* text = item->add<Label>(title, kTitle);
    for (View* part : item->subviews()) {
        part->fillSuperview();
        // The layers cover the whole item, so they must let touches through to the control.
        part->userInteractionEnabled = false;
    }
    for (Label* label : {shadow, text})
        label->setAlignment(Qt::AlignHCenter);
    // Raised by one point after the layers are placed, so that the shadow shows above the letters.
    shadow->setOrigin({0, -1});

    // Captures copies, since the handler outlives this call and the two pictures came in by
    // reference.
    item->onStateChanged = [=] {
        background->setPicture(item->isHighlighted() ? highligtedImage : normalImage);
        text->setTextColor(item->isEnabled() ? Color::white : kDisabledTitle);
        shadow->setTextColor(item->isEnabled() ? Color::withOpacity(Color::black, 0.7)
                                               : Color::withOpacity(kDisabledTitle, 0.5));
        shadow->setHidden(item->isHighlighted());
    };
    item->onStateChanged();
    return item;
}
