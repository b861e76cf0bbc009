/*
 * Draws a ring of dots and moves the lit one on at each beat of a timer. The same timer first
 * waits out the delay in start() and then repeats the beat, so stop() has a single thing to end in
 * either stage. The view stays hidden until the beat begins.
 */
#include "ui/controls/Spinner.h"

#include <QPainter>

namespace {
constexpr int kDots = 5;
constexpr std::chrono::milliseconds kBeat{200};
} // namespace

Spinner::Spinner(QColor lit, QColor unlit) : lit_(lit), unlit_(unlit)
{
    setDrawsContent(true);
    setAccessibleRole(QAccessible::Animation);
    setAccessibleName("请稍候");
    userInteractionEnabled = false;
    resize({20, 20});
    setHidden(true);
}

void Spinner::start(std::chrono::milliseconds delay)
{
    // While the timer is active, a further start() changes nothing, not even the delay.
    if (isSpinning())
        return;
    const auto spin = [this] {
        setHidden(false);
        timer_.repeat(kBeat, [this] {
            // stop() leaves step_ as it is, so the next start goes on from the dot that was lit
            // last.
            step_ = (step_ + 1) % kDots;
            setNeedsDisplay();
        });
    };
    if (delay.count() > 0)
        timer_.start(delay, spin);
    else
        spin();
}

void Spinner::stop()
{
    timer_.stop();
    setHidden(true);
}

void Spinner::setColors(QColor lit, QColor unlit)
{
    lit_ = lit;
    unlit_ = unlit;
    setNeedsDisplay();
}

void Spinner::draw(QPainter& painter)
{
    drawRing(painter, bounds(), step_, lit_, unlit_);
}

void Spinner::drawRing(QPainter& painter, const QRectF& rect, int litDot, QColor lit, QColor unlit)
{
    const double side = std::min(rect.width(), rect.height());
    painter.setPen(Qt::NoPen);
    for (int dot = 0; dot < kDots; ++dot) {
        const double angle = 2 * M_PI * dot / kDots;
        painter.setBrush(dot == litDot ? lit : unlit);
        // Dot 0 is at the top and the rest follow clockwise, as y grows downwards. With a side of
        // 20 the centres lie 7.2 from the middle and the dots have a radius of 2, so the ring
        // reaches 9.2 of the 10 available.
        painter.drawEllipse(rect.center() + QPointF(std::sin(angle), -std::cos(angle)) * side * 0.36, side / 10,
                            side / 10);
    }
}
