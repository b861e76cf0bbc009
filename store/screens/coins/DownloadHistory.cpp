/*
 * Supplies the rows of the download history. request sends the call, take turns the reply into
 * books_, and heightAt and cellAt describe either those books or, when there are none, a single
 * message row. Tapping a row's button opens the item on screen_.
 */
#include "store/coins/DownloadHistory.h"

#include "stats/DictStatistics.h"
#include "store/list/BooksCell.h"
#include "store/parts/ListEndCell.h"
#include "store/parts/StoreItem.h"
#include "store/parts/StoreTexts.h"
#include "ui/controls/Button.h"
#include "ui/controls/Label.h"
#include "ui/controls/RemoteImageView.h"
#include "ui/lists/TableView.h"

namespace {

constexpr qsizetype kMostEntries = 1000;

/// The store's list cell as a row of a white card.
class DownloadedBookCell : public BooksCell {
public:
    // Fits the cover set in layoutSubviews: 16 above, 72 for the picture and 16 below.
    static constexpr double kHeight = 104;

    DownloadedBookCell()
    {
        setBackgroundColor(Color::card);
        verifiedImageView->setHidden(true);
        categoryLabel->setTextColor(Color::quiet);
        thirdIndicator->setTextColor(Color::secondary);
        btnAction->setTitle("详情");
    }

    void show(const BSMsgLibMeta& meta, bool isFirst)
    {
        // The line is at the top edge, so the first row hides it and lines appear just between
        // rows. Cells are reused, so it is set both ways each time.
        line_->setHidden(isFirst);
        const QString month = monthText(meta.text("create_time"));
        imageVw->setImageUrl(meta.coverHref(), Picture::named("default_book_cover"));
        mainLabel->setText(meta.text("title"));
        // Items without an author show orgFrom instead.
        categoryLabel->setText(meta.text(meta.text("author").isEmpty() ? "orgFrom" : "author"));
        thirdIndicator->setText(month.isEmpty() ? QString() : "下载时间: " + month);
    }

private:
    void layoutSubviews() override
    {
        // The base class lays out first; the frames below then replace its own and would be lost
        // in the other order.
        BooksCell::layoutSubviews();
        imageVw->setFrame(16, 16, 72, 72);
        mainLabel->setFrame(98, 14, 190, 22);
        // Narrower than the other texts, as the button shares its height: it ends at 222 and the
        // button starts at 228.
        categoryLabel->setFrame(98, 39, 124, 18);
        thirdIndicator->setFrame(98, 70, 190, 16);
        btnAction->setFrame(228, 38, 60, Metric::smallButton);
    }

    View* const line_ = addHairline(Qt::TopEdge, Color::separator, Metric::margin);
};

} // namespace

DownloadHistory::DownloadHistory(ViewController& screen) : HistoryRows("还没有下载记录"), screen_(screen) {}

void DownloadHistory::request(Owner owner, StoreClient::Done done)
{
    DictStatistics::logBasicEventWithType(EventType::Action, "toDownloadHistory");
    StoreClient::call(owner, {"downloadHistory", {{"mode", "root"}}}, std::move(done));
}

bool DownloadHistory::take(const QJsonValue& reply)
{
    // Replaces the former list even when the answer is false, which tells that the reply was no
    // object.
    books_ = BSMsgDomain(reply).items(kMostEntries);
    return reply.isObject();
}

double DownloadHistory::heightAt(int) const
{
    return books_.isEmpty() ? ListEndCell::kEmptyHeight : DownloadedBookCell::kHeight;
}

TableViewCell* DownloadHistory::cellAt(TableView& table, int row)
{
    if (books_.isEmpty())
        return noEntriesCell(table);
    auto* cell = table.dequeue<DownloadedBookCell>();
    cell->show(books_[row].meta(), row == 0);
    // Set on each use, because a reused cell would otherwise still open the item it showed before.
    // The copy of info keeps the handler independent of books_.
    cell->btnAction->onTap = [this, info = books_[row]] {
        DictStatistics::logBasicEventWithBookId(EventType::Action, "fromDownload2Detail", info.id());
        openStoreItem(screen_, info);
    };
    return cell;
}
