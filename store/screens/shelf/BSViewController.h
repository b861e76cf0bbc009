#pragma once

#include "kit/screens/BSBaseViewController.h"
#include "store/parts/Deletions.h"
#include "store/shelf/BSShelfView.h"
#include "storecore/shelf/Shelf.h"

class StateView;

/// The store's tab: the shelf of what has been collected, and the way into the catalogue.
class BSViewController : public BSBaseViewController, private BSGridViewDataSources, private BSGridViewViewDelegate {
public:
    BSViewController();

    /// Marks the way into the catalogue, until it is taken.
    void setHasNewUpdate(bool hasNewUpdate);

protected:
    void viewDidLoad() override;
    void viewWillAppear(bool animated) override;
    void viewDidAppear(bool animated) override;
    void viewWillDisappear(bool animated) override;
    void registerNotifications() override;
    void scrollToTop() override { shelf_->scrollToTop(); }
    bool keyPressed(const QKeyEvent& key) override;

private:
    int numberOfitemsInGridView(BSGridView&) override { return int(items_.size()) + 1; }
    Control* girdView(BSGridView& grid, int index) override;
    void didSelectItemAtIndex(int index) override;
    void didDeleteItemAtIndex(int index) override;
    void detectLongPress(BSGridView&) override;

    void initItems();
    void showItems(QList<Shelf::Item> items);
    void requestRecommendations();
    void updateProgress();
    void showProgress(const QHash<QString, BookProgressInfo>& progress);

    void open(const Shelf::Item& item);
    void openCatalogue(const QString& event);
    void actionEdit();
    void setEditing(bool isEditing);
    void remove(const Book& book);

    BSShelfView* shelf_ = nullptr;
    StateView* emptyHint_ = nullptr;
    View* editButton_ = nullptr;
    View* doneButton_ = nullptr;
    QList<Shelf::Item> items_;
    Deletions deletions_{*this};
    bool isEditing_ = false;
    bool isFirstLoad_ = true;
    bool hasNewUpdate_ = false;
    /// An empty shelf asks for recommendations when it appears, not when its last item has just been deleted.
    bool mayRecommend_ = false;
    /// All that has stood here in this run: what is gone has been taken away, and is not recommended again.
    QSet<QString> known_;
    Timer updateTimer_;
    /// Shows the waiting sign when the first reading takes long.
    Timer slowLoad_;
    Lifetime loading_;
    Lifetime recommending_;
};
