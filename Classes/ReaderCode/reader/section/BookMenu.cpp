#include "reader/section/BookMenu.h"

namespace {

struct Entry {
    MenuAction action;
    MenuType type;
    const char* title;
    bool isShown = true;
};

constexpr Entry kEntries[] = {
    {MenuAction::Copy, MenuType::Selection, "复制"},
    {MenuAction::Dictionary, MenuType::Selection, "词典"},
    {MenuAction::Highlight, MenuType::Selection, "高亮"},
    {MenuAction::Note, MenuType::Selection, "备注"},
    {MenuAction::Translate, MenuType::Selection, "翻译", false},
    {MenuAction::Search, MenuType::Selection, "百度搜索", false},
    {MenuAction::Share, MenuType::Selection, "分享", false},
    {MenuAction::Baike, MenuType::Selection, "百科", false},
    {MenuAction::HighlightColor, MenuType::Highlight, "颜色"},
    {MenuAction::HighlightRemoveHighlight, MenuType::Highlight, "移除高亮"},
    {MenuAction::HighlightNote, MenuType::Highlight, "备注"},
    {MenuAction::NoteColor, MenuType::Note, "颜色"},
    {MenuAction::NoteRemoveNote, MenuType::Note, "移除备注"},
    {MenuAction::ColorYellow, MenuType::Colors, "黄色"},
    {MenuAction::ColorBlue, MenuType::Colors, "蓝色"},
    {MenuAction::ColorPink, MenuType::Colors, "粉色"},
    {MenuAction::ColorGreen, MenuType::Colors, "绿色"},
    {MenuAction::ColorRed, MenuType::Colors, "红色"},
    {MenuAction::ColorPurple, MenuType::Colors, "紫色"},
    {MenuAction::BaikeBaidu, MenuType::Encyclopedias, "百度"},
    {MenuAction::BaikeWiki, MenuType::Encyclopedias, "维基"},
};

const Entry& entryOf(MenuAction action)
{
    return *std::ranges::find(kEntries, action, &Entry::action);
}

} // namespace

QList<MenuAction> BookMenu::actionsShown(MenuType type)
{
    QList<MenuAction> actions;
    for (const Entry& entry : kEntries) {
        if (entry.type == type && entry.isShown)
            actions.append(entry.action);
    }
    return actions;
}

bool BookMenu::accepts(MenuType type, MenuAction action)
{
    return entryOf(action).type == type;
}

QList<EditMenu::Item> BookMenu::items(const QList<MenuAction>& actions, const std::function<void(MenuAction)>& perform)
{
    QList<EditMenu::Item> items;
    for (const MenuAction action : actions)
        items.append({entryOf(action).title, [perform, action] { perform(action); }});
    return items;
}
