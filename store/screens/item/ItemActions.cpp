#include "store/item/ItemActions.h"

#include "kit/Routes.h"
#include "kit/screens/BSBaseViewController.h"
#include "settings/AccountServers.h"
#include "stats/DictStatistics.h"
#include "stats/StatManager.h"
#include "store/parts/DownloadedItem.h"
#include "storecore/database/Collections.h"
#include "storecore/download/BSDownloader.h"
#include "storecore/protocol/BSUtils.h"
#include "ui/screens/Alert.h"
#include "ui/screens/Toast.h"

namespace {

void logAction(const QString& event)
{
    DictStatistics::logBasicEventWithType(EventType::Action, event);
}

} // namespace

ItemActions::ItemActions(BSBaseViewController& screen, ItemState& item, ItemDownloads& downloads)
    : screen_(screen), item_(item), downloads_(downloads)
{
}

// ---- What the header shows

void ItemActions::updateDetailButton(BSBookDetialHeaderView& header) const
{
    if (const Book* running = runningDownload()) {
        const bool hasArrived = BSDownloader::sharedInstance().downloadingJobWithLibID(running->bookID)->isDone();
        return header.showProgress(running->progress, !hasArrived);
    }

    static const QMap<Second, QString> titles{{Second::ReadTrial, "试读"},
                                              {Second::DownloadTrial, "下载试读"},
                                              {Second::Update, "更新"},
                                              {Second::GiveUp, "取消下载"}};
    BSBookDetialHeaderView::Buttons buttons{.action = actionTitle(),
                                            .isPrice = item_.bookInfo().needsPayment() && !item_.isReadable(),
                                            .second = titles.value(second()),
                                            .enabled = !paying_.isUnderWay()};
    if (const Book* paused = pausedDownload()) {
        (second() == Second::GiveUp ? buttons.action : buttons.second) = "继续下载";
        buttons.progress = paused->progress;
    }
    header.showButtons(buttons);
}

QString ItemActions::actionTitle() const
{
    const Book& book = item_.bookInfo();
    if (item_.isReadable())
        return "阅读";
    if (book.needsPayment())
        return QString::number(book.bookPrice(), 'f', 2);
    if (item_.isSeries())
        return item_.isSubscribed() ? "取消订阅" : "订阅";
    return book.isCard() ? "已购买" : "下载";
}

ItemActions::Second ItemActions::second() const
{
    const Book& book = item_.bookInfo();
    if (item_.isLocked() && !item_.isReadable())
        return item_.trialBook().isDownloaded() ? Second::ReadTrial : Second::DownloadTrial;
    if (item_.isSeries() || item_.isLocked())
        return Second::Nothing;
    if (item_.isReadable() && book.downloadStatus != DownloadStatus::Done)
        return Second::Update;
    return book.downloadStatus == DownloadStatus::Stopped ? Second::GiveUp : Second::Nothing;
}

const Book* ItemActions::runningDownload() const
{
    for (const Book* book : {&item_.bookInfo(), &item_.trialBook()}) {
        if (BSDownloader::sharedInstance().downloadingJobWithLibID(book->bookID))
            return book;
    }
    return nullptr;
}

const Book* ItemActions::pausedDownload() const
{
    if (second() == Second::Nothing || second() == Second::ReadTrial)
        return nullptr;
    const Book& book = second() == Second::DownloadTrial ? item_.trialBook() : item_.bookInfo();
    return book.isPaused() ? &book : nullptr;
}

// ---- Presses

void ItemActions::didClickDownloadButton()
{
    const Book book = item_.bookInfo();
    if (item_.isReadable()) {
        logAction("btn_red_clicked");
        return open(book);
    }
    if (item_.isSeries() && !book.needsPayment())
        return toggleSubscription();
    if (book.isCard() && !book.needsPayment())
        return routes().openMessageCenter(screen_);
    if (book.bookPrice() > 0)
        logAction("btn_buy_clicked");
    if (book.needsPayment())
        goPay();
    else
        downloads_.download(book);
}

void ItemActions::didClickTrialDownloadButton()
{
    switch (second()) {
    case Second::Nothing: return;
    case Second::ReadTrial: logAction("btn_taste_clicked"); return open(item_.trialBook());
    case Second::DownloadTrial: return downloads_.downloadTrialBook();
    case Second::Update: return downloads_.updateBook(item_.bookInfo());
    case Second::GiveUp: return downloads_.closeDownload(item_.bookInfo());
    }
}

void ItemActions::didClickPauseButton()
{
    if (const Book* running = runningDownload(); running == &item_.trialBook())
        downloads_.downloadTrialBook();
    else if (running)
        downloads_.download(*running);
}

void ItemActions::open(const Book& book)
{
    // What is left of a book that cannot be opened stays for its next download: the reader's marks are in it.
    openDownloadedItem(screen_, book, [this] { item_.updateModel(); });
}

// ---- The shelf

void ItemActions::toggleSubscription()
{
    if (item_.isSubscribed()) {
        Collections::unCollectBook(item_.libID(), Collections::kSubscriptions);
    } else {
        Collections::collectBook(item_.libID(), Collections::kSubscriptions);
        logAction("btn_subscribe_clicked");
    }
    item_.updateModel();
}

// ---- Buying

void ItemActions::offerToBuy(const QString& question)
{
    Alert::show(screen_, {}, question,
                {{"取消", Choice::Role::Cancel}, {"购买", Choice::Role::Default, [this] { goPay(); }}});
}

void ItemActions::goPay()
{
    const QString query = Percent::query({{"user", AccountServers::nickname()}, {"id", item_.libID()}});
    paying_.open(BSUtils::basePayServerURL() + "/index.html?" + query + StatManager::sharedInstance().commonParam(),
                 [this](PayHandOver::Outcome outcome) { payingEnded(outcome); });
    screen_.startWaiting();
    item_.onChanged();
}

void ItemActions::payingEnded(PayHandOver::Outcome outcome)
{
    screen_.stopWaiting();
    item_.onChanged();
    switch (outcome) {
    case PayHandOver::Outcome::Opened: return logAction("btn_buy_clicked_charge");
    case PayHandOver::Outcome::NoTicket: logAction("noNetBuyError"); return Toast::show("网络出现问题，请稍后再试");
    case PayHandOver::Outcome::NotLoggedIn:
        logAction("carvile_buy");
        return routes().logIn(screen_, "登录后可以进行购买");
    }
}

void ItemActions::abandonPaying()
{
    paying_.cancel();
    screen_.stopWaiting();
}
