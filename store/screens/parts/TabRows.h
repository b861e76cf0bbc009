#pragma once

class TableView;
class TableViewCell;

/// The rows under one tab of a page. Counting and measuring them requests nothing.
class TabRows {
public:
    virtual ~TabRows() = default;

    virtual int count() const = 0;
    virtual double heightAt(int row) const = 0;
    /// Asked only for a row that comes into sight.
    virtual TableViewCell* cellAt(TableView& table, int row) = 0;
    virtual bool canSelect(int row) const { return false; }
    virtual void select(int row) {}

    /// The rows are others than before.
    std::function<void()> onChanged = [] {};
};
