#pragma once

#include "ui/lists/ReusePool.h"
#include "ui/lists/ScrollView.h"
#include "ui/lists/TableViewCell.h"

#include <QPointer>

#include <map>

class LetterIndex;
class TableView;

struct IndexPath {
    int section = 0;
    int row = 0;
    auto operator<=>(const IndexPath&) const = default;
};

/// What a table shows, and what it reports. Counts and heights are asked inside `reloadData` and its kin, so they must
/// have no side effects; a cell is asked for only when its row comes into sight.
class TableViewDelegate : public ScrollViewDelegate {
public:
    virtual int numberOfSections(TableView&) { return 1; }
    virtual int numberOfRows(TableView&, int section) = 0;
    virtual double heightForRow(TableView&, IndexPath) { return Metric::row; }
    /// One from `TableView::dequeue`, or one that the screen owns and keeps.
    virtual TableViewCell* cellForRow(TableView&, IndexPath) = 0;

    /// A section's header stays at the top while its rows pass. A title alone makes a grey strip.
    virtual QString titleForHeader(TableView&, int section) { return {}; }
    virtual double heightForHeader(TableView& table, int section);
    /// A view without an owner is disposed of when it leaves sight.
    virtual View* viewForHeader(TableView&, int section) { return nullptr; }
    /// The letters along the right edge; none hides them.
    virtual QStringList sectionIndexTitles(TableView&) { return {}; }
    virtual int sectionForIndexTitle(TableView&, int index) { return index; }

    /// Rows that cannot be selected show no highlight, and the arrow keys pass them by.
    virtual bool canSelectRow(TableView&, IndexPath) { return true; }
    /// A tap, or Return. The highlight goes by itself.
    virtual void didSelectRow(TableView&, IndexPath) {}
    /// Whether a swipe to the left, or the Delete key, offers "删除".
    virtual bool canDeleteRow(TableView&, IndexPath) { return false; }
    /// Take the row out of the data, then call `deleteRow` or `reloadData`.
    virtual void commitDelete(TableView&, IndexPath) {}
};

/// A list of rows in sections, of which only those in sight have cells.
///
/// Cells that a screen owns never leave the window, in sight or not: the pages in them go on drawing.
class TableView : public ScrollView {
public:
    enum class ScrollPosition { Nearest, Top, Middle, Bottom };

    explicit TableView(TableViewDelegate* delegate = nullptr);

    /// It is first asked by `reloadData`, or else by the first layout pass.
    void setDelegate(TableViewDelegate* delegate);

    /// A cell of exactly this class to fill anew; `arguments` make one when none is waiting.
    template <class Cell = TableViewCell, class... Arguments>
    Cell* dequeue(Arguments&&... arguments)
    {
        return pool_.take<Cell>({}, std::forward<Arguments>(arguments)...);
    }
    /// The same for cells of one class that are set up in different ways.
    template <class Cell = TableViewCell, class... Arguments>
    Cell* dequeueAs(const QString& identifier, Arguments&&... arguments)
    {
        return pool_.take<Cell>(identifier, std::forward<Arguments>(arguments)...);
    }
    /// Takes a screen's own cell into the window before its row is in sight, so that its page is drawn by then.
    void keepInWindow(TableViewCell* cell);

    // ---- Changes. A row above the top edge may change without moving what is seen.

    void reloadData();
    /// Asks for the row's height and cell again.
    void reloadRow(IndexPath row);
    /// Asks for the height alone.
    void rowHeightChanged(IndexPath row);
    /// The data has changed already. If more has changed than this, as when a section went too, all is reloaded.
    void insertRows(IndexPath first, int count = 1, bool animated = true);
    void deleteRow(IndexPath row, bool animated = true);

    /// Above and below the rows, at the height that they have when set; set one again after resizing it. Null removes.
    void setTableHeaderView(View* header);
    void setTableFooterView(View* footer);
    View* tableHeaderView() const { return header_; }
    View* tableFooterView() const { return footer_; }
    /// The line under each row; clear for none.
    void setSeparator(QColor color, double inset = Metric::margin);

    // ---- Rows

    int numberOfSections() const { return static_cast<int>(sectionStarts_.size()); }
    int numberOfRows(int section = 0) const;
    /// In the content; empty for a row that is not there.
    QRectF rectForRow(IndexPath row) const;
    std::optional<IndexPath> rowAt(QPointF pointInContent) const;
    /// Null when the row is out of sight.
    TableViewCell* cellForRow(IndexPath row);
    /// The row of a cell, or of any view inside one.
    std::optional<IndexPath> rowOf(const View* view) const;
    QList<IndexPath> visibleRows() const;
    void scrollToRow(IndexPath row, ScrollPosition position = ScrollPosition::Top, bool animated = false);

    /// The row that the arrow keys have reached. A reload forgets it.
    std::optional<IndexPath> currentRow() const { return current_; }
    void setCurrentRow(std::optional<IndexPath> row);

    bool touchBegan(const Touch& touch) override;
    void touchEnded(const Touch& touch) override;
    void touchCancelled(const Touch& touch) override;
    bool keyPressed(const QKeyEvent& key) override;

protected:
    void layoutSubviews() override;
    void didScroll() override { setNeedsLayout(); }
    void willBeginDragging() override;

private:
    /// A row, or with row -1 the header that every section has, if only of height 0.
    struct Slot {
        IndexPath path;
        double top = 0;
        double height = 0;
        double bottom() const { return top + height; }
        bool isHeader() const { return path.row < 0; }
    };
    /// Slots from `first` on stand `distance` away from their place while a gap opens or closes.
    struct Shift {
        int first = 0;
        double distance = 0;
        int fadingIn = 0;
        QPointer<View> fadingOut;
        double remaining = 0;
    };

    void readSlots();
    void stackSlots(double offsetShift = 0);
    std::optional<int> slotOf(IndexPath row) const;
    int slotAt(double y) const;
    int sectionEnd(int section) const;
    void spliceSlots(IndexPath first, int change, bool animated);
    void finishShift();
    void replaceEdgeView(QPointer<View>& place, View* view);

    void showSlotsInSight();
    View* makeView(int slot);
    void placeView(int slot, View* view);
    void release(View* view);
    void releaseAll();
    bool isKept(const View* view) const;
    TableViewCell* shownCell(std::optional<IndexPath> row) const;
    void updateLetterIndex();

    void updateHighlights();
    bool moveCurrentRow(int direction);
    bool deleteByKey();
    bool beginSwipe(const PanGesture& pan);
    void followSwipe(const PanGesture& pan, Gesture::Phase phase);
    void offerDelete(IndexPath row);
    void withdrawDelete(bool animated);
    void confirmDelete();

    TableViewDelegate* delegate_ = nullptr;
    ReusePool pool_;
    std::vector<Slot> slots_;
    std::vector<int> sectionStarts_;
    std::map<int, QPointer<View>> shown_;
    QPointer<View> header_;
    QPointer<View> footer_;
    LetterIndex* letters_ = nullptr;
    QColor separatorColor_ = Color::separator;
    double separatorInset_ = Metric::margin;
    std::optional<IndexPath> pressed_;
    std::optional<IndexPath> current_;
    std::optional<IndexPath> deleting_;
    Shift shift_;
    /// Counts the changes of `slots_`: a delegate may make one while it is being asked for a cell.
    int generation_ = 0;
    bool loaded_ = false;
    bool showingSlots_ = false;
    Lifetime shifting_;
};
