#pragma once

#include "ui/view/Theme.h"

#include <QImage>

#include <functional>

class QPainter;

/// Something to show in an image view or on a button: an icon, a drawing or a photo. A cheap value.
/// Icons and drawings are drawn at the size and scale at which they are shown, so they are always sharp.
class Picture {
public:
    /// Draws into a rectangle; `tint` is invalid unless the picture was tinted.
    using Painting = std::function<void(QPainter&, const QRectF&, QColor tint)>;

    Picture() = default;
    /// A photo, whose size in points follows from its device pixel ratio.
    Picture(const QImage& image);
    Picture(QSizeF size, Painting painting);

    /// A row of resources/pictures.tsv, with or without ".png" and endings such as "_pressed" or "_disable".
    static Picture named(const QString& name);
    /// A line icon of the icon set, such as "bookmark" or "chevron_left".
    static Picture icon(const QString& name, double size = Metric::barIcon, QColor color = Color::text);

    bool isNull() const { return !painting_; }
    QSizeF size() const { return size_; }

    Picture tinted(QColor color) const;
    Picture resized(QSizeF size) const;
    Picture pressed() const;
    Picture disabled() const { return tinted(Color::off); }

    void draw(QPainter& painter, const QRectF& rect) const;
    QImage toImage(double scale = Metric::scale()) const;

private:
    QSizeF size_{0, 0};
    std::shared_ptr<const Painting> painting_;
    QColor tint_;
    bool pressed_ = false;
};
