#pragma once

#include <QPointer>

class QQuickItem;
class View;

/// While it lives, a view that something opaque lies over is left out of the window's frames. Unlike a hidden or a
/// transparent one, it still takes touches, its pages go on drawing, and it can be pictured.
///
/// Without a graphics card every layer costs time, seen or not.
class Covered {
public:
    /// `view` must keep its superview meanwhile.
    explicit Covered(View& view);
    ~Covered();
    Q_DISABLE_COPY_MOVE(Covered)

private:
    QPointer<QQuickItem> effect_;
};
