#pragma once

#include "ui/web/WebView.h"

/// HTML that a publisher wrote, set in the app's type. It may show pictures; its scripts never run, and of its links
/// only tapped ones that lead to the web do anything.
class ForeignPage : public WebView {
public:
    /// `padding` is the room around the text.
    explicit ForeignPage(QMarginsF padding = {});

    std::function<void(const QUrl&)> onWebLink;

    /// Nothing happens for the text that is shown already.
    void show(const QString& fragment);

private:
    const QMarginsF padding_;
    std::optional<QString> fragment_;
};
