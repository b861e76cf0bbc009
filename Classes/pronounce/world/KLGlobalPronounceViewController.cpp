/*
 * Fetches a word's recordings and lists them by section under a head with the word, its source and
 * the number of contributors. Each change in recordings_ runs showStatus(), which brings up a
 * waiting sign, a message or the filled table. Taps in a row come back through the delegate
 * methods, which log them and play, fold, vote or share. State that must outlast a reused cell is
 * kept outside it: showVotes in the recording, the playing mark in announced_. The map screen is
 * opened with the same sections.
 */
#include "pronounce/world/KLGlobalPronounceViewController.h"

#include "core/Clock.h"
#include "kit/Routes.h"
#include "kit/browser/Links.h"
#include "kit/widgets/StateView.h"
#include "pronounce/KLSoundView.h"
#include "pronounce/map/PronounceMapViewController.h"
#include "settings/Servers.h"
#include "stats/DictStatistics.h"
#include "ui/controls/Button.h"
#include "ui/controls/Label.h"
#include "ui/screens/Toast.h"

using namespace std::chrono_literals;

namespace {

constexpr double kTextLeft = Metric::cardMargin + Metric::margin;
constexpr double kTextWidth = Metric::screenWidth - 2 * kTextLeft;
constexpr double kTitleStrip = 40;

void logEvent(const QString& name, const KLPronounceData& recording)
{
    DictStatistics::logPronunciationVoteEvent(EventType::Action, name, recording.lang, recording.sex, recording.country,
                                              recording.votes);
}

View* createHeadWordView(const RecordingsInfo& info)
{
    auto* head = new View;
    double top = Metric::margin;
    // Each line moves top down by its height plus 4, so a missing source or total leaves no gap.
    const auto addLine = [&](const QString& text, TextStyle style, QColor color) {
        auto* label = head->add<Label>(text, style, color);
        label->setFrame(kTextLeft, top, kTextWidth, style.lineHeight);
        top += style.lineHeight + 4;
        return label;
    };
    addLine(info.headWord, Type::headWord, Color::ink);
    if (!info.sourceZh.isEmpty())
        addLine("该词汇来自于" + info.sourceZh, Type::caption, Color::title);
    if (info.total > 0) {
        // For a total of 25 the run starts at 1, past the leading character, and colours the two
        // digits.
        const QString number = QString::number(info.total);
        addLine({}, Type::caption, Color::quiet)
            ->setText("有" + number + "个用户贡献了发音",
                      {{.start = 1, .length = static_cast<int>(number.size()), .color = Color::link}});
    }
    head->resize({Metric::screenWidth, top + 4});
    return head;
}

View* createWordTypeViewWithTitle(const QString& title)
{
    auto* header = new View;
    header->setBackgroundColor(Color::page);
    View* strip = header->add();
    strip->setFrame(Metric::cardMargin, Metric::cardMargin, Metric::screenWidth - 2 * Metric::cardMargin, kTitleStrip);
    strip->setBackgroundColor(Color::card);
    strip->setCornerRadius(Metric::cardRadius, TopCorners);
    strip->add<Label>(title, Type::row, Color::title)->setFrame(Metric::margin, 0, kTextWidth, kTitleStrip);
    return header;
}

View* createFooter()
{
    auto* footer = new View;
    footer->resize({Metric::screenWidth, 76});
    auto* credit = footer->add<Label>("全球发音数据来自于", Type::detail, Color::hint);
    credit->setAlignment(Qt::AlignHCenter);
    credit->setFrame(0, Metric::margin, footer->width(), Type::detail.lineHeight);
    // The mobile site knows where the supplier's home page is.
    auto* logo = footer->add<Button>(Picture::named("logo_rovez"), "Rovez", [] {
        Links::openInSafari(Servers::url(Server::MobileSite, "/rovez").toString());
    });
    logo->sizeToFit();
    logo->setCenter({footer->width() / 2, 48});
    return footer;
}

} // namespace

KLGlobalPronounceViewController::KLGlobalPronounceViewController(const QString& word) : recordings_(word)
{
    setHidesTabBar(true);
    // showStatus() uses views made in viewDidLoad(), so the first fetch waits for
    // viewWillAppear().
    recordings_.onChanged = [this] { showStatus(); };
}

