#pragma once

#include "result/DictResult.h"
#include "ui/lists/TableView.h"

class BasicDictResultCell;
class DictResultWebView;
class KLTyposCell;
class RapidIndex;
class SimpleDictResultCell;
struct MoreButton;

/// One row of the result list.
struct DictResultViewModel {
    /// `Missing` says in one line what `NoResult` says with a drawing, where more follows or may yet come.
    enum class Kind { Main, Section, Typos, Missing, NoResult };

    Kind kind = Kind::Section;
    QString id;
    bool folded = false;
};

/// Shows a `DictResult` as a list of cards. Each dictionary's cell is made once and keeps its page from word to word.
class DictResultListView : public View, private TableViewDelegate {
public:
    DictResultListView();

    std::function<void(const QString& id, const QString& link)> onLink;
    std::function<void(const QString& id, const MoreButton& more)> onMore;
    std::function<void(const QString& word)> onTypo;
    /// Once for each word, when its first row is on the screen.
    std::function<void()> onDrawn;

    SimpleDictResultCell* mainCell() const { return mainCell_; }
    void setFooter(View* footer);

    /// Empties the list at once, for another word.
    void clear();
    /// The first result of a word, or a fuller one. The rows follow when the pages have told their heights.
    void show(const DictResult& result, bool hasGlobalPronounce);
    void scrollToTop();

    /// The definition to keep in the wordbook: the built-in one, else what the pages make of the server's.
    QString wordbookDefinition() const;
    void updateWordbookMark();

    /// For a screen that lies deep in its stack: the rows stay as they are, and the pages come back on request.
    void releasePages();
    void restorePages();

private:
    using Kind = DictResultViewModel::Kind;

    DictResultViewModel makeItem(const QString& id) const;
    void render(const DictResultViewModel& item);
    BasicDictResultCell* sectionCell(const QString& id);
    void keep(TableViewCell* cell);
    void listenTo(DictResultWebView* page);
    QList<DictResultWebView*> pages() const;
    std::optional<int> rowOf(const QString& id) const;

    void reloadWhenAnswered();
    void reloadResultTable();
    void makeItems();
    void pageDidReport(const QString& id);
    void didDraw();

    void setFolded(int row, bool folded);
    void actionFold(const QString& id);
    void actionFoldAll(bool fold);
    void jumpTo(int row);
    void scrollToWantedRow();

    int numberOfRows(TableView&, int) override { return static_cast<int>(items_.size()); }
    double heightForRow(TableView&, IndexPath path) override;
    TableViewCell* cellForRow(TableView&, IndexPath path) override;
    bool canSelectRow(TableView&, IndexPath) override { return false; }
    void scrollViewWillBeginDragging(ScrollView&) override { wantedAtTop_.clear(); }

    TableView* table_;
    RapidIndex* index_;
    View* footer_ = nullptr;
    SimpleDictResultCell* mainCell_;
    KLTyposCell* typosCell_;
    TableViewCell* missingCell_;
    Label* missingText_;
    std::map<QString, BasicDictResultCell*> preloadedCells_;

    DictResult result_;
    bool hasGlobalPronounce_ = false;
    /// The rows of the table. They lag behind `result_` while `reloadDeadline_` runs.
    std::vector<DictResultViewModel> items_;
    Timer reloadDeadline_;
    /// The section that is being scrolled to, until its height is known.
    QString wantedAtTop_;
    bool drawn_ = false;
    /// Shows a fuller result that came before the first was on the screen.
    std::function<void()> afterDrawn_;
    Timer drawDeadline_;
};
