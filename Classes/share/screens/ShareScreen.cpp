/*
 * Presents a screen in a navigation controller of its own and reports a cancel at most once.
 * closed_ carries that promise: close() sets it and stays silent, goBack() closes and then
 * reports, and willRelease() reports only if nothing has closed the screen before. show() also
 * hooks the screen to its owner, so that it closes when the owner ends.
 */
#include "share/screens/ShareScreen.h"

#include "share/KLShareConfigurator.h"
#include "ui/controls/Button.h"
#include "ui/screens/Window.h"

ShareScreen::ShareScreen(Owner owner, const QString& title) : owner(owner)
{
    setTitle(title);
}

void ShareScreen::viewDidLoad()
{
    view()->setBackgroundColor(Color::page);
    if (const auto tint = KLShareConfigurator::barTintForView(*this))
        navigationBar()->setBackgroundColor(*tint);
    navigationBar()->setLeftItem(NavigationBar::textButton("取消", [this] { goBack(); }));
}

Button* ShareScreen::addBarAction(const QString& title, std::function<void()> action)
{
    Button* button = NavigationBar::textButton(title, std::move(action));
    button->setTitleColor(Color::accent);
    navigationBar()->setRightItem(button);
    return button;
}

void ShareScreen::show()
{
    Window::shared()->present(makeScreen<NavigationController>(shared_from_this()), true);
    hook_ = owner.whenEnded([this] { close(); });
}

void ShareScreen::close()
{
    if (std::exchange(closed_, true) || !Window::shared())
        return;
    view()->endEditing();
    dismiss();
}

bool ShareScreen::goBack()
{
    if (!closed_) {
        // Closes before reporting, so that closed_ is already set when willRelease() runs and the
        // cancel is not reported twice.
        close();
        reportCancel();
    }
    return true;
}

void ShareScreen::willRelease()
{
    owner.forget(hook_);
    // Something else has cleared the window, as a word from outside does.
    if (!std::exchange(closed_, true))
        reportCancel();
    BSBaseViewController::willRelease();
}

void ShareScreen::reportCancel()
{
    if (onCancel && owner.alive())
        onCancel();
}
