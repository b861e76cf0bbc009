#pragma once

#include <QImage>

#include <optional>
#include <span>

/// The first and the last row of a line of text in a picture.
struct TextLine {
    int top = 0;
    int bottom = 0;

    int height() const { return bottom - top + 1; }
    bool operator==(const TextLine&) const = default;
};

/// The run of rows with text that passes through the picture's centre, with one blank row on each side. Only the
/// 200 × 120 pixels around the centre are looked at. Text may be dark on light or light on dark.
std::optional<TextLine> locateTextLine(const QImage& picture);

/// The last index of the first of two segments whose means fit `values` best.
int bestSplit(std::span<const int> values);
