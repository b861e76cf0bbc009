/*
 * Shows the offline packs as a table of up to three sections and passes presses on to the store.
 * Each reload copies the store's downloads and offers and the manager's records into sections_,
 * and the table's callbacks find their rows there. Buttons, progress and update notes are asked of
 * the store when a cell is filled. A change starts a timer that rebuilds the table, whereas a
 * progress notice only refills the visible download cells.
 */
#include "offline/OfflineDictViewController.h"

#include "core/Files.h"
#include "core/NotificationCenter.h"
#include "lookup/BuiltInDictionary.h"
#include "lookup/OfflineDictManager.h"
#include "offline/OfflineDictCell.h"
#include "ui/controls/Button.h"
#include "ui/controls/Label.h"
#include "ui/screens/Alert.h"
#include "ui/screens/Toast.h"
#include "util/Notifications.h"

#include <QLocale>

using Content = OfflineDictRecord::Content;
using PackState = OfflineDictRecord::State;

namespace {

constexpr double kCaptionHeight = 31;
constexpr double kTextLeft = Metric::cardMargin + Metric::margin;

OfflineDictStore& store()
{
    return OfflineDictStore::sharedInstance();
}

QString describe(const OfflineDictRecord& record)
{
    // The English locale groups digits whatever the system's language, so 12345 is shown as
    // 12,345.
    const QString count = QLocale(QLocale::English).toString(record.entries);
    const QString what = record.content == Content::Translation ? "不用联网也能翻译"
                         : record.content == Content::Voice     ? "单词数：" + count
                                                                : "词条数：" + count;
    return what + "　大小：" + megabytes(record.size) + "MB";
}

/// The translation tab falls back on its pack whenever that is there.
bool canBeSwitched(const OfflineDictRecord& record)
{
    // A damaged or outdated pack gets no switch, because it has to be downloaded again before it
    // can be used.
    return record.content != Content::Translation && record.state != PackState::Damaged && !record.outdated;
}

/// What downloading an installed pack again is called; empty when there is no reason or no way to.
QString renewalOf(const OfflineDictRecord& record)
{
    // A repair needs an offer to download from. A damaged pack that the catalogue does not list
    // falls through to the update test below.
    if (record.state == PackState::Damaged && store().offerOf(record.productId))
        return "修复";
    return store().hasUpdate(record) ? "更新" : QString();
}

// The state is read at the moment of the press, not when the cell was filled. Whatever is not
// running goes to download(), which resumes a pause as well as retrying a failure.
void pauseOrResume(const QString& productId)
{
    const auto* download = store().downloadOf(productId);
    if (download && download->state == OfflineDictStore::Download::State::Running)
        store().pause(productId);
    else
        store().download(productId);
}

} // namespace

OfflineDictViewController::OfflineDictViewController()
{
    setTitle("离线词典");
    setHidesTabBar(true);
}

void OfflineDictViewController::viewDidLoad()
{
    const BuiltInDictionary& dictionary = BuiltInDictionary::shared();
    // Built once and copied into the table by every reload, so it must be filled before the first
    // one below. An entry count of 0 is what later marks the row as damaged.
    builtIn_ = {
        .name = "简明英汉汉英词典", .entries = qint64(dictionary.size()), .size = Files::size(dictionary.folder())};

    BSTableViewController::viewDidLoad();
    tableView()->setBackgroundColor(Color::page);
    tableView()->setSeparator(Color::clear);
    // Queued: a change may come from inside a cell's own callback, and several often come at once.
    NotificationCenter::observe(this, Notifications::kOfflineDictsChanged,
                                [this] { reloading_.start({}, [this] { reload(); }); });
    // Not queued like the reload above: it leaves the rows as they are and only refills cells.
    NotificationCenter::observe(this, OfflineDictStore::kProgress, [this] { showProgress(); });
    // Shows what is already known at once; the catalogue arrives later and is announced.
    reload();
}

void OfflineDictViewController::requestData()
{
    // No reload is needed here, since whatever these two calls change is announced by
    // kOfflineDictsChanged, which viewDidLoad() observes.
    store().checkInstalledFiles();
    store().refreshCatalogue();
}

