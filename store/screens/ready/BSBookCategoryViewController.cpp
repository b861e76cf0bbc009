/*
 * Fills a table with two sections: one row of suggested items, then the categories. Once the
 * categories have arrived, a second request fetches the suggestions; they are stored in the
 * database and then handed to the one suggestion cell. Its row keeps its room while the request
 * runs and shrinks to nothing if no items come. A tap on a suggestion opens the item, a tap on a
 * category its list.
 */
#include "storeready/BSBookCategoryViewController.h"

#include "core/WorkQueues.h"
#include "stats/DictStatistics.h"
#include "store/list/BSBookListViewController.h"
#include "store/parts/StoreItem.h"
#include "storecore/database/BookRecords.h"
#include "storecore/protocol/StoreClient.h"
#include "storeready/BSBookSuggestCell.h"
#include "ui/controls/Label.h"

namespace {

constexpr int kMostCategories = 20;
constexpr int kMostSuggestions = 50;

/// A category's name over its description, which may take several lines.
class BSBookCategoryCell : public TableViewCell {
public:
    BSBookCategoryCell()
    {
        setAccessory(Accessory::Chevron);
        descriptionLabel_->setNumberOfLines(kMostLines);
        categoryLabel_->setFrame(Metric::margin, 12, kTextWidth, Type::input.lineHeight);
    }

    // A description 20 high gives 37 + 20 + 12 = 69, so the least height of 70 holds; one 40 high
    // gives 89.
    static double heightFor(const Category& category) { return std::max(70.0, kTextTop + textHeight(category) + 12); }

    void show(const Category& category)
    {
        categoryLabel_->setText(category.name);
        descriptionLabel_->setText(category.description);
        descriptionLabel_->setFrame(Metric::margin, kTextTop, kTextWidth, textHeight(category));
    }

private:
    // One margin lies to the left of the text, and the other two and a half are left at the right,
    // where the chevron stands.
    static constexpr double kTextWidth = Metric::screenWidth - 3.5 * Metric::margin;
    static constexpr double kTextTop = 37;
    static constexpr int kMostLines = 40;

    static double textHeight(const Category& category)
    {
        // Type, width and line limit must match those of `descriptionLabel_`, or the row's height
        // no longer fits the text it shows.
        return measureText(category.description, Type::value, kTextWidth, kMostLines).height();
    }

    Label* categoryLabel_ = contentView()->add<Label>(QString(), Type::input, Color::ink);
    Label* descriptionLabel_ = contentView()->add<Label>(QString(), Type::value, Color::hint);
};

} // namespace

BSBookCategoryViewController::BSBookCategoryViewController()
    : CatalogueScreen("图书分类", kMostCategories), suggestions_(own<BSBookSuggestCell>())
{
}

void BSBookCategoryViewController::didReceiveCategories()
{
    StoreClient::call(this, {"top", {{"start", 0}, {"len", kMostSuggestions}}}, [this](const StoreReply& reply) {
        const QList<BSMsgLibInfo> items = BSMsgDomain(reply.value).items(kMostSuggestions);
        // A failure is announced but doesn't end the work: the steps below still run, and with an
        // empty list they close the row.
        if (!reply)
            displayFailed("连接失败");
        // The items are stored here because `didSelectBook` opens them as `Book`, a way that
        // stores nothing itself.
        workQueue().run(
            this, [items] { BookRecords::insertBooks(items); },
            [this, items] {
                QList<Book> books;
                std::ranges::transform(items, std::back_inserter(books), &Book::bookFromBSMsgLibInfo);
                suggestions_->setupSuggestBooks(books, [this](const Book& book) { didSelectBook(book); });
                hasSuggestions_ = !books.isEmpty();
                // Needed even though the cell is the same, because `heightForRow` answers by
                // `hasSuggestions_`, which has just been set.
                tableView()->rowHeightChanged({TopSection, 0});
            });
    });
}

void BSBookCategoryViewController::didSelectBook(const Book& book)
{
    if (!book.isVerifiedAccount())
        DictStatistics::logBasicCarvileEventWithType(EventType::Action, "suggestToBookinfo", {}, book.bookID);
    openStoreItem(*this, book);
}

double BSBookCategoryViewController::heightForRow(TableView&, IndexPath path)
{
    if (path.section == CategorySection)
        return BSBookCategoryCell::heightFor(categories()[path.row]);
    return hasSuggestions_ ? BSBookSuggestCell::kHeight : 0;
}

TableViewCell* BSBookCategoryViewController::cellForRow(TableView& table, IndexPath path)
{
    // This cell belongs to the screen and isn't dequeued, so its tiles, built only once, survive
    // scrolling.
    if (path.section == TopSection)
        return suggestions_;
    auto* cell = table.dequeue<BSBookCategoryCell>();
    cell->show(categories()[path.row]);
    return cell;
}

void BSBookCategoryViewController::didSelectRow(TableView&, IndexPath path)
{
    push(makeScreen<BSBookListViewController>(BookListing{categories()[path.row].id}));
}
