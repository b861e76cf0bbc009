#pragma once

#include "ui/lists/ScrollView.h"
#include "ui/screens/ViewController.h"

class Label;

/// Pictures on black, one a page. A double tap or a pinch enlarges; the close button or Escape leaves.
///
///     present(makeScreen<PhotoBrowser>(urls, index));
class PhotoBrowser : public ViewController, private ScrollViewDelegate {
public:
    PhotoBrowser(QStringList urls, int index);

    int currentIndex() const { return index_; }

protected:
    void viewDidLoad() override;

private:
    class Page;

    void scrollViewDidScroll(ScrollView& strip) override;
    void showIndex(int index);

    QStringList urls_;
    int index_;
    QList<Page*> pages_;
    Label* counter_ = nullptr;
};
