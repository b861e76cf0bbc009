#pragma once

#include "ui/lists/ScrollView.h"

class SettingItemCell;

/// White cards of rows on the page colour, as on the settings tab. For short lists whose rows the screen keeps.
class SettingsList : public ScrollView {
public:
    /// Starts a card, under a caption if there is one.
    void addGroup(const QString& caption = {});
    /// Any view as the next row of the card, at its own height. Hidden rows leave no gap once `setNeedsLayout` is
    /// called.
    void addRow(View* row);
    /// A row that leads on. `icon` is a line icon's name, or empty.
    SettingItemCell* addLink(const QString& icon, const QString& title, std::function<void()> onTap);
    SettingItemCell* addSwitch(const QString& icon, const QString& title, bool on, std::function<void(bool)> onChanged);
    /// A row that only tells something.
    SettingItemCell* addValue(const QString& title, const QString& value = {});
    /// An explanation under the card.
    void addNote(const QString& text);
    /// A view below the last card, as wide as the list and at its own height.
    void setFooter(View* footer);

protected:
    void layoutSubviews() override;

private:
    struct Group {
        View* caption = nullptr;
        View* card = nullptr;
        QList<View*> rows;
        View* note = nullptr;
    };

    double layOutCard(const Group& group, double top);

    QList<Group> groups_;
    View* footer_ = nullptr;
};
