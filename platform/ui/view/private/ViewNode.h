#pragma once

#include "ui/view/Backdrop.h"

#include <QSGNode>

#include <memory>

class QQuickWindow;
class QSGImageNode;
class QSGRectangleNode;
class QSGTexture;

/// A view in the scene graph, made only of the nodes that OpenGL and the software renderer both draw.
///
/// Its groups are transform nodes though they move nothing: the software renderer draws what is added to a plain node
/// at the window's corner.
class ViewNode : public QSGTransformNode {
public:
    explicit ViewNode(QQuickWindow& window);
    ~ViewNode() override;

    void setBackdrop(const Backdrop& backdrop, QSizeF size);
    /// A null image takes the content away.
    void setContent(const QImage& image);
    bool hasContent() const { return content_ != nullptr; }

private:
    void clearBackdrop();
    void addSlices(const Backdrop& backdrop, QSize pixels);

    QQuickWindow& window_;
    QSGNode* backdropNodes_;
    std::unique_ptr<QSGTexture> backdropTexture_;
    QSGImageNode* content_ = nullptr;
    Backdrop backdrop_;
    QSize pixels_;
};
