/*
 * Lets the user write a comment and sends it as a store order. Construction fixes the item, the
 * comment being answered, if there is one, and whether the page belongs to a verified account;
 * these decide the rating row, the placeholder and the fields sent. The send button leads through
 * actionComment(), which rejects blank text, to send(). An accepted comment closes the screen,
 * while other outcomes leave the text in place for another try.
 */
#include "store/comments/BSCommentViewController.h"

#include "settings/AccountServers.h"
#include "stats/DictStatistics.h"
#include "store/parts/RatingStars.h"
#include "store/parts/StoreOrder.h"
#include "ui/controls/Button.h"
#include "ui/controls/Label.h"
#include "ui/controls/TextView.h"

BSCommentViewController::BSCommentViewController(QString bookId, std::optional<BSComment> answered,
                                                 bool isVerifiedAccount)
    : bookId_(std::move(bookId)), answered_(std::move(answered)), isVerifiedAccount_(isVerifiedAccount)
{
    setTitle("评论");
    setHidesTabBar(true);
}

void BSCommentViewController::viewDidLoad()
{
    BSBaseViewController::viewDidLoad();
    view()->setBackgroundColor(Color::card);
    btnSend_ = NavigationBar::iconButton(Picture::named("icon_send"), "发送", [this] { actionComment(); });
    navigationBar()->setRightItem(btnSend_);

    // Without the rating row the text starts at the top and score_ stays 0, so no score is sent
    // for an account.
    const double top = isVerifiedAccount_ ? 0 : addRatingRow();
    commentContent_ = view()->add<TextView>();
    commentContent_->setFrame(view()->bounds().adjusted(0, top, 0, 0));
    commentContent_->autoresizing = FlexibleSize;
    commentContent_->setStyle(Type::row);
    commentContent_->setInsets({Metric::margin, 12, Metric::margin, 12});
    commentContent_->setPlaceholder(answered_ ? "回复 " + answered_->userName : "写下你的想法");
    commentContent_->onReturn = [this] { btnSend_->activate(); };
}

double BSCommentViewController::addRatingRow()
{
    View* row = view()->add();
    row->setFrame(0, 0, view()->width(), 60);
    row->addHairline(Qt::BottomEdge);
    auto* caption = row->add<Label>("打个分：");
    caption->setFrame(Metric::margin, 0, 68, row->height());
    for (int score = 1; score <= RatingStars::kCount; ++score) {
        auto* star = row->add<Button>(Picture::named("icon_review01"), QString("%1 星").arg(score),
                                      [this, score] { clickStar(score); });
        star->setPicture(Picture::named("icon_review02"), Button::State::Selected);
        // Each star is centred in its own touch target to the right of the caption: the first half
        // a target along, the second one and a half.
        star->setCenter({caption->frame().right() + (score - 0.5) * Metric::touchTarget, row->height() / 2});
        stars_.append(star);
    }
    return row->height();
}

void BSCommentViewController::viewWillAppear(bool animated)
{
    BSBaseViewController::viewWillAppear(animated);
    commentContent_->beginEditing();
}

void BSCommentViewController::clickStar(int score)
{
    score_ = score;
    // Indexes count from 0 and scores from 1, so a score of 3 selects stars 0, 1 and 2 and clears
    // the rest. A tap can change the score but not take it back to 0.
    for (qsizetype each = 0; each < stars_.size(); ++each)
        stars_[each]->setSelected(each < score);
}

void BSCommentViewController::actionComment()
{
    DictStatistics::logBasicEventWithType(EventType::Action, "commnet");
    const QString text = commentContent_->text();
    // Trimming serves this check alone; the text is sent with its spaces as typed.
    if (text.trimmed().isEmpty())
        return displayFailed("评论不能为空");
    sending_.start(this, [this] { send(); });
}

void BSCommentViewController::send()
{
    const QString text = commentContent_->text();
    Percent::Fields fields{{"mode", "add"},
                           {"fromName", AccountServers::nickname()},
                           {"content", answered_ ? '@' + answered_->userName + "  " + text : text},
                           {"itemId", bookId_}};
    // The field is left out when no star was tapped, so that an unrated comment is not sent as a
    // score of zero.
    if (score_ > 0)
        fields.append({"score", QString::number(score_)});
    if (answered_)
        fields.append({"toId", answered_->commentId});

    // Disabled while the order is out, so a second tap cannot send the comment again. It is
    // enabled again below unless the order was accepted, when the screen goes away.
    btnSend_->setEnabled(false);
    startWaiting();
    sendStoreOrder(this, BSUtils::commentRequestUrlWithParams(fields), [this](OrderOutcome outcome) {
        stopWaiting();
        if (outcome == OrderOutcome::Accepted)
            return dissmissSelfAnimated();
        btnSend_->setEnabled(true);
        if (outcome == OrderOutcome::Refused)
            return displayFailed("评论失败");
        // Neither accepted nor refused: the comment may or may not have arrived, so this is left
        // to sending_ and not reported as a failure.
        sending_.noAnswerCame();
    });
}
