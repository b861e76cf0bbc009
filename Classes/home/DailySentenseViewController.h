#pragma once

#include "database/IndexDataItem.h"
#include "kit/screens/BSBaseViewController.h"

class Button;
class Label;
class RemoteImageView;
class ScrollView;
class WebView;

/// A daily sentence with its picture, date and sound. An item with a page of its own has that on a second screen below.
class DailySentenseViewController : public BSBaseViewController {
public:
    explicit DailySentenseViewController(IndexDataItem item);

    void setItem(IndexDataItem item);

    /// "August 6" for "2013-08-06" or "20130806"; otherwise empty.
    static QString monthAndDay(const QString& date);

protected:
    void viewDidLoad() override;
    void viewDidAppear(bool animated) override;
    void viewDidDisappear(bool animated) override;
    void viewDidLayoutSubviews() override;
    void scrollToTop() override;

private:
    void buildCard();
    void updateView();
    void layOutCard(const QRectF& room);
    void actionSound();
    void actionShare();
    void showMore();
    void swipeBack();
    void logReadingTime();

    IndexDataItem item_;
    std::optional<double> appearedAt_;
    bool showsMore_ = false;
    ScrollView* scrollView_ = nullptr;
    Label* labelMonthAndDay_ = nullptr;
    View* card_ = nullptr;
    RemoteImageView* imageView_ = nullptr;
    ScrollView* labelContainer_ = nullptr;
    Label* labelEN_ = nullptr;
    Label* labelCN_ = nullptr;
    Button* btnSound_ = nullptr;
    Button* btnMore_ = nullptr;
    WebView* webView_ = nullptr;
};
