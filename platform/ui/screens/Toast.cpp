#include "ui/screens/Toast.h"

#include "ui/controls/Label.h"
#include "ui/controls/Spinner.h"
#include "ui/screens/Window.h"
#include "ui/view/Animation.h"
#include "ui/view/ScreenReader.h"

#include <QPointer>

namespace {

constexpr double kPillHeight = 36;
constexpr double kAboveBottom = 75;
constexpr double kWidestText = Metric::screenWidth - 4 * Metric::margin;

QPointer<View> toast;
QPointer<View> activity;

struct {
    std::optional<Owner> owner;
    std::function<double()> top;
} kept;

/// Puts a new pill, without a place yet, in the stead of the one in `slot`. `indent` is left free before the text.
View* replacePill(QPointer<View>& slot, const QString& text, double indent)
{
    if (slot)
        slot->dispose();
    View* pill = Window::shared()->layer(Window::Layer::Toasts)->add();
    pill->userInteractionEnabled = false;
    pill->setBackdrop({.fill = Color::dark, .radius = kPillHeight / 2});

    auto* label = pill->add<Label>(text, Type::value, Color::white);
    label->setNumberOfLines(4);
    label->setAlignment(Qt::AlignHCenter);
    const QSizeF size = label->sizeThatFits({kWidestText - indent, TextBlock::kUnlimited});
    const double around = (kPillHeight - Type::value.lineHeight) / 2;
    label->setFrame({QPointF(Metric::margin + indent, around), size});
    pill->resize({size.width() + indent + 2 * Metric::margin, std::max(kPillHeight, size.height() + 2 * around)});

    ScreenReader::announce(*pill, text);
    slot = pill;
    return pill;
}

} // namespace

double Toast::bottom()
{
    double bottom = Metric::screenHeight - kAboveBottom;
    if (ViewController* screen = Window::shared()->visibleScreen())
        bottom = std::min(bottom, screen->view()->frame().bottom() - Metric::margin);
    if (kept.owner && kept.owner->alive())
        bottom = std::min(bottom, kept.top() - Metric::margin);
    return bottom;
}

void Toast::keepFree(Owner owner, std::function<double()> top)
{
    kept = {owner, std::move(top)};
}

void Toast::show(const QString& text, std::chrono::milliseconds stay, std::optional<QPointF> center)
{
    if (!Window::shared() || text.isEmpty())
        return;
    View* pill = replacePill(toast, text, 0);
    pill->setCenter(center.value_or(QPointF(Metric::screenWidth / 2, bottom() - pill->height() / 2)));
    MainQueue::after(pill, stay, [pill] {
        Animation::run(pill, Motion::fade, [pill] { pill->setAlpha(0); }, [pill](bool) { pill->dispose(); });
    });
}

void Toast::showWhile(Owner owner, const QString& text, std::chrono::milliseconds stay)
{
    show(text, stay);
    owner.whenEnded([pill = toast] {
        if (pill)
            pill->dispose();
    });
}

void Toast::showActivity(const QString& text)
{
    if (!Window::shared())
        return;
    View* pill = replacePill(activity, text, text.isEmpty() ? 20 : 28);
    pill->setCenter(pill->superview()->bounds().center());
    auto* ring = pill->add<Spinner>(Color::white, Color::idle);
    ring->setCenter({Metric::margin + ring->width() / 2, pill->height() / 2});
    ring->start({});
}

void Toast::hideActivity()
{
    if (activity)
        std::exchange(activity, nullptr)->dispose();
}
