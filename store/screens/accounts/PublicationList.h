#pragma once

#include "store/parts/PagedList.h"
#include "store/parts/TabRows.h"
#include "storecore/model/BSPublish.h"

class BSBaseViewController;

/// The tab "发布" of a verified account. A publication leads to a web page, to its own text, or to an item of the
/// store.
class PublicationList : public TabRows {
public:
    PublicationList(BSBaseViewController& screen, const QString& accountId);

    int count() const override { return publishes_.size() + publishes_.hasEndRow(); }
    double heightAt(int row) const override;
    TableViewCell* cellAt(TableView& table, int row) override;
    bool canSelect(int row) const override { return row < publishes_.size(); }
    void select(int row) override;

private:
    BSBaseViewController& screen_;
    PagedList<BSPublish, &BSPublish::publishId> publishes_;
};
