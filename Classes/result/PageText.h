#pragma once

#include "ui/view/Theme.h"

#include <QGlyphRun>

class QPainter;

/// A piece of text as the web engine sets it on the pages of `resources/www`, to the pixel.
class PageText {
public:
    /// The font of its language, for a text that the page marks with one.
    enum class Font { Plain, Chinese };

    PageText(const QString& text, TextStyle style, QColor color, Font font = Font::Plain);

    /// As `languageOf` in the page has it.
    static Font fontOf(const QString& text);

    double width() const { return width_; }
    /// The line's height above the baseline, and below.
    double above() const { return above_; }
    double below() const { return style_.lineHeight - above_; }
    void draw(QPainter& painter, QPointF baseline) const;

private:
    TextStyle style_;
    QColor color_;
    double width_ = 0;
    double above_ = 0;
    QList<QGlyphRun> letters_;
};

/// Texts that stay together on a line.
struct PageWord {
    std::vector<PageText> texts;
    /// From the word before on the same line.
    double before = 0;
    /// Between the texts.
    double gap = 0;
    /// By how much it may miss the room that is left, since running text is not rounded letter by letter.
    double overhang = 0;

    double width() const;
    /// A running text. Remarks in brackets, such as "(literary)", step back.
    static std::vector<PageWord> split(const QString& text, TextStyle style, QColor color, PageText::Font font);
};
