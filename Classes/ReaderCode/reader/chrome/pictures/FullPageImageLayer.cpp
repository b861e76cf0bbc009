/*
 * Lays image viewers over the pages that are one full picture and moves them as the pages scroll
 * sideways. setOffset shifts the viewers in use, then asks checkFullScreenImagePage for the pages
 * in sight, which takes a viewer from freeViewer, places it and gives it a file. Viewers are
 * reused, and one counts as in use while its view has a superview.
 */
#include "readerchrome/pictures/FullPageImageLayer.h"

#include "readerchrome/pictures/NRFullScreenImageViewController.h"

namespace {

bool isAttached(const std::shared_ptr<NRFullScreenImageViewController>& viewer)
{
    return viewer && viewer->view()->superview();
}

} // namespace

FullPageImageLayer::FullPageImageLayer()
{
    passesTouches = true;
    setClipsToBounds(true);
}

void FullPageImageLayer::setImages(QList<Image> images, const QString& pageFolder, const QString& bookFolder)
{
    // The old viewers are only detached and kept for reuse. No new picture appears until setOffset
    // or checkFullScreenImagePage is called.
    images_ = std::move(images);
    pageFolder_ = pageFolder;
    bookFolder_ = bookFolder;
    for (const auto& viewer : viewers_) {
        if (isAttached(viewer)) {
            viewer->view()->removeFromSuperview();
            viewer->setImagePath({});
        }
    }
}

bool FullPageImageLayer::isPageFullImage(int page) const
{
    return std::ranges::count(images_, page, &Image::pageIndex) > 0;
}

bool FullPageImageLayer::hasFullScreenImageAtPage(int page) const
{
    return std::ranges::any_of(viewers_,
                               [&](const auto& viewer) { return isAttached(viewer) && viewer->pageIndex == page; });
}

void FullPageImageLayer::checkFullScreenImagePage(int page)
{
    const auto image = std::ranges::find(std::as_const(images_), page, &Image::pageIndex);
    // Returning early for a page already shown lets setOffset ask again at every step of a scroll.
    if (image == images_.cend() || image->name.isEmpty() || hasFullScreenImageAtPage(page))
        return;
    Viewer* viewer = freeViewer();
    if (!viewer)
        return;
    // Set before place, which computes the frame from it.
    viewer->pageIndex = page;
    addSubview(viewer->view());
    place(*viewer);
    viewer->setImagePath(pathOf(image->name));
}

QString FullPageImageLayer::pathOf(const QString& name) const
{
    // canonicalFilePath resolves links and dots, and is empty for a file that does not exist.
    const QString path = QFileInfo(pageFolder_ + '/' + QUrl(name).path()).canonicalFilePath();
    const QString book = QFileInfo(bookFolder_).canonicalFilePath();
    // The added slash keeps a folder "12" from matching a neighbour "123". A file outside the
    // book's folder gives an empty path.
    return !book.isEmpty() && path.startsWith(book + '/') ? path : QString();
}

/// One that is not in use, or else one whose page is out of sight.
FullPageImageLayer::Viewer* FullPageImageLayer::freeViewer()
{
    if (const auto idle = std::ranges::find_if_not(viewers_, isAttached); idle != viewers_.end()) {
        if (!*idle)
            *idle = makeScreen<Viewer>();
        return idle->get();
    }
    // No slot is empty here: each one holds an attached viewer, so the pointers can be followed.
    const auto distance = [this](const auto& viewer) { return std::abs(viewer->pageIndex * width() - offset_); };
    const auto& farthest = *std::ranges::max_element(viewers_, {}, distance);
    // A page a full width away is out of sight. At width 375 and offset 750, page 0 is 750 away
    // and can be taken over; if all are nearer, the caller gets null and shows nothing new.
    return distance(farthest) >= width() ? farthest.get() : nullptr;
}

void FullPageImageLayer::place(Viewer& viewer)
{
    // Page 2 at width 375 and offset 700 lies at x = 50.
    viewer.view()->setFrame(bounds().translated(viewer.pageIndex * width() - offset_, 0));
}

void FullPageImageLayer::setOffset(double offset)
{
    // Stored even when there is nothing to move, because later placing reads it.
    offset_ = offset;
    if (images_.isEmpty() || width() <= 0)
        return;
    for (const auto& viewer : viewers_) {
        if (isAttached(viewer))
            place(*viewer);
    }
    // Between two pages both are in sight: offset 900 at width 375 is 2.4, so pages 2 and 3 are
    // asked for. At rest both calls name the same page.
    checkFullScreenImagePage(int(std::floor(offset / width())));
    checkFullScreenImagePage(int(std::ceil(offset / width())));
}

void FullPageImageLayer::resetFullScreenImageSize()
{
    for (const auto& viewer : viewers_) {
        if (isAttached(viewer)) {
            // The frame depends on the layer's width, so it is renewed before the viewer looks at
            // its picture again.
            place(*viewer);
            viewer->resetImageIsPortrait();
        }
    }
}

void FullPageImageLayer::refreshSkin()
{
    for (const auto& viewer : viewers_) {
        if (isAttached(viewer))
            viewer->refreshSkin();
    }
}

void FullPageImageLayer::whenDrawn(Owner owner, std::function<void()> drawn)
{
    // Without pictures the callback runs before this method returns, so the caller has to be ready
    // for it.
    if (images_.isEmpty())
        drawn();
    else
        Viewer::whenAllAreRead(owner, std::move(drawn));
}
