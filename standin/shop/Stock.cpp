/*
 * Turns JSON descriptions and files on disk into shop items whose contents are packed on demand.
 * catalogue() reads the prepared goods and booksOfFolder() a directory; both go through an
 * itemOf(), which leaves a `pack` function in the item instead of the bytes. That function reads
 * its source when it is called, so a download has the files as they are then. In a package, a file
 * that cannot be read becomes empty content, not an error.
 */
#include "standin/shop/Stock.h"

#include "core/Files.h"
#include "core/Json.h"
#include "core/Paths.h"
#include "core/Zip.h"
#include "standin/shop/EpubWriter.h"

#include <QCryptographicHash>
#include <QDir>

namespace standin::Stock {
namespace {

constexpr qsizetype kTrialChapters = 2;

std::optional<QByteArray> readServed(const QString& name)
{
    const auto path = Files::inside(QDir::cleanPath(Paths::resources() + "/../packs"), name);
    return path ? Files::read(*path) : std::nullopt;
}

QJsonValue readJson(const QString& name)
{
    return Json::parse(readServed("shop/" + name + ".json").value_or(QByteArray()));
}

QByteArray packText(const ShopItem& item, bool trial)
{
    EpubWriter book{.id = item.id, .title = item.title, .author = item.author};
    book.cover = picture(item.cover).value_or(QByteArray());
    for (const QJsonValue& chapter : readJson("books/" + item.id).toArray())
        book.chapters.append({chapter["title"].toString(), chapter["html"].toString()});
    // A trial wins over a revision: ten chapters become the first two and a notice, three in all,
    // whatever the version.
    if (trial) {
        book.chapters = book.chapters.mid(0, kTrialChapters);
        book.chapters.append({QString("试读到此结束"), "<p>购买之后可以阅读全书。</p>"});
    } else if (item.version > 1) {
        // first() needs at least one chapter, so an item with a later version must have its text.
        book.chapters.first().html += QString("<p>（第 %1 版校订）</p>").arg(item.version);
        book.chapters.append(
            {QString("第 %1 版后记").arg(item.version), "<p>这一版校订了第一章，并增加了这篇后记。</p>"});
    }
    return packageOfBook("book.epub", book.bytes());
}

// A lesson has no trial form: the flag is ignored and the whole lesson is packed.
QByteArray packLesson(const ShopItem& item, bool)
{
    const QString folder = "shop/lessons/" + item.id + '/';
    QList<Zip::Entry> entries;
    for (const QJsonValue& name : readJson("lessons/" + item.id).toArray())
        entries.append({name.toString(), readServed(folder + name.toString()).value_or(QByteArray())});
    return Zip::pack(entries);
}

ShopItem itemOf(const QJsonValue& json)
{
    const auto text = [&](const char* key) { return json[key].toString(); };
    const auto texts = [&](const char* key) { return json[key].toVariant().toStringList(); };
    using Kind = ShopItem::Kind;
    // Absent keys fall back to empty texts, zeros and Kind::Book, while typeName keeps the default
    // of ShopItem.
    ShopItem item{.id = text("id"),
                  .title = text("title"),
                  .author = text("author"),
                  .kind = text("kind") == "account" ? Kind::Account
                          : text("kind") == "card"  ? Kind::Card
                                                    : Kind::Book,
                  .typeName = json["typeName"].toString(ShopItem().typeName),
                  .lists = texts("lists"),
                  .summary = text("summary"),
                  .description = text("description"),
                  .cover = text("cover"),
                  .previews = texts("previews"),
                  .facts = texts("facts"),
                  .sizeName = text("sizeName"),
                  .sizeContent = text("sizeContent"),
                  .amount = json["amount"].toDouble(),
                  .originAmount = json["originAmount"].toDouble(),
                  .rating = json["rating"].toDouble(),
                  .ratings = json["ratings"].toInt(),
                  .reason = text("reason"),
                  .isRevisedAfterDownload = json["isRevisedAfterDownload"].toBool()};
    for (const QJsonValue& part : json["parts"].toArray())
        item.parts.push_back(itemOf(part));
    // With neither flag `pack` stays empty, and calling an empty std::function throws, so test it
    // before use.
    if (json["hasText"].toBool())
        item.pack = packText;
    else if (json["isLesson"].toBool())
        item.pack = packLesson;
    return item;
}

ShopItem itemOf(const QFileInfo& file, const QString& listId)
{
    // The first byte of the digest picks one: 200 % 9 = 2 gives "dawn". Read as a signed char that
    // byte would be negative, and so would the index.
    const QStringList covers{"shelf", "forest", "dawn", "tea", "field", "sea", "snow", "lamps", "balloons"};
    // The hash covers the name alone: edited content keeps the id, while a renamed file is a new
    // item.
    const QByteArray digest = QCryptographicHash::hash(file.fileName().toUtf8(), QCryptographicHash::Md5);
    const QString kind = file.suffix().toLower();
    // In `version`, the remainder keeps the time well inside an int: 1,700,000,000 becomes
    // 700,000,000.
    return {.id = "file-" + digest.toHex().first(12),
            .title = file.completeBaseName(),
            .lists = {listId},
            .summary = file.fileName(),
            .description = "<p>" + file.fileName().toHtmlEscaped() + "</p>",
            .cover = covers[quint8(digest[0]) % covers.size()],
            .sizeName = "格式",
            .sizeContent = kind.toUpper(),
            // A file that has been changed is an update.
            .version = int(file.lastModified().toSecsSinceEpoch() % 1'000'000'000),
            .pack = [kind, path = file.absoluteFilePath()](const ShopItem&, bool) {
                return packageOfBook("book." + kind, Files::read(path).value_or(QByteArray()));
            }};
}

} // namespace

Catalogue catalogue()
{
    const QJsonValue json = readJson("catalogue");
    Catalogue made;
    for (const QJsonValue& list : json["lists"].toArray()) {
        made.lists.append({list["id"].toString(), list["name"].toString(), list["description"].toString(),
                           list["picture"].toString(), list["link"].toString()});
    }
    for (const QJsonValue& item : json["items"].toArray())
        made.items.push_back(itemOf(item));
    return made;
}

std::vector<ShopItem> booksOfFolder(const QString& folder, const QString& listId)
{
    std::vector<ShopItem> items;
    // Subfolders are not searched. Sorting by name keeps the order steady between runs.
    for (const QFileInfo& file : QDir(folder).entryInfoList({"*.epub", "*.txt"}, QDir::Files, QDir::Name))
        items.push_back(itemOf(file, listId));
    return items;
}

std::optional<QByteArray> picture(const QString& name)
{
    const auto own = readServed("shop/pictures/" + name + ".png");
    // The shop's own picture wins over one of the same name in the home feed.
    return own ? own : readServed("home/" + name + ".png");
}

QByteArray packageOfBook(const QString& fileName, const QByteArray& book)
{
    return Zip::pack({{.name = fileName, .content = book, .compressed = false}});
}

} // namespace standin::Stock
