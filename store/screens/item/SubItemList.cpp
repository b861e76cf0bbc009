#include "store/item/SubItemList.h"

#include "core/Reachability.h"
#include "kit/screens/BSBaseViewController.h"
#include "stats/DictStatistics.h"
#include "store/item/BSSubBookCell.h"
#include "store/parts/BSDialogUtils.h"
#include "ui/controls/Button.h"
#include "ui/controls/ImageView.h"
#include "ui/controls/Label.h"
#include "ui/lists/TableView.h"
#include "ui/screens/Alert.h"

namespace {

const QString kBuyQuestion = QStringLiteral("尚未购买该资源，是否前往购买？");

void logActions(const QStringList& events)
{
    for (const QString& event : events)
        DictStatistics::logBasicEventWithType(EventType::Action, event);
}

class ListHeaderCell : public TableViewCell {
public:
    static constexpr double kHeight = 38;

    ListHeaderCell()
    {
        setCornerRadius(Metric::cardRadius, TopLeftCorner | TopRightCorner);
        addHairline(Qt::BottomEdge);
    }

    Button* const btnDownloadAll = addButton(0, "down_all");
    Button* const btnEdit = addButton(1, "zhengli");
    Button* const btnShowDownloaded = addButton(2, "show");

private:
    Button* addButton(int place, const QString& picture)
    {
        constexpr double kWidth = (Metric::screenWidth - 2 * Metric::cardMargin - 4) / 3;
        auto* button = contentView()->add<Button>();
        button->setFrame(place * kWidth, 0, kWidth, kHeight);
        button->setStyle(Type::caption);
        button->setPicture(Picture::named(picture).resized({16, 16}));
        button->setPicturePlace(Button::PicturePlace::Before, 4);
        return button;
    }
};

class NothingDownloadedCell : public TableViewCell {
public:
    NothingDownloadedCell()
    {
        setCornerRadius(Metric::cardRadius, BottomLeftCorner | BottomRightCorner);
        imageView()->setPicture(Picture::named("material_no_icon").tinted(Color::hint));
        textLabel()->setText("该书籍还没有已下载文件");
        textLabel()->setStyle(Type::value);
        textLabel()->setTextColor(Color::hint);
    }
};

} // namespace

SubItemList::SubItemList(BSBaseViewController& screen, ItemState& item, ItemDownloads& downloads, ItemActions& actions)
    : screen_(screen), item_(item), downloads_(downloads), actions_(actions), deletions_(screen)
{
    deletions_.onChanged = [this] { onChanged(); };
}

// ---- Rows

void SubItemList::refresh()
{
    listed_.clear();
    for (int place = 0; place < item_.subBooks().size(); ++place) {
        const Book& part = item_.subBooks()[place];
        if (part.isDownloaded())
            downloaded_.insert(part.bookID);
        else if (part.downloadStatus == DownloadStatus::None)
            downloaded_.remove(part.bookID);
        if (!isFiltered() || downloaded_.contains(part.bookID))
            listed_.append(place);
    }
    onChanged();
}

const Book* SubItemList::partAt(int row) const
{
    return row >= 1 && row <= listed_.size() ? &item_.subBooks()[listed_[row - 1]] : nullptr;
}

int SubItemList::count() const
{
    return 1 + std::max(int(listed_.size()), isFiltered() ? 1 : 0);
}

double SubItemList::heightAt(int row) const
{
    return row == 0 ? ListHeaderCell::kHeight : BSSubBookCell::kHeight;
}

TableViewCell* SubItemList::cellAt(TableView& table, int row)
{
    const Book* part = partAt(row);
    if (!part)
        return row == 0 ? listHeaderCell(table) : table.dequeue<NothingDownloadedCell>();

    auto* cell = table.dequeue<BSSubBookCell>();
    cell->show(*part, isEditing_);
    cell->contentView()->setAlpha(deletions_.alphaOf(*part));
    cell->setLast(row == listed_.size());
    cell->onMainButton = [this, part = *part] { invokeSubbookOption(part); };
    cell->onCancel = [this, part = *part] { downloads_.closeDownload(part); };
    return cell;
}

