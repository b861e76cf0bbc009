/*
 * Opens and closes a list of entries that lies above the main button. The button's selected state
 * is the only record of whether the list is open, and setOpen() brings the list in line with it.
 * Taps on the main button are reported through onToggled, while picking an entry or calling hide()
 * closes without that report.
 */
#include "kit/widgets/KLPopUpMenuView.h"

#include "ui/controls/Button.h"
#include "ui/view/Animation.h"

namespace {

Button* addDarkButton(View* parent, const QString& title, std::function<void()> onTap)
{
    auto* button = parent->add<Button>(title, Button::Kind::Plain, std::move(onTap));
    button->setStyle(Type::meaning);
    button->setTitleColor(Color::white);
    button->setFill(Color::dark);
    return button;
}

} // namespace

KLPopUpMenuView::KLPopUpMenuView() : list_(add())
{
    main_ = addDarkButton(this, {}, [this] {
        setOpen(!main_->isSelected());
        if (onToggled)
            onToggled(main_->isSelected());
    });
    main_->setAccessibleRole(QAccessible::ButtonMenu);
    main_->setPicture(Picture::icon("chevron_up", 12, Color::white));
    main_->setPicture(Picture::icon("chevron_down", 12, Color::white), Button::State::Selected);
    main_->setPicturePlace(Button::PicturePlace::After);
    list_->setAlpha(0);
    list_->setHidden(true);
}

QString KLPopUpMenuView::titleText() const
{
    return main_->title();
}

void KLPopUpMenuView::setTitle(const QString& title)
{
    main_->setTitle(title);
}

void KLPopUpMenuView::setButtonHeight(double height)
{
    buttonHeight_ = height;
    setNeedsLayout();
}

void KLPopUpMenuView::setButtons(const QStringList& titles)
{
    // Entries are added to those already there; earlier ones are not removed.
    for (int index = 0; index < titles.size(); ++index)
        addButton(titles[index], index);
}

void KLPopUpMenuView::addButton(const QString& title, int index)
{
    // The entry reports the number given here, not its place in entries_, so the numbers need not
    // be consecutive.
    entries_.append(addDarkButton(list_, title, [this, index] {
        hide();
        if (const auto click = onClick)
            click(index);
    }));
    entries_.last()->addHairline(Qt::BottomEdge, Color::darkSeparator);
    setNeedsLayout();
}

void KLPopUpMenuView::removeLastButton()
{
    if (!entries_.isEmpty())
        entries_.takeLast()->dispose();
    setNeedsLayout();
}

void KLPopUpMenuView::setOpen(bool open)
{
    if (open == main_->isSelected())
        return;
    main_->setSelected(open);
    // A list that is fading out takes no more taps.
    list_->userInteractionEnabled = open;
    if (open)
        list_->setHidden(false);
    // The end of the fade looks at the button's present state, so a list reopened in the meantime
    // is not hidden by the earlier closing.
    Animation::run(
        this, open ? Motion::arrive : Motion::leave, [&] { list_->setAlpha(open); },
        [this](bool) { list_->setHidden(!main_->isSelected()); });
}

bool KLPopUpMenuView::keyPressed(const QKeyEvent& key)
{
    const bool closes = key.key() == Qt::Key_Escape && main_->isSelected();
    // This goes through the button instead of hide(), so that onToggled hears of it as it does of
    // a tap.
    if (closes)
        main_->activate();
    return closes;
}

void KLPopUpMenuView::layoutSubviews()
{
    const double listHeight = entries_.size() * buttonHeight_;
    main_->setFrame(bounds());
    // The list lies outside the bounds, above the top edge: three entries of 40 put it at y = -120
    // with height 120.
    list_->setFrame(0, -listHeight, width(), listHeight);
    for (qsizetype index = 0; index < entries_.size(); ++index)
        entries_[index]->setFrame(0, index * buttonHeight_, width(), buttonHeight_);
}
