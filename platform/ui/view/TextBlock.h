#pragma once

#include "ui/view/Theme.h"

#include <QTextLayout>

#include <optional>

/// A stretch of a text that looks different from the rest.
struct TextSpan {
    int start = 0;
    int length = 0;
    std::optional<TextStyle> style;
    std::optional<QColor> color;
    bool operator==(const TextSpan&) const = default;
};

/// A text broken into lines. Measuring and drawing both go through it, so they never disagree.
class TextBlock {
public:
    static constexpr double kUnlimited = 1e6;

    /// With `maxLines` above 0, what does not fit is cut with "…".
    TextBlock(const QString& text, TextStyle style, double width = kUnlimited, int maxLines = 0,
              const QList<TextSpan>& spans = {});

    /// Opens a style's fonts and draws its Latin letters once, which costs the first text in it some milliseconds.
    static void warmUp(TextStyle style);

    /// The widest line by the height of all lines; nothing for an empty text.
    QSizeF size() const;
    int lineCount() const { return layout_.lineCount(); }
    bool isCut() const { return cut_; }

    void draw(QPainter& painter, const QRectF& rect, QColor color,
              Qt::Alignment alignment = Qt::AlignLeft | Qt::AlignVCenter) const;

private:
    void breakLines(const QString& text, double width, int maxLines);
    void drawLine(QPainter& painter, const QTextLine& line, QPointF baseline, QColor color) const;

    TextStyle style_;
    QTextLayout layout_;
    bool cut_ = false;
};

inline QSizeF measureText(const QString& text, TextStyle style, double width = TextBlock::kUnlimited, int maxLines = 0)
{
    return TextBlock(text, style, width, maxLines).size();
}
