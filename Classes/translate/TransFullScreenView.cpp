#include "translate/TransFullScreenView.h"

#include "translate/TransPage.h"
#include "ui/controls/Button.h"
#include "ui/screens/Window.h"
#include "ui/view/Animation.h"
#include "ui/web/WebView.h"

#include <QKeyEvent>

namespace {
constexpr double kExitButton = 50;
} // namespace

TransFullScreenView::TransFullScreenView(const QString& text, std::function<void()> onExit) : onExit_(std::move(onExit))
{
    isModal = true;
    Window::shared()->layer(Window::Layer::Overlay)->addSubview(this);
    fillSuperview();
    setBackgroundColor(Color::card);

    auto* page = add<WebView>(WebView::Scripts::Off);
    page->setAccessibleName("全屏译文");
    page->fillSuperview();
    page->loadHtml(TransPage::renderFullscreenHTML(text));

    auto* exit = add<Button>(Picture::named("reduce screen"), "退出全屏", [this] { exitFullScreen(); });
    exit->setFrame(width() - kExitButton, 0, kExitButton, kExitButton);

    // Nothing that lies beneath may keep the keyboard.
    forceActiveFocus();
    // Not from nothing: what is transparent takes no keys.
    setAlpha(0.1);
    Animation::run(this, Motion::arrive, [this] { setAlpha(1); });
}

bool TransFullScreenView::keyPressed(const QKeyEvent& key)
{
    if (key.key() != Qt::Key_Escape)
        return false;
    exitFullScreen();
    return true;
}

void TransFullScreenView::exitFullScreen()
{
    userInteractionEnabled = false;
    const auto fade = [this] { setAlpha(0); };
    Animation::run(this, Motion::move, fade, [this](bool) { onExit_(); });
}
