/*
 * Gives the scene graph one image node per piece, so that a move or a new scale only needs new
 * rectangles. `setPieces` stores the list and asks for an update; `updatePaintNode` then rebuilds
 * the child nodes from it, while textures survive from one round to the next under their image's
 * cache key.
 */
#include "ui/controls/ImageMosaic.h"

#include <QQuickWindow>
#include <QSGImageNode>

namespace {

/// The software renderer draws what is added to a plain node at the window's corner, hence a transform node.
class MosaicNode : public QSGTransformNode {
public:
    ~MosaicNode() override { clear(); }

    void show(const std::vector<ImageMosaic::Piece>& pieces, QQuickWindow& window)
    {
        // The nodes do not own their textures, so they must go before `former` releases any at the
        // end of this call.
        clear();
        const auto former = std::exchange(textures_, {});
        for (const auto& [image, source, place] : pieces) {
            // Pieces cut from one image share one texture. A texture from the last round is taken
            // over; one that no piece asks for again dies with `former`.
            std::shared_ptr<QSGTexture>& texture = textures_[image.cacheKey()];
            if (!texture)
                texture = former.value(image.cacheKey());
            if (!texture)
                texture.reset(window.createTextureFromImage(image, QQuickWindow::TextureIsOpaque));

            // At a scale of 2, a place 128 wide with a source 256 wide matches pixel for pixel and
            // stays sharp with Nearest; other ratios are smoothed.
            const bool scaled = (place.size() * Metric::scale()).toSize() != source.size().toSize();
            QSGImageNode* node = window.createImageNode();
            node->setTexture(texture.get());
            node->setFiltering(scaled ? QSGTexture::Linear : QSGTexture::Nearest);
            node->setSourceRect(source);
            node->setRect(place);
            appendChildNode(node);
        }
    }

private:
    void clear()
    {
        while (QSGNode* node = firstChild())
            delete node;
    }

    QHash<qint64, std::shared_ptr<QSGTexture>> textures_;
};

} // namespace

ImageMosaic::ImageMosaic()
{
    setFlag(ItemHasContents);
    userInteractionEnabled = false;
}

void ImageMosaic::setPieces(std::vector<Piece> pieces)
{
    pieces_ = std::move(pieces);
    std::erase_if(pieces_, [](const Piece& piece) { return piece.image.isNull(); });
    update();
}

QSGNode* ImageMosaic::updatePaintNode(QSGNode* old, UpdatePaintNodeData*)
{
    auto* node = old ? static_cast<MosaicNode*>(old) : new MosaicNode;
    node->show(pieces_, *window());
    return node;
}
