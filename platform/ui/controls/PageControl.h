#pragma once

#include "ui/controls/Control.h"

/// A dot for each page; nothing for a single page. A tap on either half goes one page that way.
class PageControl : public Control {
public:
    explicit PageControl(QColor current = Color::white, QColor others = Color::withOpacity(Color::white, 0.5));

    std::function<void(int page)> onChanged;

    int numberOfPages() const { return count_; }
    void setNumberOfPages(int count);
    int currentPage() const { return page_; }
    void setCurrentPage(int page);

    QSizeF sizeThatFits(QSizeF) const override;
    void touchEnded(const Touch& touch) override;
    void activate() override;
    QString accessibleValue() const override;

protected:
    void draw(QPainter& painter) override;

private:
    void turnTo(int page);

    QColor current_;
    QColor others_;
    int count_ = 0;
    int page_ = 0;
};
