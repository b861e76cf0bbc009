#include "wordbook/WordBookMenu.h"

#include "ui/controls/Button.h"
#include "ui/view/Animation.h"

namespace {

constexpr double kWidth = 150;
constexpr Timing kDrop{std::chrono::milliseconds(100), QEasingCurve::OutQuad};

} // namespace

WordBookMenu::WordBookMenu() : panel_(add())
{
    panel_->setBackdrop({.fill = Color::dark, .radius = Metric::cardRadius, .corners = BottomLeftCorner});
    panel_->setClipsToBounds(true);
    setAccessibleRole(QAccessible::PopupMenu);
    dismiss();
}

void WordBookMenu::addEntry(const Picture& icon, const QString& title, std::function<void()> action)
{
    auto* entry = panel_->add<Button>(title, Button::Kind::Plain, [this, action = std::move(action)] {
        dismiss();
        action();
    });
    entry->setFrame(0, entries_ * Metric::row, kWidth, Metric::row);
    entry->setPicture(icon.resized({Metric::toolbarIcon, Metric::toolbarIcon}).tinted(Color::white));
    entry->setPicturePlace(Button::PicturePlace::Before, 10);
    entry->setTitleColor(Color::white);
    entry->setStyle(Type::meaning);
    entry->setContentAlignment(Qt::AlignLeft);
    entry->setContentInsets({Metric::margin, 0, 0, 0});
    if (entries_++ > 0)
        entry->addHairline(Qt::TopEdge, Color::darkSeparator);
}

void WordBookMenu::open()
{
    setHidden(false);
    panel_->setFrame(width() - kWidth, 0, kWidth, 0);
    Animation::run(this, kDrop, [this] { panel_->resize({kWidth, entries_ * Metric::row}); });
}
