#pragma once

#include "core/MainQueue.h"
#include "ui/view/View.h"

/// The waiting ring: five dots, one lit, 20 wide. Hidden while it stands still.
class Spinner : public View {
public:
    explicit Spinner(QColor lit = Color::accent, QColor unlit = Color::track);

    /// A wait shorter than `delay` shows nothing.
    void start(std::chrono::milliseconds delay = std::chrono::milliseconds(300));
    void stop();
    void setColors(QColor lit, QColor unlit);
    bool isSpinning() const { return timer_.isActive(); }

    static void drawRing(QPainter& painter, const QRectF& rect, int litDot, QColor lit, QColor unlit);

protected:
    void draw(QPainter& painter) override;

private:
    QColor lit_;
    QColor unlit_;
    int step_ = 0;
    Timer timer_;
};
