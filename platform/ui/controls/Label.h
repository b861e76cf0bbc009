#pragma once

#include "ui/view/TextBlock.h"
#include "ui/view/View.h"

/// Plain text; one line cut with "…" unless told otherwise.
class Label : public View {
public:
    explicit Label(const QString& text = {}, TextStyle style = Type::row, QColor color = Color::text);

    QString text() const { return text_; }
    void setText(const QString& text, const QList<TextSpan>& spans = {});
    TextStyle style() const { return style_; }
    void setStyle(TextStyle style);
    void setTextColor(QColor color);
    /// Left and vertically centred at first. A direction that is not named keeps what it had.
    void setAlignment(Qt::Alignment alignment);
    /// 0 is any number.
    void setNumberOfLines(int lines);

    QSizeF sizeThatFits(QSizeF limit) const override;
    double heightForWidth(double width) const { return sizeThatFits({width, TextBlock::kUnlimited}).height(); }

protected:
    void draw(QPainter& painter) override;
    QString shownText() const override { return text_; }
    QColor textColor() const { return color_; }
    Qt::Alignment alignment() const { return alignment_; }

private:
    QString text_;
    QList<TextSpan> spans_;
    TextStyle style_;
    QColor color_;
    Qt::Alignment alignment_ = Qt::AlignLeft | Qt::AlignVCenter;
    int lines_ = 1;
};
