#pragma once

#include "ui/view/View.h"

#include <QImage>

/// Shows opaque images, or parts of them, without painting them anew: for a large picture that changes with each frame.
class ImageMosaic : public View {
public:
    struct Piece {
        QImage image;
        /// In the image's pixels.
        QRectF source;
        QRectF place;
    };

    ImageMosaic();

    /// An image that is shown already costs nothing to move or to scale.
    void setPieces(std::vector<Piece> pieces);

protected:
    QSGNode* updatePaintNode(QSGNode* old, UpdatePaintNodeData*) override;

private:
    std::vector<Piece> pieces_;
};
