#include "translate/TransHistoryView.h"

#include "kit/screens/BSBaseViewController.h"
#include "kit/widgets/StateView.h"
#include "ui/controls/Label.h"
#include "ui/screens/Toast.h"

namespace {

/// More than a row can show, and little enough to measure at no cost.
QString beginningOf(const QString& text)
{
    return text.left(200).simplified();
}

class HistoryCell : public TableViewCell {
public:
    HistoryCell() : TableViewCell(Style::Subtitle)
    {
        setBackgroundColor(Color::page);
        textLabel()->setStyle(Type::value.withLineHeight(18));
        detailTextLabel()->setStyle(Type::value.withLineHeight(18));
    }
};

} // namespace

TransHistoryView::TransHistoryView() : empty_(add<StateView>())
{
    empty_->showEmpty("t_bubble", "翻译过的内容会留在这里");
    empty_->userInteractionEnabled = false;
    empty_->setHidden(true);
    onLayout = [this] { empty_->setFrame(bounds()); };

    setAccessibleName("翻译历史");
    setDelegate(this);
    setBackgroundColor(Color::page);
    setSeparator(Color::pageSeparator);
}

void TransHistoryView::refresh()
{
    workQueue().run(
        this, [] { return KLDictHistory::sharedInstance().getTransHistory(); },
        [this](std::vector<TransHistoryItem> items) {
            items_ = std::move(items);
            empty_->setHidden(!items_.empty());
            reloadData();
        });
}

TableViewCell* TransHistoryView::cellForRow(TableView&, IndexPath path)
{
    auto* cell = dequeue<HistoryCell>();
    cell->textLabel()->setText(beginningOf(items_[path.row].sentense));
    cell->detailTextLabel()->setText(beginningOf(items_[path.row].translation));
    cell->setNeedsLayout();
    return cell;
}

void TransHistoryView::commitDelete(TableView&, IndexPath path)
{
    const TransHistoryItem item = items_[path.row];
    items_.erase(items_.begin() + path.row);
    empty_->setHidden(!items_.empty());
    deleteRow(path);
    workQueue().run(
        this, [item] { return item.deleteFromDB(); },
        [this](bool deleted) {
            if (deleted)
                return;
            Toast::show("删除失败");
            refresh();
        });
}
