/*
 * Supplies the rows for the comments on an item or an account: a write button on item pages, the
 * comments loaded so far, and an end row when the paged list has one. count(), heightAt() and
 * cellAt() share one way of turning a row into a comment index, so they must change together.
 * Writing and answering go through didClickReplyButton(), which pushes the editor after its
 * checks.
 */
#include "store/comments/CommentList.h"

#include "core/Setting.h"
#include "store/comments/BSCommentViewController.h"
#include "store/parts/StoreVisits.h"
#include "ui/controls/Button.h"

namespace {

/// Owners of accounts write under their bare id, or under their address at this mail service.
const Setting<QString> ownerMailDomain{"default_key_store_owner_mail_domain", "example.org"};

// The first row on an item's page, rounded at the top corners to begin the card that the comments
// continue.
class WriteCommentCell : public TableViewCell {
public:
    explicit WriteCommentCell(std::function<void()> write)
    {
        setCornerRadius(Metric::cardRadius, TopLeftCorner | TopRightCorner);
        addHairline(Qt::BottomEdge);
        auto* button = contentView()->add<Button>("写评论", Button::Kind::Plain, std::move(write));
        button->setTitleColor(Color::accent);
        button->setPicture(Picture::icon("square_pencil", 18, Color::accent));
        button->fillSuperview();
    }
};

} // namespace

CommentList::CommentList(BSBaseViewController& screen, QString itemId, BSCommentCell::Page page)
    : screen_(screen), itemId_(std::move(itemId)), page_(page),
      comments_(
          [this](const Percent::Fields& fields) {
              // The paged list supplies its own fields and the item id is added to every request.
              // itemId_ is declared before comments_, so it is already set when the list is
              // constructed.
              return BSUtils::commentRequestUrlWithParams(fields + Percent::Fields{{"itemId", itemId_}});
          },
          "还没有评论", [this] { onChanged(); })
{
}

void CommentList::setAccountOwner(const QString& userId, const QString& accountName)
{
    // Stored before onChanged() can run, so that the redraw finds the new name.
    accountName_ = accountName;
    if (std::exchange(accountOwner_, userId) != userId)
        onChanged();
}

bool CommentList::isByAccount(const BSComment& comment) const
{
    // Without the check for an empty owner, a comment with no sender id would pass for the
    // account's own.
    return !accountOwner_.isEmpty() &&
           (comment.fromId == accountOwner_ || comment.fromId == accountOwner_ + '@' + ownerMailDomain());
}

void CommentList::didClickReplyButton(const std::optional<BSComment>& answered)
{
    // The login check comes first, and mayWrite() is asked after it has passed, as its contract
    // demands.
    if (StoreVisits::requireLogin(screen_, "登录后可以进行评论") && mayWrite())
        screen_.push(makeScreen<BSCommentViewController>(itemId_, answered, page_ == BSCommentCell::Page::Account));
}

int CommentList::count() const
{
    // The end row's flag adds 0 or 1: an item with three comments and an end row has 1 + 3 + 1 = 5
    // rows.
    return firstCommentRow() + comments_.size() + comments_.hasEndRow();
}

double CommentList::heightAt(int row) const
{
    const int index = row - firstCommentRow();
    if (index < 0)
        return Metric::row;
    return index < comments_.size() ? BSCommentCell::heightFor(comments_[index], page_) : comments_.endRowHeight();
}

TableViewCell* CommentList::cellAt(TableView& table, int row)
{
    const int index = row - firstCommentRow();
    if (index < 0)
        return table.dequeue<WriteCommentCell>([this] { didClickReplyButton(); });
    if (index == comments_.size())
        return comments_.endRowCell(table);

    // A copy, so that putting in the account's name leaves the stored comment alone. The reply
    // handler keeps this copy too, so an answer addresses the name shown here.
    BSComment comment = comments_[index];
    const bool byAccount = isByAccount(comment);
    if (byAccount)
        comment.userName = accountName_;
    auto* cell = table.dequeue<BSCommentCell>(page_);
    cell->layoutComment(comment, byAccount, [this, comment] { didClickReplyButton(comment); });
    return cell;
}
