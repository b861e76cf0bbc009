#pragma once

#include "store/coins/PayHandOver.h"
#include "store/item/BSBookDetialHeaderView.h"
#include "store/item/ItemDownloads.h"

class BSBaseViewController;

/// What the buttons in an item's header read, and what a press means: read, download, try, subscribe or buy.
class ItemActions : public BSBookDetailDownloadDelegate {
public:
    ItemActions(BSBaseViewController& screen, ItemState& item, ItemDownloads& downloads);

    void updateDetailButton(BSBookDetialHeaderView& header) const;

    void didClickDownloadButton() override;
    void didClickTrialDownloadButton() override;
    void didClickPauseButton() override;

    /// Opens the item, its trial copy or one of its parts.
    void open(const Book& book);
    /// Asks `question`, whose "购买" leads to the pay page.
    void offerToBuy(const QString& question);
    /// The screen is being left: the pay page is no longer wanted.
    void abandonPaying();

private:
    /// What the button beside the main one is for.
    enum class Second { Nothing, ReadTrial, DownloadTrial, Update, GiveUp };

    Second second() const;
    QString actionTitle() const;
    /// The item or its trial copy, while it is on its way; otherwise null.
    const Book* runningDownload() const;
    /// The one that a button can go on with; otherwise null.
    const Book* pausedDownload() const;
    void toggleSubscription();
    void goPay();
    void payingEnded(PayHandOver::Outcome outcome);

    BSBaseViewController& screen_;
    ItemState& item_;
    ItemDownloads& downloads_;
    PayHandOver paying_;
};
