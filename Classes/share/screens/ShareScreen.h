#pragma once

#include "kit/screens/BSBaseViewController.h"

/// A screen that a share presents over the app. It goes away with its owner.
class ShareScreen : public BSBaseViewController {
public:
    /// The screen was left in any way but `close`. Called at most once, and only while the owner lives.
    std::function<void()> onCancel;

    void show();
    void close();
    bool goBack() override;

protected:
    ShareScreen(Owner owner, const QString& title);

    void viewDidLoad() override;
    void willRelease() override;

    /// Blue while it can be pressed.
    Button* addBarAction(const QString& title, std::function<void()> action);

    const Owner owner;

private:
    void reportCancel();

    Owner::Hook hook_ = 0;
    bool closed_ = false;
};
