/*
 * Caches pictures of the pages about the current one and runs one request at a time for a new one.
 * take() asks the delegate and falls back to snapshot(); both ways end in deliver(), which stores
 * the picture and calls back. Renewing the lifetime at each stage cuts off answers to the former
 * one.
 */
#include "grid/turn/PagePictures.h"

#include "grid/GridView.h"
#include "grid/turn/EAGLView.h"

QImage PagePictures::of(int page) const
{
    const auto found = pictures_.find(page);
    return found == pictures_.end() ? QImage() : found->second;
}

QImage PagePictures::otherThan(int page) const
{
    const QImage next = of(page + 1);
    return next.isNull() ? of(page - 1) : next;
}

void PagePictures::keep(int page, const QImage& picture)
{
    // Leaves this page and its two neighbours at most.
    std::erase_if(pictures_, [page](const auto& kept) { return std::abs(kept.first - page) > 1; });
    pictures_[page] = opaquePicture(picture, grid_.filpViewClearColorRGB);
}

void PagePictures::keepOnly(int page)
{
    std::erase_if(pictures_, [page](const auto& kept) { return kept.first != page; });
}

void PagePictures::forget()
{
    pictures_.clear();
    awaitedPage_.reset();
    request_.renewLifetime();
}

void PagePictures::take(std::function<void(const QImage&)> done)
{
    done_ = std::move(done);
    // exchange() hands back the page awaited before. If it is the same, the running request goes
    // on, and just its callback has changed.
    if (std::exchange(awaitedPage_, grid_.getCurPage()) == grid_.getCurPage())
        return;
    request_.renewLifetime();
    // Not inside the call: whoever has moved the grid may have more to change on the page.
    MainQueue::post(request_, [this] {
        auto answer =
            Owner(request_).guard([this](const QImage& picture) { picture.isNull() ? snapshot() : deliver(picture); });
        grid_.gridViewDelegate ? grid_.gridViewDelegate->snapshotGridView(grid_, answer) : answer(QImage());
    });
}

void PagePictures::snapshot()
{
    request_.renewLifetime();
    View* page = grid_.pageView ? grid_.pageView : &grid_;
    page->snapshot(request_, [this](const QImage& picture) { deliver(picture); });
}

void PagePictures::deliver(const QImage& picture)
{
    request_.renewLifetime();
    const int page = grid_.getCurPage();
    // If the grid has moved meanwhile, the picture shows another page and is not kept. The
    // callback then gets what is stored for the current page, perhaps null.
    if (std::exchange(awaitedPage_, std::nullopt) == page && !picture.isNull())
        keep(page, picture);
    // Emptied before the call, so that the callback can make a new request.
    if (const auto done = std::exchange(done_, {}))
        done(of(page));
}
