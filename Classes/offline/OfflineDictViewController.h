/*
 * Declares the screen that joins running downloads, installed packs and the server's offers in one
 * table. The table's callbacks work on sections_, a snapshot replaced as a whole by reload(), so
 * row numbers stay true between two reloads while the store moves on.
 */
#pragma once

#include "kit/screens/BSTableViewController.h"
#include "lookup/OfflineDictRecord.h"

class OfflineDictCell;

/// 离线词典: what is being downloaded, what is installed, and what the server offers.
class OfflineDictViewController : public BSTableViewController {
public:
    OfflineDictViewController();

protected:
    void viewDidLoad() override;
    void requestData() override;

    int numberOfSections(TableView&) override { return int(sections_.size()); }
    int numberOfRows(TableView&, int section) override { return int(sections_[section].rows.size()); }
    double heightForRow(TableView&, IndexPath path) override;
    TableViewCell* cellForRow(TableView& table, IndexPath path) override;
    double heightForHeader(TableView&, int section) override;
    View* viewForHeader(TableView&, int section) override;
    // The built-in dictionary can be neither selected nor deleted; a download can be selected but
    // is not deleted by this route.
    bool canSelectRow(TableView&, IndexPath path) override { return rowAt(path).kind != Kind::BuiltIn; }
    void didSelectRow(TableView&, IndexPath path) override;
    bool canDeleteRow(TableView&, IndexPath path) override { return rowAt(path).kind == Kind::Installed; }
    void commitDelete(TableView&, IndexPath path) override { uninstall(rowAt(path).record); }

private:
    enum class Kind { Download, BuiltIn, Installed, Offered };
    // Holds a copy of the record, so a row stays readable after the store or the manager has
    // dropped the original.
    struct Row {
        Kind kind;
        OfflineDictRecord record;
    };
    struct Section {
        QString title;
        std::vector<Row> rows;
    };

    // Unchecked: the path must stem from the table's last reload, and the reference lasts only
    // until the next one.
    const Row& rowAt(IndexPath path) const { return sections_[path.section].rows[path.row]; }
    std::vector<Section> currentSections() const;
    void reload();
    void showProgress();
    View* makeFooter();

    void fill(OfflineDictCell& cell, const Row& row);
    void fillInstalled(OfflineDictCell& cell, const OfflineDictRecord& record);
    void fillDownload(OfflineDictCell& cell, const QString& productId);
    void offerActions(const OfflineDictRecord& record);
    void download(const QString& productId);
    void setEnabled(const QString& productId, bool enabled);
    void uninstall(const OfflineDictRecord& record);

    // Describes the dictionary that comes with the app, which the manager's records do not supply.
    OfflineDictRecord builtIn_;
    std::vector<Section> sections_;
    // Puts reloads off until the current callback has returned.
    Timer reloading_;
};
