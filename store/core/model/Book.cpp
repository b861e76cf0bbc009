/*
 * Builds item records from database rows and from server replies, and derives values from their
 * fields. The two sources fill different fields: a row brings the download state, the file name
 * and the father, while a reply brings previews, ratings and the price before a discount.
 * copyExterndInfoFrom() carries those last ones from one record to another. Two text markers
 * matter throughout: a suffix on the id means a trial copy, and a prefix on the price means a card
 * item.
 */
#include "storecore/model/Book.h"

#include "books/BookPaths.h"
#include "core/Json.h"

namespace {

/// Leaves room in a file name for the endings of trial copies and partial downloads.
constexpr qsizetype kLongestId = 200;
// The border between the two units of a stated size: below it the number is taken as megabytes,
// from it upwards as bytes.
constexpr double kMostMegabytes = 1024;
/// They are all loaded at once.
constexpr qsizetype kMostPreviews = 12;

} // namespace

Book Book::bookFromDatabaseResult(const Database::Row& row)
{
    // The row holds the enumerator's number, so reordering DownloadStatus would change the meaning
    // of rows already stored.
    const auto status = DownloadStatus(row.integer("download_status"));
    // A status of Done gives a progress of 1 whatever the row says; any other status takes the
    // stored value.
    return {.bookID = row.text("book_id"),
            .fileName = row.text("file_path"),
            .displayName = row.text("title"),
            .abstract = row.text("abstract"),
            .version = int(row.integer("version")),
            .count = int(row.integer("count")),
            .size = row.real("size"),
            .domain = row.text("domain"),
            .md5 = row.text("file_md5"),
            .coverFileURL = row.text("cover_path"),
            .sizeName = row.text("size_name"),
            .sizeContent = row.text("size_content"),
            .updateTime = row.text("update_time"),
            .createTime = row.text("create_time"),
            .press = row.text("press"),
            .fatherId = row.text("father_id"),
            .downloadStatus = status,
            .progress = status == DownloadStatus::Done ? 1 : row.real("download_progress"),
            .isBought = row.integer("is_bought") == 1,
            .price = row.text("price")};
}

Book Book::bookFromBSMsgLibInfo(const BSMsgLibInfo& info)
{
    const BSMsgLibMeta meta = info.meta();
    const BSMsgLibStatistic statistic = info.statistic();
    // The file name, the download state and the father keep their defaults, so even a part of a
    // series comes out as an item without a father until the caller sets one. An original amount
    // below 0.01 counts as no discount and leaves orgPrice empty.
    return {.bookID = info.id(),
            .displayName = meta.text("title"),
            .abstract = meta.abstract(),
            // The server spells it so, beside the "version" that is stored.
            .version = int(statistic.integer("vesion")),
            .count = int(statistic.integer("count")),
            .size = statistic.number("size"),
            .domain = meta.text("domain"),
            .md5 = statistic.text("checksum"),
            .coverFileURL = meta.coverHref(),
            .sizeName = meta.text("sizeName"),
            .sizeContent = meta.text("sizeContent"),
            .updateTime = meta.text("update_time"),
            .createTime = meta.text("create_time"),
            .press = meta.text("orgFrom"),
            .isBought = info.flag("bought"),
            .price = meta.price(),
            .recommendReason = info.text("recommReason"),
            .orgPrice = meta.number("originAmount") >= 0.01 ? meta.text("originAmount") : QString(),
            .previewImages = meta.propertyForName("previewHrefs").toVariant().toStringList().mid(0, kMostPreviews),
            .infos = meta.propertyForName("metaforshow").toArray(),
            .avgRate = statistic.number("avgrate"),
            .rateCount = int(statistic.integer("ratecount"))};
}

Book Book::trialBookFromBook(const Book& book)
{
    // Only these three fields are set; title, price and father keep their defaults. An id of "12"
    // becomes "12@test", which BSUtils::buildDownloadLibURLwithLibID() splits again.
    return {.bookID = book.bookID + kTrialSuffix, .size = book.size, .md5 = book.md5 + kTrialSuffix};
}

Book Book::createBook(const QString& author, const QString& fileName, const QString& displayName,
                      const QString& coverName, bool isFromResources)
{
    return {.author = author,
            .coverFileName = coverName,
            .fileName = fileName,
            .displayName = displayName,
            .fromResources = isFromResources,
            .downloadStatus = isFromResources ? DownloadStatus::Done : DownloadStatus::None};
}

// The length is measured in UTF-8 bytes, not in characters: 70 characters of three bytes each make
// 210 and are refused.
bool Book::isUsableId(const QString& id)
{
    // Every top-level item would count as a part of an item "-1".
    return id != kNoFather && id.toUtf8().size() <= kLongestId && BookPaths::getBookUncompressedPath(id);
}

void Book::copyExterndInfoFrom(const Book& other)
{
    // What the other record lacks does not erase what is here already.
    if (!other.previewImages.isEmpty())
        previewImages = other.previewImages;
    if (!other.infos.isEmpty())
        infos = other.infos;
    if (!other.orgPrice.isEmpty())
        orgPrice = other.orgPrice;
    // The ratings are taken over unconditionally, so a 0 replaces an earlier value.
    avgRate = other.avgRate;
    rateCount = other.rateCount;
}

double Book::bookPrice() const
{
    // The prefix has to go before the number is read: "card20" gives 20. isCard() ensures that the
    // text is long enough for sliced().
    return Json::number(isCard() ? price.sliced(kCardPrefix.size()) : price);
}

bool Book::isDownloaded() const
{
    return downloadStatus == DownloadStatus::Done || downloadStatus == DownloadStatus::UpdateAvailable;
}

qint64 Book::bytes() const
{
    // A size of 5 gives 5 * 1048576 = 5242880 bytes, while a size of 5242880 stays as it is. The
    // clamp turns negative sizes into 0 and comes before the cast, because converting a double
    // beyond the range of qint64 is undefined.
    return qint64(std::clamp(size < kMostMegabytes ? size * (1 << 20) : size, 0.0, 1e12));
}

QString Book::description() const
{
    const std::pair<const char*, QVariant> fields[] = {
        {"bookID", bookID},     {"fatherId", fatherId}, {"displayName", displayName},
        {"domain", domain},     {"version", version},   {"size", size},
        {"md5", md5},           {"fileName", fileName}, {"downloadStatus", int(downloadStatus)},
        {"progress", progress}, {"price", price},       {"isBought", isBought}};
    QString text;
    for (const auto& [name, value] : fields)
        text += QString("%1 = %2\n").arg(name, value.toString());
    return text;
}