// Puts a pack in one section only: a download hides the installed record, and either of them hides
// the offer. A pack that is being updated is thus listed under the downloads alone until that
// download is gone.
std::vector<OfflineDictViewController::Section> OfflineDictViewController::currentSections() const
{
    const OfflineDictManager& manager = OfflineDictManager::sharedManager();
    Section downloading{"正在下载"};
    // The built-in dictionary is always there, so this section is never empty and survives the
    // clean-up below.
    Section installed{"已安装", {{Kind::BuiltIn, builtIn_}}};
    Section offered{"可下载"};
    for (const OfflineDictStore::Download& download : store().downloads())
        downloading.rows.push_back({Kind::Download, download.offer.record});
    for (const OfflineDictRecord& record : manager.records()) {
        if (!store().downloadOf(record.productId))
            installed.rows.push_back({Kind::Installed, record});
    }
    for (const PackOffer& offer : store().catalogue()) {
        if (!store().downloadOf(offer.record.productId) && !manager.record(offer.record.productId))
            offered.rows.push_back({Kind::Offered, offer.record});
    }
    std::vector sections{downloading, installed, offered};
    // Empty sections vanish with their captions, so section numbers are not fixed: the installed
    // packs are section 1 during a download and section 0 otherwise. Tell rows apart by their
    // kind, not by their section.
    std::erase_if(sections, [](const Section& section) { return section.rows.empty(); });
    return sections;
}

void OfflineDictViewController::reload()
{
    // Must come before reloadData(), whose callbacks index sections_ without checking bounds.
    sections_ = currentSections();
    tableView()->setTableFooterView(makeFooter());
    tableView()->reloadData();
}

void OfflineDictViewController::showProgress()
{
    for (const IndexPath path : tableView()->visibleRows()) {
        // The cast holds because cellForRow() hands out no other type of cell.
        auto* cell = static_cast<OfflineDictCell*>(tableView()->cellForRow(path));
        if (cell && rowAt(path).kind == Kind::Download)
            fillDownload(*cell, rowAt(path).record.productId);
    }
}

View* OfflineDictViewController::makeFooter()
{
    using CatalogueState = OfflineDictStore::CatalogueState;
    const CatalogueState state = store().catalogueState();
    const QRectF line(kTextLeft, 0, Metric::screenWidth - 2 * kTextLeft, Metric::row);
    auto* footer = new View;
    footer->resize({Metric::screenWidth, line.height()});
    // A failure is shown even when offers from an earlier fetch are still listed, so that the
    // retry stays within reach.
    if (state == CatalogueState::Failed) {
        auto* retry =
            footer->add<Button>("未能获取词典列表，点击重试", Button::Kind::Plain, [] { store().refreshCatalogue(); });
        retry->setStyle(Type::value);
        retry->setTitleColor(Color::accent);
        retry->setContentAlignment(Qt::AlignLeft);
        retry->setFrame(line);
    } else if (store().catalogue().empty() && state != CatalogueState::Loaded) {
        // Failed and Loaded are ruled out by now, so whatever is not Loading is NoServer.
        const QString note =
            state == CatalogueState::Loading ? "正在获取词典列表…" : "设置服务器地址后，可以下载更多离线词典";
        footer->add<Label>(note, Type::caption, Color::secondary)->setFrame(line);
    } else {
        // Either there are offers to show or the server has answered with none; only a margin is
        // left below the table.
        footer->resize({Metric::screenWidth, Metric::margin});
    }
    return footer;
}

double OfflineDictViewController::heightForRow(TableView&, IndexPath path)
{
    return rowAt(path).kind == Kind::Download ? OfflineDictCell::kDownloadHeight : Metric::tallRow;
}

double OfflineDictViewController::heightForHeader(TableView&, int)
{
    return kCaptionHeight;
}

View* OfflineDictViewController::viewForHeader(TableView&, int section)
{
    auto* header = new View;
    header->setBackgroundColor(Color::page);
    header->add<Label>(sections_[section].title, Type::caption, Color::title)
        ->setFrame(kTextLeft, 1, Metric::screenWidth - 2 * kTextLeft, kCaptionHeight - 1);
    return header;
}

TableViewCell* OfflineDictViewController::cellForRow(TableView& table, IndexPath path)
{
    auto* cell = table.dequeue<OfflineDictCell>();
    // The two flags mark the first and the last row of a section; a single row is both.
    cell->setPosition(path.row == 0, path.row == numberOfRows(table, path.section) - 1);
    fill(*cell, rowAt(path));
    return cell;
}

void OfflineDictViewController::fill(OfflineDictCell& cell, const Row& row)
{
    const OfflineDictRecord& record = row.record;
    // The plain text goes in first. The cases below add a control to it or call show() again with
    // a warning in its place.
    cell.show(record.name, describe(record));
    switch (row.kind) {
    case Kind::Download: return fillDownload(cell, record.productId);
    case Kind::BuiltIn:
        return record.entries > 0 ? cell.showCheck() : cell.show(record.name, "已损坏，请重新安装应用", true);
    case Kind::Installed: return fillInstalled(cell, record);
    case Kind::Offered: return cell.showButton("下载", [this, id = record.productId] { download(id); });
    }
}

