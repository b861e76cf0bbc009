/*
 * Lays out a recording's row once in the constructor and refills it through bindViewWithData()
 * whenever the cell is given a recording. The card is one line high when folded and two when
 * unfolded, with the share and vote buttons on the second line. Taps go to the delegate together
 * with cachedData_; the cell itself changes no recording. The speaker's colour marks a recording
 * that has just begun to play, and binding clears it.
 */
#include "pronounce/world/GlobalPronounceTableViewCell.h"

#include "ui/controls/Button.h"
#include "ui/controls/Label.h"
#include "ui/view/Animation.h"

namespace {

using Action = GlobalPronounceDelegate::Action;

constexpr double kLine = Metric::row;
constexpr double kCardWidth = Metric::screenWidth - 2 * Metric::cardMargin;
constexpr double kTextLeft = 48;
constexpr double kVotesWidth = 64;

} // namespace

double GlobalPronounceTableViewCell::heightFor(const KLPronounceData& recording)
{
    // Serves both the table's row height and the card's size in bindViewWithData(), so the two
    // follow showVotes alike.
    return recording.showVotes ? 2 * kLine : kLine;
}

GlobalPronounceTableViewCell::GlobalPronounceTableViewCell(GlobalPronounceDelegate* delegate)
    : delegate_(delegate), bgView_(contentView()->add())
{
    setBackgroundColor(Color::clear);
    highlightColor = Color::clear;
    bgView_->setBackgroundColor(Color::card);
    bgView_->setFrame(Metric::cardMargin, 0, kCardWidth, kLine);
    bgView_->addHairline(Qt::TopEdge, Color::separator, Metric::margin);

    bgView_
        ->add<Button>(Picture::named("dict_pronounce_icon").resized({20, 20}), "发音",
                      [this] { delegate_->pronounceData(cachedData_); })
        ->setFrame(3, 0, kLine, kLine);
    speaker_ = bgView_->add<Label>(QString(), Type::value);
    // Ends where the vote count begins: 48 plus this width is the card's width less 64 and less
    // the arrow's kLine.
    speaker_->setFrame(kTextLeft, 0, kCardWidth - kTextLeft - kVotesWidth - kLine, kLine);
    votes_ = bgView_->add<Label>(QString(), Type::caption, Color::secondary);
    votes_->setAlignment(Qt::AlignRight);
    votes_->setFrame(kCardWidth - kLine - kVotesWidth, 0, kVotesWidth, kLine);
    arrow_ = bgView_->add<Button>(Picture(), QString(), [this] { delegate_->showHideButtons(cachedData_); });
    arrow_->setFrame(kCardWidth - kLine, 0, kLine, kLine);

    actions_ = bgView_->add();
    actions_->setFrame(0, kLine, kCardWidth, kLine);
    actions_->setBackgroundColor(Color::wash);
    addAction(Action::Share, "分享", "icon_pronounce_share");
    btnOppose_ = addAction(Action::Oppose, "反对", "icon_fd");
    btnVotes_ = addAction(Action::Endorse, "认同", "icon_zt");
}

Button* GlobalPronounceTableViewCell::addAction(Action action, const QString& title, const QString& picture)
{
    // The enum's order places the buttons: on a card 360 wide, Share starts at 0, Oppose at 120
    // and Endorse at 240.
    const double left = static_cast<int>(action) * kCardWidth / 3;
    auto* button = actions_->add<Button>(title);
    // cachedData_ is read at the tap, so a reused cell reports the recording it shows now.
    button->onTap = [this, action] { delegate_->clickButton(action, cachedData_); };
    button->setFrame(left, 0, kCardWidth / 3, kLine);
    button->setStyle(Type::caption);
    button->setTitleColor(Color::text);
    button->setPicture(Picture::named(picture).resized({18, 18}));
    // Slashes stand on the borders between buttons, so the first button gets none.
    if (left > 0) {
        auto* slash = actions_->add<Label>("/", Type::meaning, Color::off);
        slash->userInteractionEnabled = false;
        slash->sizeToFit();
        slash->setCenter({left, kLine / 2});
    }
    return button;
}

void GlobalPronounceTableViewCell::bindViewWithData(const Recording& recording)
{
    cachedData_ = recording;
    bgView_->resize({kCardWidth, heightFor(*recording)});
    speaker_->setText(recording->sexName() + "　" + recording->countryName);
    showVoteCount(*votes_, recording->votes);
    arrow_->setPicture(Picture::named(recording->showVotes ? "dict_up_icon" : "dict_down_icon"));
    arrow_->setAccessibleName(recording->showVotes ? "收起" : "展开");
    actions_->setHidden(!recording->showVotes);
    btnOppose_->setEnabled(recording->canOppose);
    btnVotes_->setEnabled(recording->canVote);
    // A reused cell may still carry the mark of another row; a caller that wants it sets it again
    // after binding.
    setPronouncingEnd();
}

void GlobalPronounceTableViewCell::fadeActionsIn()
{
    actions_->setAlpha(0);
    Animation::run(this, Motion::arrive, [this] { actions_->setAlpha(1); });
}

void GlobalPronounceTableViewCell::setPronouncingBegin()
{
    speaker_->setTextColor(Color::link);
}

void GlobalPronounceTableViewCell::setPronouncingEnd()
{
    speaker_->setTextColor(Color::text);
}

void GlobalPronounceTableViewCell::setHighlighted(bool highlighted)
{
    TableViewCell::setHighlighted(highlighted);
    // The row's own highlight colour is clear, so the card shows the press instead.
    bgView_->setBackgroundColor(highlighted ? Color::pressed : Color::card);
}

void showVoteCount(Label& label, int votes)
{
    const QString number = QString::number(votes);
    // For 12 votes the coloured run covers the first two characters.
    label.setText(number + "票", {{.length = static_cast<int>(number.size()), .color = Color::done}});
}