void KLGlobalPronounceViewController::viewDidLoad()
{
    BSTableViewController::viewDidLoad();
    setTitle("全球发音");
    tableView()->setBackgroundColor(Color::page);
    tableView()->setSeparator(Color::clear);
    btnMap_ = NavigationBar::iconButton(Picture::named("icon_map"), "在地图上查看", [this] { actionGoToMap(); });
    navigationBar()->setRightItem(btnMap_);
    stateView_ = view()->add<StateView>();
    stateView_->fillSuperview();
}

void KLGlobalPronounceViewController::viewWillAppear(bool animated)
{
    BSTableViewController::viewWillAppear(animated);
    recordings_.fetchData();
}

void KLGlobalPronounceViewController::viewDidAppear(bool animated)
{
    BSTableViewController::viewDidAppear(animated);
    begin_ = Clock::seconds();
}

void KLGlobalPronounceViewController::viewDidDisappear(bool animated)
{
    BSTableViewController::viewDidDisappear(animated);
    if (const double begin = std::exchange(begin_, 0)) {
        DictStatistics::logBasicTimingEventWithType(EventType::Show, Clock::seconds() - begin, "phonetic_function_time",
                                                    "list");
    }
}

void KLGlobalPronounceViewController::showStatus()
{
    using Status = WordRecordings::Status;
    // Whatever the last status left behind goes first: a pending delay, the waiting sign and the
    // message. Each case below then sets up just its own.
    waitingDelay_.stop();
    stopWaiting();
    stateView_->setHidden(true);
    btnMap_->setEnabled(recordings_.status() == Status::Loaded);
    switch (recordings_.status()) {
    case Status::NotAsked:
    // An answer within 300 ms runs showStatus() again and stops this timer, so a quick load shows
    // no waiting sign.
    case Status::Loading: return waitingDelay_.start(300ms, [this] { startWaiting(); });
    case Status::Empty: return stateView_->showEmpty("globe", "还没有人贡献这个词的发音");
    case Status::Failed:
        return stateView_->showFailure("全球发音加载失败", "请检查网络后重试", [this] { recordings_.fetchData(); });
    case Status::Loaded:
        tableView()->setTableHeaderView(createHeadWordView(recordings_.info()));
        tableView()->setTableFooterView(createFooter());
        tableView()->reloadData();
        return tableView()->setContentOffset({});
    }
}

// ---- The table

int KLGlobalPronounceViewController::numberOfSections(TableView&)
{
    return sections().size();
}

int KLGlobalPronounceViewController::numberOfRows(TableView&, int section)
{
    return sections()[section].recordings.size();
}

double KLGlobalPronounceViewController::heightForRow(TableView&, IndexPath path)
{
    return GlobalPronounceTableViewCell::heightFor(*getDataByIndexPath(path));
}

double KLGlobalPronounceViewController::heightForHeader(TableView&, int)
{
    // Must match the strip laid out in createWordTypeViewWithTitle(): the gap above it plus its
    // height of 40.
    return Metric::cardMargin + kTitleStrip;
}

View* KLGlobalPronounceViewController::viewForHeader(TableView&, int section)
{
    return createWordTypeViewWithTitle(sections()[section].key);
}

TableViewCell* KLGlobalPronounceViewController::cellForRow(TableView& table, IndexPath path)
{
    // The delegate base is private, so the conversion is made here, where it is accessible.
    auto* cell = table.dequeue<GlobalPronounceTableViewCell>(static_cast<GlobalPronounceDelegate*>(this));
    cell->bindViewWithData(getDataByIndexPath(path));
    // Has to follow the binding, which clears the mark. A row that scrolls back or is reloaded
    // while its recording is announced gets marked again.
    if (getDataByIndexPath(path) == announced_)
        cell->setPronouncingBegin();
    return cell;
}

void KLGlobalPronounceViewController::didSelectRow(TableView&, IndexPath path)
{
    // Clears the old mark even if pronounceData() then returns early.
    announce({});
    pronounceData(getDataByIndexPath(path));
}