void OfflineDictViewController::fillInstalled(OfflineDictCell& cell, const OfflineDictRecord& record)
{
    // A reference here, but the callbacks below capture it by copy, so they hold their own id
    // after sections_ is replaced.
    const QString& id = record.productId;
    // The gravest state wins: damaged, then outdated, then merely updatable. The last case shows
    // the size of the new version, and so relies on hasUpdate() being true only for a pack that
    // the catalogue offers.
    if (record.state == PackState::Damaged)
        cell.show(record.name, "已损坏，请重新下载", true);
    else if (record.outdated)
        cell.show(record.name, "版本过旧，更新后才能使用", true);
    else if (store().hasUpdate(record))
        cell.show(record.name, "有新版本　大小：" + megabytes(store().offerOf(id)->record.size) + "MB");

    // The record is captured by value, because a reload may replace the row while the sheet is
    // open.
    cell.showDelete([this, record] {
        Alert::showSheet(this, QString("确定要删除“%1”？").arg(record.name),
                         {{"删除", Choice::Role::Destructive, [this, record] { uninstall(record); }},
                          {"取消", Choice::Role::Cancel}});
    });
    // There is one place for a control, and renewal comes before the switch. A working pack with
    // an update can still be switched through offerActions(), which lists both. A translation pack
    // never has a switch and shows a check mark while in use.
    if (const QString renewal = renewalOf(record); !renewal.isEmpty())
        cell.showButton(renewal, [this, id] { download(id); });
    else if (canBeSwitched(record))
        cell.showSwitch(record.isUsing(), [this, id](bool on) { setEnabled(id, on); });
    else if (record.isUsing())
        cell.showCheck();
}

void OfflineDictViewController::fillDownload(OfflineDictCell& cell, const QString& productId)
{
    // The download may have ended since sections_ was built. The cell then stays as it is until
    // the queued reload removes the row.
    if (const auto* download = store().downloadOf(productId))
        cell.showDownload(*download, std::bind(pauseOrResume, productId), [productId] { store().cancel(productId); });
}

void OfflineDictViewController::didSelectRow(TableView&, IndexPath path)
{
    // A copy, so that it outlasts any change to sections_ during the calls below. The last branch
    // means downloads only, since canSelectRow() refuses the built-in row.
    const Row row = rowAt(path);
    if (row.kind == Kind::Installed)
        offerActions(row.record);
    else if (row.kind == Kind::Offered)
        download(row.record.productId);
    else
        pauseOrResume(row.record.productId);
}

void OfflineDictViewController::offerActions(const OfflineDictRecord& record)
{
    const QString& id = record.productId;
    QList<Choice> choices;
    if (const QString renewal = renewalOf(record); !renewal.isEmpty())
        choices.append({renewal, Choice::Role::Normal, [this, id] { download(id); }});
    // The state is fixed when the sheet opens, so the choice does what its label says even if the
    // pack is switched in the meantime.
    if (const bool on = record.isUsing(); canBeSwitched(record))
        choices.append({on ? "停用" : "启用", Choice::Role::Normal, [this, id, on] { setEnabled(id, !on); }});
    // Goes straight to uninstall(), without the question that the cell's own delete button asks.
    choices.append({"删除", Choice::Role::Destructive, [this, record] { uninstall(record); }});
    choices.append({"取消", Choice::Role::Cancel});
    Alert::showSheet(this, record.name, choices);
}

void OfflineDictViewController::download(const QString& productId)
{
    store().download(productId);
    // The row moves to the top, which may be out of sight.
    reloading_.start({}, [this] {
        // The rows must be rebuilt first, so that the scroll goes to the top of the table that
        // already holds the new download.
        reload();
        tableView()->scrollToTop();
    });
}

void OfflineDictViewController::setEnabled(const QString& productId, bool enabled)
{
    if (OfflineDictManager::sharedManager().setState(productId, enabled ? PackState::Enabled : PackState::Disabled))
        return;
    Toast::show("未能保存，请检查存储空间");
    // The switch has already moved under the finger; the reload sets it back to the state that the
    // manager still holds. It is queued because this runs inside the cell's callback.
    reloading_.start({}, [this] { reload(); });
}

void OfflineDictViewController::uninstall(const OfflineDictRecord& record)
{
    store().uninstall(this, record, [this](bool removed) {
        if (!removed)
            Toast::show("删除失败");
        // Also after a failure, so that the row shows what is recorded now.
        reload();
    });
}
