/*
 * Draws two pins, one at either end of a selection, and reports drags of them. A pin turns a pan
 * into a scene point and hands it to onMove with its end, but does not move itself. The owner has
 * to set onMove before a drag can begin, and to call placeAt with the new lines for the pins to
 * follow.
 */
#include "reader/section/SelectionHandles.h"

#include "ui/view/Theme.h"

#include <QPainter>

namespace {

constexpr double kWidth = 24;
constexpr double kStem = 2;
/// Beyond the head, for a finger.
constexpr double kReach = 8;

} // namespace

class SelectionHandles::Pin : public View {
public:
    Pin(SelectionHandles& handles, End end) : end_(end)
    {
        setDrawsContent(true);
        setAccessibleName(end == End::Start ? "所选文字的开头" : "所选文字的结尾");
        auto* pan = addGesture<PanGesture>(PanGesture::Axis::Any, [this, &handles](const PanGesture& drag, auto phase) {
            // Taken once per drag, so that frames set by placeAt while the finger moves do not
            // shift the anchor.
            if (phase == Gesture::Phase::Began)
                heldAt_ = mapToScene(stem().center());
            handles.onMove(phase, end_, heldAt_ + drag.translation());
        });
        pan->beginsAtOnce = [] { return true; };
    }

    void standAt(const QRectF& line)
    {
        const bool isStart = end_ == End::Start;
        setFrame((isStart ? line.left() : line.right()) - kWidth / 2, line.top() - (isStart ? kHead + kReach : 0),
                 kWidth, line.height() + kHead + kReach);
    }

    bool takesTaps() const override { return true; }

protected:
    void draw(QPainter& painter) override
    {
        const QRectF line = stem();
        // The 1 makes head and stem overlap, so no gap shows between them.
        const double middle = end_ == End::Start ? line.top() - kHead / 2 + 1 : line.bottom() + kHead / 2 - 1;
        painter.setPen(Qt::NoPen);
        painter.setBrush(Color::accent);
        painter.drawRect(line);
        painter.drawEllipse(QPointF(line.center().x(), middle), kHead / 2, kHead / 2);
    }

private:
    QRectF stem() const
    {
        return {(kWidth - kStem) / 2, end_ == End::Start ? kHead + kReach : 0, kStem, height() - kHead - kReach};
    }

    const End end_;
    QPointF heldAt_;
};

SelectionHandles::SelectionHandles() : start_(add<Pin>(*this, End::Start)), finish_(add<Pin>(*this, End::Finish))
{
    passesTouches = true;
    setHidden(true);
}

void SelectionHandles::placeAt(const QList<QRectF>& lines)
{
    if (lines.isEmpty())
        return;
    start_->standAt(mapRectFromScene(lines.first()));
    finish_->standAt(mapRectFromScene(lines.last()));
}
