#pragma once

#include "store/accounts/AccountFollowing.h"
#include "store/accounts/BSVerifiedAccountHeaderView.h"
#include "store/accounts/PublicationList.h"
#include "store/comments/CommentList.h"
#include "store/parts/TabbedPage.h"

/// The page of a verified account: a header with the button that follows it, and under it what the account has
/// published or what people say to it.
class BSVerifiedAccountViewController : public TabbedPage {
public:
    explicit BSVerifiedAccountViewController(Book account);

protected:
    void viewDidLoad() override;
    void viewWillAppear(bool animated) override;
    void viewDidAppear(bool animated) override;
    void didClickTab(int index) override;

private:
    enum Page { PublicationsPage, CommentsPage };

    void showDetail();
    void addWriteBar();
    void fadeWriteBar(double alpha);
    void refreshAccountInfo();
    void showAccountInfo(const QJsonObject& info);

    void scrollViewDidEndDragging(ScrollView&, bool willDecelerate) override;
    void scrollViewDidEndDecelerating(ScrollView&) override;

    const Book account_;
    AccountFollowing following_;
    PublicationList publications_;
    CommentList comments_;
    BSVerifiedAccountHeaderView* header_ = nullptr;
    Button* writeCommentButton_ = nullptr;
    Lifetime refreshing_;
};
