#pragma once

#include "core/Lifetime.h"

#include <QImage>

/// A system's own sheet for writing a post to Sina Weibo. No Linux desktop has one, so nothing in the app sets `make`.
class ComposeSheet {
public:
    static inline std::function<std::unique_ptr<ComposeSheet>()> make;

    virtual ~ComposeSheet() = default;

    /// False when the text is too long for it.
    virtual bool setInitialText(const QString& text) = 0;
    virtual void addURL(const QString& url) = 0;
    virtual void addImage(const QImage& image) = 0;
    virtual void present(Owner owner, std::function<void(bool posted)> completion) = 0;
    virtual void dismiss() = 0;
};
