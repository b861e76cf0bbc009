/*
 * Declares a list row for one recording and the interface to which its buttons report. The row
 * keeps the recording it shows and asks the delegate to play, vote, share or fold; the delegate
 * acts and has the row bound again.
 */
#pragma once

#include "pronounce/world/KLPronounceData.h"
#include "ui/lists/TableViewCell.h"

class GlobalPronounceDelegate {
public:
    // The values run from 0 to 2 and give each button's column in the row.
    enum class Action { Share, Oppose, Endorse };

    virtual ~GlobalPronounceDelegate() = default;

    virtual void pronounceData(const Recording& recording) = 0;
    virtual void clickButton(Action action, const Recording& recording) = 0;
    virtual void showHideButtons(const Recording& recording) = 0;
};

/// A recording's row: who speaks and how many agree; unfolded, the buttons to share it and to vote.
class GlobalPronounceTableViewCell : public TableViewCell {
public:
    static double heightFor(const KLPronounceData& recording);

    explicit GlobalPronounceTableViewCell(GlobalPronounceDelegate* delegate);

    void bindViewWithData(const Recording& recording);
    void fadeActionsIn();
    void setPronouncingBegin();
    void setPronouncingEnd();

    void setHighlighted(bool highlighted) override;

private:
    Button* addAction(GlobalPronounceDelegate::Action action, const QString& title, const QString& picture);

    // Not owned. The buttons call it when tapped, so it has to outlive their use.
    GlobalPronounceDelegate* delegate_;
    Recording cachedData_;
    View* bgView_;
    Label* speaker_;
    Label* votes_;
    Button* arrow_;
    View* actions_;
    Button* btnOppose_;
    Button* btnVotes_;
};

/// "12票", with the number standing out.
void showVoteCount(Label& label, int votes);