IndexPath KLGlobalPronounceViewController::pathOf(const Recording& recording) const
{
    // The recording must be in one of the sections, as the search runs until it is found. The
    // third recording of the second section gives {1, 2}.
    int section = 0;
    while (!sections()[section].recordings.contains(recording))
        ++section;
    return {section, static_cast<int>(sections()[section].recordings.indexOf(recording))};
}

// ---- What a row can do

void KLGlobalPronounceViewController::pronounceData(const Recording& recording)
{
    if (!KLSoundView::showBriefly(whileActive()))
        return;
    DictStatistics::logBasicEventWithType(EventType::Action, "phonetic_icon_click", "list");
    recording->pronounceSelf(whileActive());
    announce(recording);
    // The mark lasts one second, however long the recording is.
    announcement_.start(1s, [this] { announce({}); });
}

void KLGlobalPronounceViewController::announce(const Recording& recording)
{
    announced_ = recording;
    // Rows out of sight are skipped, as cellForRow() reads announced_ when they come in. An empty
    // recording matches no row and so clears the marks.
    for (const IndexPath path : tableView()->visibleRows()) {
        if (auto* cell = static_cast<GlobalPronounceTableViewCell*>(tableView()->cellForRow(path)))
            getDataByIndexPath(path) == recording ? cell->setPronouncingBegin() : cell->setPronouncingEnd();
    }
}

void KLGlobalPronounceViewController::showHideButtons(const Recording& recording)
{
    // The argument may refer to a cell's own cachedData_, which a reload can rebind, so the path
    // is found first and the recording is not read after reloadRow().
    const IndexPath path = pathOf(recording);
    // The flip comes before the reload, because both the row's height and its content are read
    // from showVotes.
    recording->showVotes = !recording->showVotes;
    logEvent(recording->showVotes ? "phonetic_unfold_click" : "phonetic_fold_click", *recording);
    tableView()->reloadRow(path);
    // Lays the table out now, so that the reloaded cell can be asked for right after.
    tableView()->layoutIfNeeded();
    if (auto* cell = static_cast<GlobalPronounceTableViewCell*>(tableView()->cellForRow(path)))
        cell->fadeActionsIn();
    tableView()->scrollToRow(path, TableView::ScrollPosition::Nearest, true);
}

void KLGlobalPronounceViewController::clickButton(Action action, const Recording& recording)
{
    // The event carries the vote count, so it is logged before voteData() and holds the count from
    // before this vote.
    switch (action) {
    case Action::Share: logEvent("phonetic_list_share_click", *recording); return shareData(*recording);
    case Action::Oppose: logEvent("phonetic_list_oppose_click", *recording); return voteData(recording, Vote::Oppose);
    case Action::Endorse:
        logEvent("phonetic_list_endorse_click", *recording);
        return voteData(recording, Vote::Endorse);
    }
}

void KLGlobalPronounceViewController::voteData(const Recording& recording, Vote vote)
{
    // The callback gets its own copy of the path and does not rely on the argument. The row is
    // reloaded on success and failure alike, which refreshes its count and buttons.
    recordings_.voteData(recording, vote, [this, path = pathOf(recording)](bool counted) {
        Toast::show(counted ? "提交成功" : "网路不稳定，请稍后再试");
        tableView()->reloadRow(path);
    });
}

void KLGlobalPronounceViewController::shareData(const KLPronounceData& recording)
{
    // All four values go into one arg() call, which replaces the markers in a single pass, so a
    // percent-encoded byte in the address is not taken for a marker.
    const QString text =
        QString("原来%1人是这么念%2的！%3 Kemlin词典5.0，来听听世界各地的发音吧！ %4")
            .arg(recording.countryName, recording.headWord, recording.pronounceUrl().toString(QUrl::FullyEncoded),
                 Servers::address(Server::MobileSite));
    shareOrCopy(*this, {.text = text, .typeName = "全球发音", .cnTitle = text, .statisName = "global_voice_share"});
}

void KLGlobalPronounceViewController::actionGoToMap()
{
    // A tap while this screen is not active is dropped, so it cannot push a second map.
    if (!isActive())
        return;
    DictStatistics::logBasicEventWithType(EventType::Action, "phonetic_list_switch_click");
    push(makeScreen<PronounceMapViewController>(sections()));
}
