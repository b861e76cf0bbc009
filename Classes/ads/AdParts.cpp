/*
 * Builds the small controls that ads share and opens their links. A link is first tried in a
 * browser screen on the caller's navigation stack, and goes to the general handler for outside
 * links if that fails.
 */
#include "ads/AdParts.h"

#include "core/Http.h"
#include "kit/Routes.h"
#include "kit/browser/KemlinSimpleWebviewController.h"
#include "ui/controls/Label.h"

View* AdParts::makeMark()
{
    auto* mark = new Label("广告", Type::tab, Color::white);
    mark->setAlignment(Qt::AlignCenter);
    mark->setBackdrop({.fill = Color::veil, .radius = Metric::cardRadius});
    // Lets a tap on the mark count for the ad beneath it.
    mark->userInteractionEnabled = false;
    mark->resize({28, 15});
    return mark;
}

Button* AdParts::makeCornerButton(const QString& title, std::function<void()> onTap)
{
    constexpr double kWidth = 56;
    auto* button = new Button(title, Button::Kind::Plain, std::move(onTap));
    button->setStyle(Type::caption);
    button->setTitleColor(Color::white);
    button->setFill(Color::veil);
    // Half the height as radius makes the ends round.
    button->setCornerRadius(Metric::smallButton / 2);
    button->setFrame(Metric::screenWidth - Metric::margin - kWidth, Metric::statusBar + Metric::cardMargin, kWidth,
                     Metric::smallButton);
    return button;
}

bool AdParts::openInBrowser(ViewController& from, const QString& link)
{
    NavigationController* stack = from.navigationController();
    // Checked before a screen is built, so a false result has changed nothing and the caller may
    // try another way.
    if (!stack || !Http::isWebAddress(link))
        return false;
    const auto browser = makeScreen<KemlinSimpleWebviewController>();
    browser->setCanShare(false);
    browser->openURL(link);
    stack->push(browser);
    return true;
}

void AdParts::openLink(ViewController& from, const QString& link)
{
    if (!openInBrowser(from, link))
        openOutsideLink(link);
}