void SubItemList::updateRow(TableView& table, const QString& bookId)
{
    for (const IndexPath path : table.visibleRows()) {
        const Book* part = partAt(path.row);
        if (auto* cell = dynamic_cast<BSSubBookCell*>(table.cellForRow(path)); cell && part && part->bookID == bookId)
            cell->show(*part, isEditing_);
    }
}

TableViewCell* SubItemList::listHeaderCell(TableView& table)
{
    auto* cell = table.dequeue<ListHeaderCell>();
    cell->btnDownloadAll->setTitle(isDownloadingAll() ? "停止下载" : "下载全部");
    cell->btnDownloadAll->onTap = [this] { actionDownload(); };
    cell->btnEdit->setTitle(isEditing_ ? "完成" : "整理资源");
    cell->btnEdit->onTap = [this] { actionEdit(); };
    cell->btnShowDownloaded->setTitle(isOnlyShowDownloadedBook_ ? "显示全部" : "显示已下载");
    cell->btnShowDownloaded->onTap = [this] { actionSwitchShowMode(); };
    return cell;
}

// ---- One part

void SubItemList::select(int row)
{
    openOrDownload(*partAt(row));
}

void SubItemList::openOrDownload(const Book& part)
{
    if (part.isDownloaded()) {
        DictStatistics::logBasicCarvileEventWithType(EventType::Action, "viewSubbook", {}, part.bookID);
        actions_.open(part);
    } else if (part.downloadStatus == DownloadStatus::Downloading) {
        // A pause costs nothing, so there is nothing to ask.
        downloads_.download(part);
    } else if (item_.isLocked()) {
        actions_.offerToBuy(kBuyQuestion);
    } else {
        transfer("目前正使用非WLAN模式上网，下载将消耗一定流量，是否继续？",
                 [this, part] { downloads_.download(part); });
    }
}

void SubItemList::invokeSubbookOption(const Book& part)
{
    if (isEditing_ && part.isDownloaded()) {
        deletions_.request(part, [this, part] { downloads_.deleteDownloadedBook(part); });
    } else if (part.downloadStatus == DownloadStatus::UpdateAvailable) {
        transfer("目前正使用非WLAN模式上网，更新将消耗一定流量(点击书籍标题可直接浏览旧版文件)，是否继续？",
                 [this, part] { downloads_.updateBook(part); });
    } else {
        openOrDownload(part);
    }
}

void SubItemList::transfer(const QString& question, std::function<void()> start)
{
    if (Reachability::status() != Reachability::Status::Cellular)
        return start();
    BSDialogUtils::showAlert(screen_, question, std::move(start));
}

// ---- All parts

bool SubItemList::isDownloadingAll() const
{
    return item_.bookInfo().downloadStatus == DownloadStatus::Downloading && item_.isSomeSubBooksDownloading();
}

void SubItemList::actionDownload()
{
    downloads_.favBook();
    if (isDownloadingAll())
        return downloads_.stopAll();
    logActions({"btn_down_all_clicked"});
    if (item_.isLocked())
        return actions_.offerToBuy(kBuyQuestion);
    Alert::show(
        screen_, "下载全部", "该操作需要花费较多流量，是否继续？",
        {{"确定", Choice::Role::Default, [this] { downloads_.downloadAll(); }}, {"取消", Choice::Role::Cancel}});
}

void SubItemList::actionEdit()
{
    isEditing_ = !isEditing_;
    logActions(isEditing_ ? QStringList{"editBook", "btn_edit_clicked"} : QStringList{"btn_edit_done_clicked"});
    refresh();
}

void SubItemList::actionSwitchShowMode()
{
    isOnlyShowDownloadedBook_ = !isOnlyShowDownloadedBook_;
    logActions(isOnlyShowDownloadedBook_ ? QStringList{"btn_show_clicked", "showDownloadedSubbook"}
                                         : QStringList{"btn_show_done_clicked", "showAllSubbook"});
    refresh();
}
