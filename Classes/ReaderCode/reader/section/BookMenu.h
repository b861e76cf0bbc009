#pragma once

#include "ui/screens/EditMenu.h"

/// The menus that a book's page can show.
enum class MenuType {
    Selection = 10000,
    Highlight = 10001,
    /// A highlight that has a note.
    Note = 10002,
    Colors = 10003,
    Encyclopedias = 10004,
};

enum class MenuAction {
    Copy,
    Translate,
    Dictionary,
    Search,
    Highlight,
    Note,
    Share,
    Baike,
    HighlightColor,
    HighlightRemoveHighlight,
    HighlightNote,
    NoteColor,
    NoteRemoveNote,
    /// In the order of MSSettings::HighlightColor.
    ColorYellow,
    ColorBlue,
    ColorPink,
    ColorGreen,
    ColorRed,
    ColorPurple,
    BaikeBaidu,
    BaikeWiki,
};

namespace BookMenu {

/// What the menu offers, in order. It accepts these, and for a selection a few more.
QList<MenuAction> actionsShown(MenuType type);
bool accepts(MenuType type, MenuAction action);
QList<EditMenu::Item> items(const QList<MenuAction>& actions, const std::function<void(MenuAction)>& perform);

} // namespace BookMenu
