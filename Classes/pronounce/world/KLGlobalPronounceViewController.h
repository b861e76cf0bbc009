/*
 * Declares a table screen that owns the fetched recordings and acts as the delegate of its own
 * rows. The table callbacks read straight from recordings_ by section and row, and the private
 * delegate methods answer what is tapped in a row. Two timers act later on the same state: one
 * ends the playing mark, the other delays the waiting sign.
 */
#pragma once

#include "kit/screens/BSTableViewController.h"
#include "pronounce/world/GlobalPronounceTableViewCell.h"
#include "pronounce/world/WordRecordings.h"

class StateView;

/// The list of a word's recordings from all over the world, by language: to hear, to vote on and to share.
class KLGlobalPronounceViewController : public BSTableViewController, private GlobalPronounceDelegate {
public:
    explicit KLGlobalPronounceViewController(const QString& word);

protected:
    void viewDidLoad() override;
    void viewWillAppear(bool animated) override;
    void viewDidAppear(bool animated) override;
    void viewDidDisappear(bool animated) override;

private:
    int numberOfSections(TableView&) override;
    int numberOfRows(TableView&, int section) override;
    double heightForRow(TableView&, IndexPath path) override;
    double heightForHeader(TableView&, int section) override;
    View* viewForHeader(TableView&, int section) override;
    TableViewCell* cellForRow(TableView& table, IndexPath path) override;
    void didSelectRow(TableView&, IndexPath path) override;

    void pronounceData(const Recording& recording) override;
    void clickButton(Action action, const Recording& recording) override;
    void showHideButtons(const Recording& recording) override;

    const QList<RecordingSection>& sections() const { return recordings_.info().sections; }
    // The path must lie within the current sections. The reference points into recordings_ and
    // holds as long as that list is not replaced.
    const Recording& getDataByIndexPath(IndexPath path) const { return sections()[path.section].recordings[path.row]; }
    IndexPath pathOf(const Recording& recording) const;

    void showStatus();
    void announce(const Recording& recording);
    void voteData(const Recording& recording, Vote vote);
    void shareData(const KLPronounceData& recording);
    void actionGoToMap();

    WordRecordings recordings_;
    Button* btnMap_ = nullptr;
    StateView* stateView_ = nullptr;
    /// The one whose row stands out because it has just begun to play.
    Recording announced_;
    Timer announcement_;
    Timer waitingDelay_;
    // Zero while no appearance is being timed.
    double begin_ = 0;
};
