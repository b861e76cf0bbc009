#pragma once

#include "store/comments/BSCommentCell.h"
#include "store/parts/PagedList.h"
#include "store/parts/TabRows.h"
#include "storecore/model/Book.h"

class BSBaseViewController;

/// The comments on an item or a verified account, and the way to write or answer one.
class CommentList : public TabRows {
public:
    /// On an item's page the first row is the button that writes a comment.
    CommentList(BSBaseViewController& screen, QString itemId, BSCommentCell::Page page);

    /// Asked once it is known that somebody is logged in; it says why not by itself.
    std::function<bool()> mayWrite = [] { return true; };

    /// Starts again from the newest comment.
    void reload() { comments_.restart(); }
    /// What this user has written is shown as the account's own word, under `accountName`.
    void setAccountOwner(const QString& userId, const QString& accountName);
    /// Writes a comment, or an answer to one.
    void didClickReplyButton(const std::optional<BSComment>& answered = {});

    int count() const override;
    double heightAt(int row) const override;
    TableViewCell* cellAt(TableView& table, int row) override;

private:
    int firstCommentRow() const { return page_ == BSCommentCell::Page::Item ? 1 : 0; }
    bool isByAccount(const BSComment& comment) const;

    BSBaseViewController& screen_;
    const QString itemId_;
    const BSCommentCell::Page page_;
    QString accountOwner_;
    QString accountName_;
    PagedList<BSComment, &BSComment::commentId> comments_;
};
