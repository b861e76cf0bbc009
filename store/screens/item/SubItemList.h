#pragma once

#include "store/item/ItemActions.h"
#include "store/parts/Deletions.h"
#include "store/parts/TabRows.h"

class TableView;

/// The tab "列表": an item's parts, under a row of buttons that act on all of them.
class SubItemList : public TabRows {
public:
    SubItemList(BSBaseViewController& screen, ItemState& item, ItemDownloads& downloads, ItemActions& actions);

    /// While tidying up, only downloaded parts are listed, and their buttons delete them.
    bool isEditing() const { return isEditing_; }
    void actionEdit();

    /// The item's state has changed.
    void refresh();
    /// Brings a part's row up to date where it stands, so that a finger on it is not disturbed.
    void updateRow(TableView& table, const QString& bookId);

    int count() const override;
    double heightAt(int row) const override;
    TableViewCell* cellAt(TableView& table, int row) override;
    bool canSelect(int row) const override { return partAt(row) != nullptr; }
    void select(int row) override;

private:
    bool isFiltered() const { return isEditing_ || isOnlyShowDownloadedBook_; }
    bool isDownloadingAll() const;
    /// Null for the row of buttons, and for the one that says that nothing is downloaded.
    const Book* partAt(int row) const;
    TableViewCell* listHeaderCell(TableView& table);

    void openOrDownload(const Book& part);
    void invokeSubbookOption(const Book& part);
    /// At once on Wi-Fi; otherwise after `question`.
    void transfer(const QString& question, std::function<void()> start);
    void actionDownload();
    void actionSwitchShowMode();

    BSBaseViewController& screen_;
    ItemState& item_;
    ItemDownloads& downloads_;
    ItemActions& actions_;
    Deletions deletions_;
    /// Places in the item's list of parts.
    QList<int> listed_;
    /// The parts that are on the device. One whose update is on its way stays among them.
    QSet<QString> downloaded_;
    bool isEditing_ = false;
    bool isOnlyShowDownloadedBook_ = false;
};
