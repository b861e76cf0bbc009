/*
 * Makes a pressable control of a web picture with a faint outline, showing a default cover as
 * placeholder, and dims it during a press.
 */
#include "store/parts/CoverControl.h"

#include "ui/controls/RemoteImageView.h"

CoverControl::CoverControl(const QRectF& frame, const QString& url, const QString& name, std::function<void()> action)
    : picture_(add<RemoteImageView>(frame.size()))
{
    onTap = std::move(action);
    setAccessibleName(name);
    setFrame(frame);
    picture_->fillSuperview();
    picture_->setImageUrl(url, Picture::named("default_book_cover"));
    // A pale picture would otherwise melt into a white card.
    View* outline = add();
    outline->fillSuperview();
    outline->setBorder(Color::withOpacity(Color::black, 0.1));
}

void CoverControl::stateChanged()
{
    // Only the picture fades; the outline keeps its strength.
    picture_->setAlpha(isHighlighted() ? 0.7 : 1);
    Control::stateChanged();
}
