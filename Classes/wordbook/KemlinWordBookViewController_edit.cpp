/*
 * Runs the edit mode, which lasts as long as `selection_` is present. The menu starts it through
 * `beginEdit` with a purpose and the words ticked at first; rows then toggle, and one button
 * selects all or commits. A commit locks the screen in `beginCommit`, whose returned callback
 * unlocks it and, when saved, ends the mode through `buttonEndEdit`.
 */
#include "wordbook/KemlinWordBookViewController.h"

#include "KLWordBookManager/KLWordBook.h"
#include "stats/DictStatistics.h"
#include "stats/StatManager.h"
#include "ui/controls/Button.h"
#include "ui/controls/Toolbar.h"
#include "ui/screens/Alert.h"
#include "ui/screens/NavigationBar.h"
#include "ui/screens/Toast.h"
#include "wordbook/KLWordbookCell.h"
#include "wordbook/WordBookMenu.h"

using Purpose = WordSelection::Purpose;

void KemlinWordBookViewController::buildMenu()
{
    menu_ = view()->add<WordBookMenu>();
    menu_->fillSuperview();
    menu_->addEntry(Picture::named("icon_review"), "更改复习计划", [this] {
        KLWordBook::sharedInstance().wordsInReviewPlan(
            whileActive(), [this](QSet<QString> planned) { beginEdit({Purpose::ReviewPlan, std::move(planned)}); });
    });
    menu_->addEntry(Picture::named("icon_delecte"), "删除单词", [this] { beginEdit({Purpose::Delete, {}}); });

    moreButton_ = NavigationBar::iconButton(Picture::named("icon_morelist"), "更多",
                                            [this] { menu_->isHidden() ? menu_->open() : menu_->dismiss(); });
    commitButton_ = NavigationBar::textButton({}, [this] { selectAllOrCommit(); });
    cancelButton_ = NavigationBar::textButton("取消", [this] { buttonEndEdit(); });
    // They take turns in the bar, which would own only those that have had theirs.
    for (Button* item : {moreButton_, commitButton_, cancelButton_})
        item->setParent(view());
}

void KemlinWordBookViewController::beginEdit(WordSelection selection)
{
    // A sync may have started while the planned words were being fetched, and the edit mode must
    // not overlap with it.
    if (KLWordBook::sharedInstance().isSyncing())
        return;
    selection_ = std::move(selection);
    setToolbar(nullptr, true);
    refreshDataAndStatus();
}

void KemlinWordBookViewController::buttonEndEdit()
{
    // Callers such as a sync start or leaving the screen do not check, so nothing happens outside
    // the mode.
    if (!selection_)
        return;
    selection_.reset();
    setToolbar(toolbar_, isActive());
    refreshDataAndStatus();
}

void KemlinWordBookViewController::configureNavigationItems()
{
    navigationBar()->setLeftItem(selection_ ? commitButton_ : nullptr);
    navigationBar()->setRightItem(selection_ ? cancelButton_ : moreButton_);
    if (!selection_)
        return;
    const auto offer = [this](const QString& title, const QString& name, QColor color) {
        commitButton_->setTitle(title);
        commitButton_->setTitleColor(color);
        commitButton_->setAccessibleName(name);
        commitButton_->resize({commitButton_->sizeThatFits(navigationBar()->size()).width(), Metric::navigationBar});
    };
    // The button's title follows the test that `selectAllOrCommit` makes on a tap, and the two
    // must agree. In the review plan a newly unticked word turns the title from joining into
    // updating.
    if (!selection_->hasSomethingToCommit())
        offer("全选", "全选", Color::text);
    else if (selection_->purpose() == Purpose::Delete)
        offer("删除", "删除所选单词", Color::danger);
    else
        offer(selection_->newlyUnticked().isEmpty() ? "加入复习" : "更新计划", "更新复习计划", Color::accent);
    commitButton_->setEnabled(!committing_);
    cancelButton_->setEnabled(!committing_);
}

void KemlinWordBookViewController::toggleRow(IndexPath path)
{
    const QString& word = entryAt(path).word;
    selection_->toggle(word);
    // The table may have no cell for the row; otherwise just this one is redrawn, without a
    // reload.
    if (auto* cell = static_cast<KLWordbookCell*>(table_->cellForRow(path)))
        cell->setTicked(selection_->isTicked(word));
    configureNavigationItems();
}

void KemlinWordBookViewController::selectAllOrCommit()
{
    if (!selection_->hasSomethingToCommit()) {
        // In a search this ticks the hits and not the whole wordbook.
        selection_->tickAll(words_.shownWords());
        refreshDataAndStatus();
    } else if (selection_->purpose() == Purpose::ReviewPlan) {
        changeReviewPlan();
    } else {
        Alert::showSheet(
            whileActive(), "确定要删除单词？",
            {{"删除", Choice::Role::Destructive, [this] { deleteSelectedRows(); }}, {"取消", Choice::Role::Cancel}});
    }
}

void KemlinWordBookViewController::deleteSelectedRows()
{
    // A sync or a logout may have ended the edit mode behind the question.
    if (!selection_)
        return;
    StatManager::sharedInstance().onDeleteInWordBookView();
    // `beginCommit` runs as an argument, so the screen is locked before the word book starts.
    KLWordBook::sharedInstance().delWords(this, selection_->newlyTicked(), beginCommit("正在删除", "删除失败"));
}

void KemlinWordBookViewController::changeReviewPlan()
{
    DictStatistics::logBasicEventWithType(EventType::Action, "review_plan_modify");
    const QStringList added = selection_->newlyTicked();
    // Three words added are announced with their number; a change that merely unticks gets the
    // general message.
    const QString success =
        added.isEmpty() ? "复习计划已更新" : QString("%1个单词已加入复习计划，到时会提醒您").arg(added.size());
    KLWordBook::sharedInstance().changeReviewPlan(this, added, selection_->newlyUnticked(),
                                                  beginCommit("正在更新复习计划", "更新复习计划失败", success));
}

std::function<void(bool)> KemlinWordBookViewController::beginCommit(const QString& activity, const QString& failure,
                                                                    const QString& success)
{
    committing_ = true;
    displayActivity(activity);
    updateBars();
    // The texts are captured by copy, since the references may end with this call and the answer
    // may come later.
    return [this, failure, success](bool saved) {
        // Unlocked first, because `buttonEndEdit` refreshes the bars from this flag.
        committing_ = false;
        if (saved) {
            hideTip();
            buttonEndEdit();
            if (!success.isEmpty())
                Toast::show(success, Toast::kLasting);
        } else {
            // The ticks stay after a failure, so that the commit can be tried again.
            displayFailed(failure);
        }
        updateBars();
        asyncRefreshData();
    };
}
