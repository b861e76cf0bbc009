#pragma once

#include "kit/screens/BSBaseViewController.h"
#include "ui/lists/TableView.h"
#include "wordbook/KLPlayWordsViewController.h"
#include "wordbook/WordList.h"
#include "wordbook/WordSelection.h"

class KLWBSearchBar;
class RefreshTableHeaderView;
class ReviewCheck;
class ReviewTipBar;
class StateView;
class WordBookMenu;

/// The wordbook's tab: the saved words by initial or by day, with search, tags, editing, and sync by a pull.
///
/// The edit mode and the sync have a source each. Whatever changes a state calls `updateBars`, which derives every
/// button from the states, so that no path can leave one locked.
class KemlinWordBookViewController : public BSBaseViewController, private TableViewDelegate {
public:
    explicit KemlinWordBookViewController(std::shared_ptr<ReviewCheck> review);

    /// Opens the review, if any word is due.
    void goToReviewWords();

private:
    void viewDidLoad() override;
    void viewWillAppear(bool animated) override;
    void viewDidAppear(bool animated) override;
    void viewWillDisappear(bool animated) override;
    void viewDidLayoutSubviews() override;
    void registerNotifications() override;
    bool keyPressed(const QKeyEvent& key) override;
    void scrollToTop() override;

    // List
    void buildList();
    void buildBars();
    void followAccount();
    void asyncRefreshData();
    void setFilter(const WordFilter& filter);
    void loadWordsFromDB();
    void loadAllWordsFromDB();
    void showWords(WordGroups groups, int total);
    void refreshDataAndStatus();
    void updateBars();
    void updateReviewTip();
    void buttonOrderByDate();
    void buttonAutoplayPlayPause();
    void buttonDisplayIntp();
    void buttonChooseTag();
    void pushPlayViewController(QList<WordEntry> words, qsizetype index, KLPlayWordsViewController::Mode mode);
    const WordEntry& entryAt(IndexPath path) const;

    int numberOfSections(TableView&) override;
    int numberOfRows(TableView&, int section) override;
    double heightForRow(TableView&, IndexPath) override;
    TableViewCell* cellForRow(TableView& table, IndexPath path) override;
    QString titleForHeader(TableView&, int section) override;
    QStringList sectionIndexTitles(TableView&) override;
    bool canSelectRow(TableView&, IndexPath path) override;
    void didSelectRow(TableView&, IndexPath path) override;
    void scrollViewWillBeginDragging(ScrollView&) override;
    void scrollViewDidScroll(ScrollView&) override;
    void scrollViewDidEndDragging(ScrollView&, bool) override;

    // Edit mode
    void buildMenu();
    void beginEdit(WordSelection selection);
    void buttonEndEdit();
    void configureNavigationItems();
    void toggleRow(IndexPath path);
    void selectAllOrCommit();
    void deleteSelectedRows();
    void changeReviewPlan();
    /// Locks the screen under the waiting sign, and answers what the wordbook is to call at the end.
    std::function<void(bool saved)> beginCommit(const QString& activity, const QString& failure,
                                                const QString& success = {});

    // Sync
    void syncOrLogin();
    void pushLoginView();
    void wordBookSyncStart();
    void wordBookSyncEnded(const QString& message);
    void offerFirstSync();

    const std::shared_ptr<ReviewCheck> review_;
    std::optional<QString> account_;
    WordFilter filter_;
    /// What `words_` was read for; nothing before the first read and after a change of account.
    std::optional<WordFilter> loadedFilter_;
    WordList words_;
    int total_ = 0;
    bool showsDefinitions_ = true;
    /// Present in edit mode.
    std::optional<WordSelection> selection_;
    bool committing_ = false;
    std::weak_ptr<KLPlayWordsViewController> player_;

    TableView* table_ = nullptr;
    KLWBSearchBar* searchBar_ = nullptr;
    StateView* emptyView_ = nullptr;
    RefreshTableHeaderView* pullHeader_ = nullptr;
    ReviewTipBar* reviewTip_ = nullptr;
    WordBookMenu* menu_ = nullptr;
    Toolbar* toolbar_ = nullptr;
    Button* tagButton_ = nullptr;
    Button* moreButton_ = nullptr;
    Button* commitButton_ = nullptr;
    Button* cancelButton_ = nullptr;
    Button* orderButton_ = nullptr;
    Button* playButton_ = nullptr;
    Button* definitionsButton_ = nullptr;

    /// A newer load drops the answers to the older.
    Lifetime loading_;
};
