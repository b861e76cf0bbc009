#pragma once

#include "ui/lists/ScrollView.h"
#include "ui/lists/TableViewCell.h"

class PageControl;

/// The banner above the categories: one picture a page.
class BSTopCateCell : public TableViewCell, private ScrollViewDelegate {
public:
    static constexpr double kHeight = 141;

    struct Page {
        /// Without one the page stays empty.
        QString picture;
        QString name;
        std::function<void()> open;
    };

    BSTopCateCell();

    void setPages(const QList<Page>& pages);

private:
    void scrollViewDidScroll(ScrollView&) override;
    void scrollViewDidEndDecelerating(ScrollView&) override;

    ScrollView* scrollView_;
    PageControl* pageControl_;
};
