#pragma once

#include "grid/turn/TurnFrame.h"

#include <QImage>
#include <QSGNode>

#include <array>

class QQuickWindow;
class QSGImageNode;
class QSGRectangleNode;
class QSGTexture;

/// A turning page in the scene graph.
///
/// The software renderer leaves free meshes out; there the top picture slides off the bottom one instead. It also draws
/// what is added to a plain node at the window's corner, hence a transform node that moves nothing.
class TurnNode : public QSGTransformNode {
public:
    /// By TurnFrame::Paint. All opaque, and none null.
    using Pictures = std::array<QImage, 3>;

    explicit TurnNode(QQuickWindow& window);
    ~TurnNode() override;

    bool drawsMeshes() const { return !bottom_; }
    void showFrame(const TurnFrame& frame, const Pictures& pictures, const QRectF& bounds, QColor ground);
    /// `shade` darkens the bottom picture.
    void showSlide(QPointF shift, double shade, const Pictures& pictures, const QRectF& bounds);

private:
    using Textures = std::vector<std::pair<qint64, std::shared_ptr<QSGTexture>>>;

    /// Uploads only what is new. Answers the former textures, which must live until no node points at them.
    [[nodiscard]] Textures upload(const Pictures& pictures);
    QSGTexture* texture(TurnFrame::Paint paint) const { return textures_[size_t(paint)].second.get(); }
    void clearMeshes();
    QSGGeometryNode* makeMesh(const TurnFrame::Piece& piece) const;

    QQuickWindow& window_;
    Textures textures_;
    /// Behind the meshes, or between the sliding pictures.
    QSGRectangleNode* fill_;
    QSGImageNode* bottom_ = nullptr;
    QSGImageNode* top_ = nullptr;
};
