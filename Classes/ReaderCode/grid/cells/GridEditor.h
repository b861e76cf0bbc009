#pragma once

#include <QList>

#include <functional>
#include <optional>

class GridRoles;

/// Makes a grid follow its data: reloads, layout passes, and cells that are inserted, deleted or moved.
class GridEditor {
public:
    explicit GridEditor(GridRoles& grid) : grid_(grid) {}

    /// Nothing is laid out before this, or before the first reload.
    void expectData();
    void layoutPass();
    /// After a change of the settings that the cells were made for.
    void rebuild();

    void reloadDataToPage(int page);
    /// The same beneath a turn that goes on, and that reports the rest itself.
    void replaceCells(int page);
    void reflush(bool load, bool reload);
    /// True when a reload is waiting for the next layout pass: that will go to `page`.
    bool defersPage(int page);

    void reloadCells(const QList<int>& indexes, bool animated);
    void insertCells(QList<int> newIndexes, bool animated);
    void deleteCells(QList<int> oldIndexes, bool animated);
    /// The data has moved already, or else has to be told.
    enum class Mover { Data, Finger };
    void moveCell(int from, int to, bool animated, Mover mover);
    /// Makes a change to the cells, and sees to the pictures of the pages.
    void change(bool animated, const std::function<void()>& changes);

private:
    struct Reflush {
        bool load = false;
        bool reload = false;
        std::optional<int> page;
    };

    void dropCells();
    void renumber(const std::function<int(int)>& newIndex);
    /// Reloads, and answers false, when the data source's count is not the one that the edit leads to.
    bool addsUp(const char* edit, const QList<int>& sortedIndexes, int sign);

    GridRoles& grid_;
    bool hasData_ = false;
    std::optional<Reflush> reflush_;
};
