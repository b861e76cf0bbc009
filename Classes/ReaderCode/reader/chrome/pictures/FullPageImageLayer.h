#pragma once

#include "ui/view/View.h"

class NRFullScreenImageViewController;

/// The whole-page pictures of a section, laid over its row of pages. Give it the size of one page and keep it told of
/// the row's offset. Where there is no picture it takes no touches, and a picture that is not enlarged takes only
/// pinches.
///
/// Two viewers serve all pages: one for the page on show, one for the neighbour that slides in.
class FullPageImageLayer : public View {
public:
    struct Image {
        /// The page of the section that holds it.
        int pageIndex = 0;
        /// As the page names it.
        QString name;
    };

    FullPageImageLayer();

    /// For a newly loaded section; none when a load begins. Names are relative to `pageFolder`, and one that leads out
    /// of `bookFolder` gives an empty page.
    void setImages(QList<Image> images, const QString& pageFolder = {}, const QString& bookFolder = {});

    bool isPageFullImage(int page) const;
    bool hasFullScreenImageAtPage(int page) const;
    /// Puts the page's picture in its place, if it has one: at every turn.
    void checkFullScreenImagePage(int page);
    /// How far the row of pages has moved. Brings the pictures of the pages in sight along.
    void setOffset(double offset);
    void resetFullScreenImageSize();
    void refreshSkin();

    /// So that the picture of a page that curls is never one of blank paper.
    void whenDrawn(Owner owner, std::function<void()> drawn) override;

private:
    using Viewer = NRFullScreenImageViewController;

    QString pathOf(const QString& name) const;
    Viewer* freeViewer();
    void place(Viewer& viewer);

    QList<Image> images_;
    QString pageFolder_;
    QString bookFolder_;
    double offset_ = 0;
    /// Each is made when it is first needed, and attached while its view has a superview.
    std::array<std::shared_ptr<Viewer>, 2> viewers_;
};
