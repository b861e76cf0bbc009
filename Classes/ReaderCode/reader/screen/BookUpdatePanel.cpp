/*
 * Builds a strip along the bottom of the screen with a text and two answers, hidden until one of
 * the two uiShow methods is called. Both go through show, which sets the text and decides whether
 * the answers appear.
 */
#include "reader/screen/BookUpdatePanel.h"

#include "ui/controls/Button.h"
#include "ui/controls/Label.h"

namespace {

constexpr double kAnswerWidth = 56;

} // namespace

BookUpdatePanel::BookUpdatePanel() : label_(add<Label>(QString(), Type::value, Color::white)), answers_(add())
{
    setBackgroundColor(Color::dark);
    setFrame(0, Metric::screenHeight - Metric::toolbar, Metric::screenWidth, Metric::toolbar);
    answers_->setFrame(width() - 2 * kAnswerWidth - Metric::cardMargin, 0, 2 * kAnswerWidth, height());
    label_->setFrame(Metric::margin, 0, answers_->x() - Metric::margin, height());

    const auto addAnswer = [this](const QString& title, QColor color, std::function<void()> action) {
        // Each answer stands to the right of those already added, so the order of the calls is the
        // order on screen: the first at 0, the second at 56.
        const double left = answers_->subviews().size() * kAnswerWidth;
        auto* button = answers_->add<Button>(title, Button::Kind::Plain, std::move(action));
        button->setStyle(Type::value);
        button->setTitleColor(color);
        button->setFrame(left, 0, kAnswerWidth, height());
    };
    addAnswer("以后", Color::white, [this] { hide(); });
    addAnswer("更新", Color::softBlue, [this] {
        // Hiding comes first, so that onUpdate can show the strip again with a progress text and
        // have it stay. onUpdate must be set before this button can be pressed.
        hide();
        onUpdate();
    });
    hide();
}

void BookUpdatePanel::uiShowAskUpdateView()
{
    show("这本书有了新的版本", true);
}

void BookUpdatePanel::uiShowUpdatingViewWithTitle(const QString& title)
{
    show(title, false);
}

void BookUpdatePanel::show(const QString& text, bool asks)
{
    label_->setText(text);
    answers_->setHidden(!asks);
    setHidden(false);
}
