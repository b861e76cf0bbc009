#include "ui/lists/private/LetterIndex.h"

#include "ui/view/TextBlock.h"

namespace {

constexpr double kWidestPitch = 15.5;
constexpr double kMargin = 4;

} // namespace

LetterIndex::LetterIndex(std::function<void(int)> onPick) : onPick_(std::move(onPick))
{
    setAccessibleName("索引");
    setAccessibleRole(QAccessible::ScrollBar);
    setDrawsContent(true);
    // A gesture of its own keeps the slide from the table's.
    addGesture<PanGesture>(PanGesture::Axis::Any, [this](const PanGesture& pan, Gesture::Phase phase) {
        if (phase != Gesture::Phase::Cancelled)
            pickAt(pan.location().y());
    });
}

void LetterIndex::setTitles(const QStringList& titles)
{
    titles_ = titles;
    setHidden(titles.isEmpty());
    setNeedsDisplay();
}

double LetterIndex::pitch() const
{
    return std::clamp((height() - 2 * kMargin) / std::max<qsizetype>(1, titles_.size()), 1.0, kWidestPitch);
}

double LetterIndex::top() const
{
    return (height() - pitch() * titles_.size()) / 2;
}

bool LetterIndex::touchBegan(const Touch& touch)
{
    pickAt(touch.in(this).y());
    return true;
}

void LetterIndex::pickAt(double y)
{
    if (!titles_.isEmpty())
        onPick_(std::clamp<int>(static_cast<int>((y - top()) / pitch()), 0, titles_.size() - 1));
}

void LetterIndex::draw(QPainter& painter)
{
    // Where they do not all fit, only every second or third is written.
    const int stride = static_cast<int>(std::ceil(Type::tab.size / pitch()));
    for (int index = 0; index < titles_.size(); index += stride) {
        const QRectF place(0, Metric::snapped(top() + index * pitch()), width(), pitch());
        TextBlock(titles_[index], Type::tab).draw(painter, place, Color::accent, Qt::AlignCenter);
    }
}
