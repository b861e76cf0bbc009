#pragma once

#include "store/comments/CommentList.h"
#include "store/item/ItemDescription.h"
#include "store/item/SubItemList.h"
#include "store/parts/TabbedPage.h"

class StateView;
struct StoreReply;

/// The page of one item of the store: a header with its buttons, and under it its parts, its description or its
/// comments. It asks the server at each appearance; without an answer it shows what the device knows.
class BSBookDetialViewController : public TabbedPage {
public:
    /// Of `bookInfo` no more than the id is needed.
    explicit BSBookDetialViewController(Book bookInfo);

    QString libID() const { return item_.libID(); }
    /// Nothing calls it yet.
    static void setBorderForLayer(View& view);

protected:
    void viewDidLoad() override;
    void viewWillAppear(bool animated) override;
    void viewDidAppear(bool animated) override;
    void viewWillDisappear(bool animated) override;
    void registerNotifications() override;
    void didClickTab(int index) override;
    bool keyPressed(const QKeyEvent& key) override;

private:
    enum Page { ListPage, DescriptionPage, CommentsPage };

    void refreshBookInfo();
    void receiveBookInfo(const StoreReply& reply);
    void showItem();

    ItemState item_;
    ItemDownloads downloads_;
    ItemActions actions_;
    SubItemList subItems_;
    ItemDescription description_;
    CommentList comments_;
    BSBookDetialHeaderView* header_ = nullptr;
    StateView* failure_ = nullptr;
    bool hasChosenPage_ = false;
    Lifetime refreshing_;
};
