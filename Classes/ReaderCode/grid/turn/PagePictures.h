#pragma once

#include "core/MainQueue.h"

#include <QImage>

#include <map>

class GridView;

/// Pictures of a grid's current page and of the pages beside it, as far as they have been current.
///
/// Only the current page can be pictured, and that takes a few frames.
class PagePictures {
public:
    explicit PagePictures(GridView& grid) : grid_(grid) {}

    /// Null unless there is a fresh one.
    QImage of(int page) const;
    QImage otherThan(int page) const;
    void keep(int page, const QImage& picture);
    void keepOnly(int page);
    /// Also drops the answer that is awaited.
    void forget();

    /// Pictures the current page as soon as the delegate allows; `done` gets null when no window shows it. Replaces the
    /// former request, but takes over what that has achieved if it was for the same page.
    void take(std::function<void(const QImage&)> done);

private:
    void snapshot();
    void deliver(const QImage& picture);

    GridView& grid_;
    std::map<int, QImage> pictures_;
    std::optional<int> awaitedPage_;
    std::function<void(const QImage&)> done_;
    Lifetime request_;
};
