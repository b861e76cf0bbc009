/*
 * Lists the tags with an empty one before them, marks the current one and hands the tapped one to
 * `onChoose_` before closing. The cancel button closes without calling it.
 */
#include "wordbook/KemlinWordBookTagViewController.h"

#include "ui/controls/Button.h"
#include "ui/controls/Label.h"
#include "ui/lists/TableViewCell.h"
#include "ui/screens/NavigationBar.h"

// With the empty tag stored in front, a row's number is its place in `tags_`: two tags given make
// three rows, and row 0 is the empty one.
KemlinWordBookTagViewController::KemlinWordBookTagViewController(const QStringList& tags, QString currentTag,
                                                                 std::function<void(const QString&)> onChoose)
    : tags_(QStringList{QString()} + tags), currentTag_(std::move(currentTag)), onChoose_(std::move(onChoose))
{
}

void KemlinWordBookTagViewController::viewDidLoad()
{
    BSTableViewController::viewDidLoad();
    setTitle("选择分类");
    navigationBar()->setLeftItem(
        NavigationBar::iconButton(Picture::named("dict_cancel"), "取消", [this] { dismiss(); }));
}

TableViewCell* KemlinWordBookTagViewController::cellForRow(TableView& table, IndexPath path)
{
    using Accessory = TableViewCell::Accessory;
    TableViewCell* cell = table.dequeue();
    cell->textLabel()->setText(titleOfTag(tags_[path.row]));
    cell->setAccessory(tags_[path.row] == currentTag_ ? Accessory::Checkmark : Accessory::None);
    return cell;
}

void KemlinWordBookTagViewController::didSelectRow(TableView&, IndexPath path)
{
    onChoose_(tags_[path.row]);
    dismiss();
}
