#pragma once

#include "ui/lists/TableView.h"

class TextField;

/// The list under a search bar: suggestions for the typed text with a server's encyclopedia in second place, or, while
/// nothing is typed, the history, whose rows can be deleted. A choice ends the editing.
class QueryListView : public TableView, private TableViewDelegate {
public:
    /// The arrow keys in `field` move through the rows, and Return then chooses one.
    explicit QueryListView(TextField* field);

    std::function<void(const QString& word)> onWord;
    /// If set, takes the place of `onWord` for the first suggestion.
    std::function<void(const QString& word)> onFirstSuggestion;
    std::function<void(const QString& term)> onWiki;

    /// When the dictionary has no suggestion the typed text is offered, and an empty history says so. False leaves the
    /// list bare in both cases.
    bool fillsEmptyList = true;

    /// Makes a screenful of cells and their fonts, which together would cost the first key more than a frame.
    void preloadCells();

    /// Reads the history anew for a blank text.
    void showFor(const QString& text);

private:
    struct Row {
        enum class Kind { Word, Wiki, NoHistory };
        Kind kind = Kind::Word;
        QString text;
        QString definition;
    };

    void showSuggestions();
    void showHistory();
    static std::vector<Row> readHistory(int skipped, int most);
    void sayIfEmpty();
    void setRows(std::vector<Row> rows);
    bool steer(const QKeyEvent& key);

    int numberOfRows(TableView&, int) override { return static_cast<int>(rows_.size()); }
    double heightForRow(TableView&, IndexPath path) override;
    TableViewCell* cellForRow(TableView&, IndexPath path) override;
    bool canSelectRow(TableView&, IndexPath path) override;
    void didSelectRow(TableView&, IndexPath path) override;
    bool canDeleteRow(TableView&, IndexPath path) override;
    void commitDelete(TableView&, IndexPath path) override;
    void scrollViewWillBeginDragging(ScrollView&) override;

    TextField* field_;
    QString input_;
    std::vector<Row> rows_;
    Lifetime loading_;
};
