#pragma once

#include "storecore/model/BSComment.h"
#include "ui/lists/TableViewCell.h"

class Button;
class RatingStars;

/// One comment: who wrote it and when, the stars that they gave, the text, and the way to answer it.
class BSCommentCell : public TableViewCell {
public:
    /// On a verified account's page a comment has no stars, and its card stands in from the row's ends.
    enum class Page { Item, Account };

    explicit BSCommentCell(Page page);

    /// `isVerifiedAccount`: the account itself wrote it.
    void layoutComment(const BSComment& comment, bool isVerifiedAccount, std::function<void()> reply);

    static double heightFor(const BSComment& comment, Page page);

private:
    const Page page_;
    View* card_;
    ImageView* verified_;
    Label* userName_;
    Label* time_;
    RatingStars* stars_;
    Label* content_;
    Button* replyButton_;
};
