#pragma once

#include "database/IndexDataItem.h"
#include "ui/lists/ScrollView.h"

class IndexTopQueryInputView;
class Label;
class PageControl;

/// The top of the feed: pictures that page sideways with the search bar on them, and the words of the page on display.
/// The daily sentence comes first, then the second and third frame.
class IndexHeaderView : public View, private ScrollViewDelegate {
public:
    static constexpr double kPictureHeight = 200;

    IndexHeaderView();

    /// A tap on the picture or the words.
    std::function<void(const IndexDataItem&)> onSelect;

    IndexTopQueryInputView* inputView() const { return inputView_; }
    const QList<IndexDataItem>& items() const { return items_; }

    /// Takes an item in, and the height of the tallest page, so that paging moves nothing below.
    void updateHeaderViewWithItem(const IndexDataItem& item);
    void resetHeaderView();

protected:
    void layoutSubviews() override;

private:
    class Slide;

    void place(const IndexDataItem& item);
    void showItems();
    void showWords();
    void didTurnTo(int page);
    void scrollViewDidEndDecelerating(ScrollView&) override;

    ScrollView* homepageImage_;
    IndexTopQueryInputView* inputView_;
    PageControl* pageControl_;
    Label* labelDaily_;
    Label* labelDailyCN_;
    QList<IndexDataItem> items_;
    QList<Slide*> slides_;
};
