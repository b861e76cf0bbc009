#pragma once

#include "ui/controls/ImageView.h"

/// An image view whose picture comes from the web. It waits as an even grey, or with a placeholder.
class RemoteImageView : public ImageView {
public:
    /// Pictures are decoded no larger than `shownAt` needs; without it, than the window does.
    explicit RemoteImageView(QSizeF shownAt = {}, Mode mode = Mode::AspectFill);

    /// A picture that is in memory shows at once, and `done` is called inside this call. The answer for a former
    /// address never lands. An empty address fails.
    void setImageUrl(const QString& url, const Picture& placeholder = {}, std::function<void(bool loaded)> done = {});
    bool hasLoaded() const { return loaded_; }

private:
    QSizeF shownAt_;
    QString url_;
    bool loaded_ = false;
    Lifetime loading_;
};
