/*
 * Draws one frame of a turning page with Qt Quick's scene graph: as triangle meshes, or, with the
 * software renderer, as two image nodes with a shade between them. The constructor settles which,
 * and the caller must then keep to showFrame or showSlide. Both send their pictures through
 * upload, which carries textures over from frame to frame, and both rely on the order of the
 * children, since later ones are painted over earlier ones.
 */
#include "grid/turn/TurnNode.h"

#include "ui/view/Theme.h"

#include <QQuickWindow>
#include <QSGImageNode>
#include <QSGOpaqueTextureMaterial>
#include <QSGRectangleNode>
#include <QSGVertexColorMaterial>

using Paint = TurnFrame::Paint;

TurnNode::TurnNode(QQuickWindow& window) : window_(window), fill_(window.createRectangleNode())
{
    appendChildNode(fill_);
    if (window.rendererInterface()->graphicsApi() == QSGRendererInterface::Software) {
        // The children now stand as bottom_, fill_, top_, so that the shade falls on the bottom
        // picture alone.
        prependChildNode(bottom_ = window.createImageNode());
        appendChildNode(top_ = window.createImageNode());
    }
}

TurnNode::~TurnNode()
{
    // The nodes must go while textures_ still exists. The base class would delete them only after
    // the members are gone.
    while (QSGNode* node = firstChild())
        delete node;
}

TurnNode::Textures TurnNode::upload(const Pictures& pictures)
{
    Textures former = std::exchange(textures_, {});
    for (const QImage& picture : pictures) {
        // An unchanged QImage keeps its cacheKey, so showing the same three pictures again uploads
        // nothing.
        const auto known = std::ranges::find(former, picture.cacheKey(), &Textures::value_type::first);
        if (known != former.end())
            textures_.push_back(*known);
        else
            textures_.emplace_back(picture.cacheKey(),
                                   window_.createTextureFromImage(picture, QQuickWindow::TextureIsOpaque));
    }
    return former;
}

void TurnNode::showSlide(QPointF shift, double shade, const Pictures& pictures, const QRectF& bounds)
{
    // Held until the function returns, by when both nodes point at their new textures.
    const Textures former = upload(pictures);
    const auto show = [&](QSGImageNode* node, Paint paint, const QRectF& rect) {
        node->setTexture(texture(paint));
        node->setSourceRect(pictures[size_t(paint)].rect());
        node->setRect(rect);
    };
    show(bottom_, Paint::Bottom, bounds);
    fill_->setRect(bounds);
    fill_->setColor(Color::withOpacity(Color::black, shade));
    show(top_, Paint::Top, bounds.translated(Metric::snapped(shift.x()), Metric::snapped(shift.y())));
}

void TurnNode::showFrame(const TurnFrame& frame, const Pictures& pictures, const QRectF& bounds, QColor ground)
{
    // A dozen small nodes, whose number and kinds change from frame to frame: making them anew costs next to nothing.
    clearMeshes();
    const Textures former = upload(pictures);
    fill_->setRect(frame.fillsView ? QRectF() : bounds);
    fill_->setColor(ground);
    for (const TurnFrame::Piece& piece : frame.pieces) {
        if (!piece.triangles.empty())
            appendChildNode(makeMesh(piece));
    }
}

void TurnNode::clearMeshes()
{
    // Deleting a node takes it out of its parent, so this ends when fill_ is the last child. With
    // the software renderer it would delete top_ as well.
    while (QSGNode* mesh = fill_->nextSibling())
        delete mesh;
}

QSGGeometryNode* TurnNode::makeMesh(const TurnFrame::Piece& piece) const
{
    const bool tinted = piece.paint == Paint::Tint;
    auto* geometry = new QSGGeometry(tinted ? QSGGeometry::defaultAttributes_ColoredPoint2D()
                                            : QSGGeometry::defaultAttributes_TexturedPoint2D(),
                                     int(piece.triangles.size()));
    geometry->setDrawingMode(QSGGeometry::DrawTriangles);
    for (size_t index = 0; index < piece.triangles.size(); ++index) {
        const auto& [place, source, tint] = piece.triangles[index];
        if (tinted) {
            // The vertex colour material blends premultiplied colours: white at alpha 128 has to
            // go in as 128 in all four channels.
            const QRgb color = qPremultiply(tint);
            geometry->vertexDataAsColoredPoint2D()[index].set(place.x(), place.y(), qRed(color), qGreen(color),
                                                              qBlue(color), qAlpha(color));
        } else {
            geometry->vertexDataAsTexturedPoint2D()[index].set(place.x(), place.y(), source.x(), source.y());
        }
    }

    auto* node = new QSGGeometryNode;
    // Deleting the mesh frees its geometry and material, but not the texture, which textures_
    // shares.
    node->setFlags(QSGNode::OwnsGeometry | QSGNode::OwnsMaterial);
    node->setGeometry(geometry);
    if (tinted) {
        node->setMaterial(new QSGVertexColorMaterial);
    } else {
        auto* print = new QSGOpaqueTextureMaterial;
        print->setTexture(texture(piece.paint));
        print->setFiltering(piece.liesInPlace ? QSGTexture::Nearest : QSGTexture::Linear);
        node->setMaterial(print);
    }
    return node;
}
