#pragma once

#include "core/Lifetime.h"
#include "store/item/BSBookDetailView.h"
#include "store/item/ItemState.h"
#include "store/parts/TabRows.h"

class BSBaseViewController;

/// The tab "详细信息": one row, the description's card. Its page is made only when the tab is first looked at.
class ItemDescription : public TabRows, private BSBookDetailViewDelegate {
public:
    ItemDescription(BSBaseViewController& screen, const ItemState& item);

    /// The item's state has changed.
    void updateDetailView();
    /// Asks for items like this one, unless they have come. The description does without them when they fail.
    void requestRecomms(Owner owner);

    int count() const override { return 1; }
    double heightAt(int row) const override;
    TableViewCell* cellAt(TableView& table, int row) override;

private:
    bool isReady() const { return content_ && content_->knowsItsHeight(); }

    void contentSizeChanged() override;
    void needViewPreviewsAtIndex(int index) override;
    void needViewDetailForBook(const BSMsgLibInfo& info) override;
    void needViewWebPage(const QUrl& url) override;
    void needViewWholeDescription() override;

    BSBaseViewController& screen_;
    const ItemState& item_;
    QList<BSMsgLibInfo> recomms_;
    TableViewCell* cell_ = nullptr;
    BSBookDetailView* content_ = nullptr;
};
