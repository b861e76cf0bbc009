#pragma once

#include "ui/view/View.h"

class Label;

/// The line below the text: the book's title, and the page.
class PageFooter : public View {
public:
    /// A long title is cut before its brackets or its colon.
    static QString shortTitle(QString title);

    PageFooter();

    void setTitle(const QString& title);
    /// `page` counts from 0.
    void setPage(int page, int count);
    void refreshSkin();

private:
    void arrange();

    Label* labelBottomTitle_;
    Label* labelBottomPageIndex_;
};
