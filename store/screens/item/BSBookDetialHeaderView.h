#pragma once

#include "storecore/model/Book.h"
#include "ui/view/View.h"

class Button;
class Label;
class ProgressView;
class RatingStars;
class RemoteImageView;
class StrikeThroughLabel;

class BSBookDetailDownloadDelegate {
public:
    virtual ~BSBookDetailDownloadDelegate() = default;

    virtual void didClickDownloadButton() {}
    /// The button beside the main one, which for an item that is still to be bought is its trial's.
    virtual void didClickTrialDownloadButton() {}
    virtual void didClickPauseButton() {}
};

/// The top of an item's page: cover, rating and facts, and under them either two buttons or a download's progress.
class BSBookDetialHeaderView : public View {
public:
    struct Buttons {
        QString action;
        /// The action's title is a price.
        bool isPrice = false;
        /// Empty hides the second button.
        QString second;
        bool enabled = true;
        /// What has arrived of a paused download, from 0 to 1.
        double progress = 0;
    };

    explicit BSBookDetialHeaderView(BSBookDetailDownloadDelegate& delegate);

    void showFacts(const Book& book);
    void showButtons(const Buttons& buttons);
    /// From 0 to 1.
    void showProgress(double progress, bool canPause);

private:
    void layoutLabels();

    RemoteImageView* cover_;
    RatingStars* stars_;
    Label* labelStarsNum_;
    Label* labelCount_;
    Label* labelUpdateTime_;
    Label* orgAmountText_;
    StrikeThroughLabel* orgAmount_;
    Label* labelPress_;
    Button* btnAction_;
    Button* btnTrial_;
    ProgressView* progressView_;
    View* download_;
    Label* progressLabel_;
    Button* btnPause_;
};
