#pragma once

#include "readerchrome/util/CommonViewController.h"

class ImageView;
class ZoomView;

/// A picture that is a whole page of a book, fitted into `view()` and enlarged by a pinch. Never a screen of its own.
class NRFullScreenImageViewController : public CommonViewController {
public:
    /// How a picture lies in a view, and how far it zooms: out to its own size, and in to 2.5 times the larger of its
    /// own and the fitted size.
    struct Fit {
        QSizeF content;
        double minimumZoom = 1;
        double maximumZoom = 1;
    };
    static Fit originStyle(QSizeF picture, QSizeF view);

    /// The page of its section on which it stands.
    int pageIndex = 0;

    /// The file is read on a worker. One that cannot be read leaves the view empty.
    void setImagePath(const QString& path);
    /// Once every viewer shows the file that it has been given so far.
    static void whenAllAreRead(Owner owner, std::function<void()> done);
    /// Back to the fitted size, in the view's present frame.
    void resetImageIsPortrait();
    /// At night, a picture whose ink is dark and whose ground is transparent gets a light one.
    void refreshSkin();

    ImageView* imageView() const { return imageView_; }
    ZoomView* imageScrollView() const { return imageScrollView_; }

protected:
    void viewDidLoad() override;
    void viewWillDisappear(bool animated) override;

private:
    void layOutPicture();

    ZoomView* imageScrollView_ = nullptr;
    View* zoomView_ = nullptr;
    ImageView* imageView_ = nullptr;
    QSizeF pictureSize_;
    Lifetime loading_;
};
