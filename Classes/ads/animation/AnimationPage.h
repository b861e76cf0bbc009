#pragma once

#include "ui/web/WebView.h"

/// The page of an animation ad. It is a stranger's: it reaches no file, its links lead nowhere, and all that it has of
/// the app is `adBridge`:
///
///     adBridge.registerHandler(name, data => …)     for "setAnimationViewSize" and "startAnimation"
///     adBridge.callHandler(name, data, answer => …) with "animationDidEnd" or "adUrlClicked"; others are answered "ok"
class AnimationPage : public WebView {
public:
    explicit AnimationPage(const QString& html);

    std::function<void()> onAnimationDidEnd;
    /// The link is as the page gave it, but never empty.
    std::function<void(const QString& link)> onAdUrlClicked;

    /// Tells the page its size, and then to begin.
    void startAnimation();

private:
    void take(const QString& name, const QJsonValue& message);
};
