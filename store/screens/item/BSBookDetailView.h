#pragma once

#include "storecore/model/Book.h"
#include "ui/view/View.h"

class ForeignText;
class Label;
class ScrollView;

class BSBookDetailViewDelegate {
public:
    virtual ~BSBookDetailViewDelegate() = default;

    /// The view has taken another height, or has come to know it.
    virtual void contentSizeChanged() {}
    virtual void needViewPreviewsAtIndex(int index) {}
    virtual void needViewDetailForBook(const BSMsgLibInfo& info) {}
    virtual void needViewWebPage(const QUrl& url) {}
    /// The description is too long to stand here.
    virtual void needViewWholeDescription() {}
};

/// The card that describes an item: screenshots, the publisher's text, further facts, and items like it. It sets its
/// own height; a section without content leaves no trace.
class BSBookDetailView : public View {
public:
    explicit BSBookDetailView(BSBookDetailViewDelegate& delegate);

    void updateViewsWithBook(const Book& book);
    /// The first list that is not empty stays.
    void setRecomms(const QList<BSMsgLibInfo>& items);
    /// False until the text has been set once, which it is only while the view is in a window.
    bool knowsItsHeight() const { return knowsItsHeight_; }

private:
    struct Section {
        Label* title;
        View* body;
    };

    void addSection(const QString& title, View* body);
    void showPreviews(const QStringList& urls);
    void doLayout();

    BSBookDetailViewDelegate& delegate_;
    ScrollView* imagesContent_;
    ForeignText* webView_;
    Label* infos_;
    ScrollView* recommView_;
    QList<Section> sections_;
    bool knowsItsHeight_ = false;
};
