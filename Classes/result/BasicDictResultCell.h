#pragma once

#include "ui/lists/TableViewCell.h"

class DictResultWebView;

/// One dictionary's section of the result list: a title strip that folds it, its page, and maybe a "more" strip.
class BasicDictResultCell : public TableViewCell {
public:
    explicit BasicDictResultCell(const QString& title);

    std::function<void()> onFold;
    std::function<void()> onMore;

    DictResultWebView* webview() const { return webview_; }
    void setFolded(bool folded);
    double rowHeight() const;

protected:
    void layoutSubviews() override;

private:
    bool hasMore() const;

    Button* title_;
    ImageView* foldArrow_;
    DictResultWebView* webview_;
    Button* moreButton_;
    bool isFold_ = false;
};
