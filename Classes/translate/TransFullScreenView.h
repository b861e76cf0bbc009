#pragma once

#include "ui/view/View.h"

/// A translation in large letters over the whole window: to be shown to somebody.
class TransFullScreenView : public View {
public:
    /// Covers the window at once. `onExit` is called when it has faded away and may be disposed of.
    TransFullScreenView(const QString& text, std::function<void()> onExit);

    bool touchBegan(const Touch&) override { return true; }
    bool keyPressed(const QKeyEvent& key) override;

private:
    void exitFullScreen();

    const std::function<void()> onExit_;
};
