#pragma once

#include "kit/screens/BSBaseViewController.h"
#include "store/accounts/AccountFollowing.h"
#include "storecore/model/Book.h"

/// What a verified account says of itself, under its cover, its name and the button that follows it.
class BSVerifiedAccountDetailViewController : public BSBaseViewController {
public:
    BSVerifiedAccountDetailViewController(Book account, bool followed);

protected:
    void viewDidLoad() override;

private:
    void addHeader(View& content);

    const Book account_;
    AccountFollowing following_;
};
