/*
 * Finds the line of text at a picture's centre by counting text pixels in each row of a window
 * around it. TextLineAnalyser turns the window into a row profile in which zero means blank, and
 * FocusWindow walks up and down from the centre row until it meets such rows. bestSplit sets both
 * thresholds, the one between ink and ground and the one between text rows and faint ones.
 */
#include "camera/recognition/TextLineLocator.h"

#include <array>
#include <numeric>

namespace {

constexpr QSize kFocusWindow{200, 120};
constexpr int kProfileBins = 64;

double squaredDeviation(std::span<const int> values)
{
    // bestSplit passes an empty second segment at its last index; it costs nothing and must not
    // reach the division.
    if (values.empty())
        return 0;
    const double mean = std::accumulate(values.begin(), values.end(), 0.0) / values.size();
    return std::accumulate(values.begin(), values.end(), 0.0,
                           [mean](double sum, int value) { return sum + (value - mean) * (value - mean); });
}

/// A picture's pixels in one known form, whatever form it came in.
class RgbaImage {
public:
    // The cast in row() relies on this format, which holds each pixel as one 32-bit QRgb.
    explicit RgbaImage(const QImage& image) : image_(image.convertToFormat(QImage::Format_RGB32)) {}

    int width() const { return image_.width(); }
    int height() const { return image_.height(); }
    std::span<const QRgb> row(int index) const
    {
        return std::span(reinterpret_cast<const QRgb*>(image_.constScanLine(index)), width());
    }

private:
    QImage image_;
};

/// Tells the rows of a picture that hold text from those that do not.
class TextLineAnalyser {
public:
    // The image is needed only during construction, so a temporary will do. The order matters: the
    // cut is worked out from the smoothed counts.
    explicit TextLineAnalyser(const RgbaImage& image) : rowProfile_(image.height())
    {
        countTextPixels(image);
        smooth();
        dropFaintRows();
    }

    bool hasText(int row) const { return row >= 0 && row < std::ssize(rowProfile_) && rowProfile_[row] != 0; }

private:
    /// Text is whichever of bright and dark there is less of.
    void countTextPixels(const RgbaImage& image)
    {
        std::vector<int> grey;
        grey.reserve(image.width() * image.height());
        std::array<int, 256> histogram{};
        for (int row = 0; row < image.height(); ++row) {
            for (const QRgb pixel : image.row(row)) {
                grey.push_back((qRed(pixel) + qGreen(pixel) + qBlue(pixel)) / 3);
                ++histogram[grey.back()];
            }
        }
        const int split = bestSplit(histogram);
        // If 5000 of 24000 pixels are brighter than the split, that is under 12000, so the text is
        // bright and those 5000 are counted. At exactly half, the dark side is taken.
        const bool textIsBright =
            std::accumulate(histogram.begin() + split + 1, histogram.end(), 0) < std::ssize(grey) / 2;
        for (std::size_t index = 0; index < grey.size(); ++index)
            rowProfile_[index / image.width()] += (grey[index] > split) == textIsBright;
    }

    void smooth()
    {
        // Works in place from the top, so the two rows above are already smoothed: with 40 in
        // every row, row 2 becomes 200 / 10 = 20 and row 3 180 / 10 = 18. Two rows at each end
        // keep their raw counts.
        for (int row = 2; row + 2 < std::ssize(rowProfile_); ++row) {
            const auto around = std::span(rowProfile_).subspan(row - 2, 5);
            rowProfile_[row] = static_cast<int>(std::accumulate(around.begin(), around.end(), 0) / 10.0 + 0.5);
        }
    }

    void dropFaintRows()
    {
        // The added one keeps the largest count inside the last bin and the width above zero when
        // all rows are blank. A maximum of 127 gives bins 2 wide, so a split at bin 10 blanks the
        // rows that count less than 20.
        const double binWidth = (std::ranges::max(rowProfile_) + 1.0) / kProfileBins;
        std::array<int, kProfileBins> histogram{};
        for (const int count : rowProfile_)
            ++histogram[static_cast<int>(count / binWidth)];
        const int cut = static_cast<int>(bestSplit(histogram) * binWidth);
        std::ranges::replace_if(rowProfile_, [cut](int count) { return count < cut; }, 0);
    }

    std::vector<int> rowProfile_;
};

/// The part of a picture around its centre that is searched for the line.
class FocusWindow {
public:
    explicit FocusWindow(const QImage& frame) : frame_(frame), centre_(frame.width() / 2, frame.height() / 2) {}

    std::optional<TextLine> textLineBandAtCentre() const
    {
        // The crop leaves out the last column and row, so a side of one pixel would give an empty
        // window and a profile without a maximum.
        if (frame_.width() < 2 || frame_.height() < 2)
            return {};
        const QRect window = cropFocusWindow();
        const TextLineAnalyser analyser(RgbaImage(frame_.copy(window)));
        // Rows are relative to the window here. In a picture 480 high the window starts at 180 and
        // the walk at row 60; text in rows 50 to 70 ends it at 49 and 71, which gives 229 to 251.
        int above = centre_.y() - window.top();
        int below = above;
        while (analyser.hasText(above))
            --above;
        while (analyser.hasText(below))
            ++below;
        // Text that runs to the window's edge takes the walk one row outside. If the centre row is
        // blank, neither end has moved and there is no line.
        above = std::max(above, 0);
        below = std::min(below, window.height() - 1);
        if (above >= below)
            return {};
        return TextLine{window.top() + above, window.top() + below};
    }

private:
    QRect cropFocusWindow() const
    {
        const QPoint reach(kFocusWindow.width() / 2, kFocusWindow.height() / 2);
        return QRect(centre_ - reach, kFocusWindow) & frame_.rect().adjusted(0, 0, -1, -1);
    }

    // Held by reference: the picture must outlive this object.
    const QImage& frame_;
    const QPoint centre_;
};

} // namespace

std::optional<TextLine> locateTextLine(const QImage& picture)
{
    return FocusWindow(picture).textLineBandAtCentre();
}

int bestSplit(std::span<const int> values)
{
    int best = 0;
    double leastCost = std::numeric_limits<double>::infinity();
    // Both sums are computed afresh for each index, so the time grows with the square of the
    // length. For {1, 1, 9, 9} index 1 costs nothing and wins; on a tie the earlier index stays,
    // and empty input gives 0.
    for (int index = 0; index < std::ssize(values); ++index) {
        const double cost = squaredDeviation(values.first(index + 1)) + squaredDeviation(values.subspan(index + 1));
        if (cost < leastCost) {
            leastCost = cost;
            best = index;
        }
    }
    return best;
}
