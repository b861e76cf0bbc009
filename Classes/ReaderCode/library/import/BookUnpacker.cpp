#include "books/import/BookUnpacker.h"

#include "books/BookPaths.h"
#include "books/catalog/CatalogBuilder.h"
#include "books/epub/ROSKePubParser.h"
#include "books/import/PageCutter.h"
#include "books/import/txt2epub.h"
#include "books/markup/BookLink.h"
#include "books/page/NarrowPage.h"
#include "core/Files.h"
#include "core/Paths.h"
#include "core/Zip.h"
#include "util/Md5.h"

#include <QDirIterator>
#include <QRegularExpression>

#include <span>

namespace {

/// A page or a package document is parsed whole, in memory.
constexpr qint64 kLargestDocument = 32 << 20;
constexpr int kMostSections = 50'000;

std::optional<ImportError> errorOf(Zip::Result result)
{
    switch (result) {
    case Zip::Result::Done: return std::nullopt;
    case Zip::Result::Damaged: return ImportError::Damaged;
    case Zip::Result::Unsafe: return ImportError::Unsafe;
    case Zip::Result::TooLarge: return ImportError::TooLarge;
    case Zip::Result::CannotWrite: break;
    }
    return ImportError::CannotWrite;
}

/// Not Files::write(), which waits for the disk: there are thousands of these, in a folder that nobody uses yet.
bool writeNew(const QString& path, const QByteArray& content)
{
    QFile file(path);
    return file.open(QFile::WriteOnly | QFile::Unbuffered) && file.write(content) == content.size();
}

/// Not QFile::copy(), which also copies permissions that might keep the library from reading or replacing its file.
bool copyOver(const QString& source, const QString& target)
{
    QFile from(source);
    QFile to(target);
    if (!Files::remove(target) || !from.open(QFile::ReadOnly) || !to.open(QFile::WriteOnly | QFile::Unbuffered))
        return false;
    for (QByteArray block; !(block = from.read(1 << 20)).isEmpty();) {
        if (to.write(block) != block.size())
            return false;
    }
    return from.error() == QFile::NoError;
}

QString pieceName(const QString& file, std::size_t index)
{
    return QString("%1.piece%2.html").arg(file).arg(index + 1);
}

/// Hands the sections of a page file to its pieces, in their order, and gives a piece that begins with none its own.
std::vector<Section> spreadOver(const std::vector<PageCutter::Piece>& pieces, std::span<const Section> sections)
{
    std::vector<Section> spread;
    auto next = sections.begin();
    for (std::size_t index = 0; index < pieces.size(); ++index) {
        const auto liesBehind = [&](const Section& section) {
            return std::any_of(pieces.begin() + index + 1, pieces.end(),
                               [&](const PageCutter::Piece& piece) { return piece.anchors.contains(section.anchor); });
        };
        const std::size_t first = spread.size();
        if (index > 0 && (next == sections.end() || !pieces[index].anchorsAtTop.contains(next->anchor))) {
            Section rest = spread.back();
            rest.id = Md5::encode(rest.id + "+continued");
            rest.continuesLast = true;
            spread.push_back(rest);
        }
        while (next != sections.end() && (spread.empty() || !liesBehind(*next)))
            spread.push_back(*next++);
        spread[first].anchor.clear();
        for (Section& section : std::span(spread).subspan(first))
            section.localPath = pieceName(sections.front().localPath, index);
    }
    return spread;
}

} // namespace

BookUnpacker::BookUnpacker(QString source, Column entry, QString folder, QString finalFolder)
    : source_(std::move(source)), entry_(std::move(entry)), folder_(std::move(folder)),
      finalFolder_(std::move(finalFolder))
{
}

std::optional<ImportError> BookUnpacker::run()
{
    if (!QDir().mkpath(folder_))
        return ImportError::CannotWrite;
    std::optional<ImportError> error;
    switch (entry_.fileType) {
    case BookFileType::Epub: error = unpackEpub(); break;
    case BookFileType::Txt: error = convertText(); break;
    default: listDocument();
    }
    if (error)
        return error;
    if ((hasPages(entry_.fileType) && !cutLongPages()) || !copyOver(source_, folder_ + '/' + entry_.bookFileName))
        return ImportError::CannotWrite;
    return makeCatalogs();
}

QByteArray BookUnpacker::read(const QString& path) const
{
    const QFileInfo file(folder_ + '/' + path);
    const bool usable = file.isFile() && file.size() <= kLargestDocument;
    return usable ? Files::read(file.filePath()).value_or(QByteArray()) : QByteArray();
}

std::optional<ImportError> BookUnpacker::unpackEpub()
{
    if (const auto error = errorOf(Zip::unpack(source_, folder_)))
        return error;
    const QString packagePath = ROSKePubParser::parseContainerData(read("META-INF/container.xml"));
    if (packagePath.isEmpty())
        return ImportError::Damaged;
    const auto link = BookLink::resolve({}, packagePath);
    if (!link)
        return ImportError::Unsafe;

    const OpfPackage package = ROSKePubParser::parseOpfData(read(link->path), link->path);
    if (package.pagePaths().intersects(ROSKePubParser::parseEncryptionData(read("META-INF/encryption.xml"))))
        return ImportError::Encrypted;
    parsed_ = ROSKePubParser::makeBookCatalog(package, readContents(package));
    describe(package);
    const bool tooLarge = std::ranges::distance(parsed_.sections()) > kMostSections ||
                          std::ranges::any_of(package.spine, [this](const OpfPackage::Page& page) {
                              return QFileInfo(folder_ + '/' + page.path).size() > kLargestDocument;
                          });
    return tooLarge ? std::optional(ImportError::TooLarge) : std::nullopt;
}

/// The kind that goes with the version, unless it names no page of the book.
QList<TocEntry> BookUnpacker::readContents(const OpfPackage& package) const
{
    const auto nav = [&] { return ROSKePubParser::parseNavData(read(package.navPath), package.navPath); };
    const auto ncx = [&] { return ROSKePubParser::parseNcxData(read(package.ncxPath), package.ncxPath); };
    const QSet<QString> pages = package.pagePaths();

    const bool navFirst = package.version >= 2.9f;
    const QList<TocEntry> entries = navFirst ? nav() : ncx();
    if (std::ranges::any_of(entries, [&](const TocEntry& entry) { return pages.contains(entry.path); }))
        return entries;
    return navFirst ? ncx() : nav();
}

void BookUnpacker::describe(const OpfPackage& package)
{
    const auto take = [](QString& field, const QString& value) { field = value.isEmpty() ? field : value; };
    take(entry_.title, package.title);
    take(entry_.summary, package.description);
    take(entry_.author.name, package.creator);
    take(entry_.roskBook.publisher, package.publisher);
    if (!QFileInfo(folder_ + '/' + package.coverPath).isFile())
        return;
    // Relative, so that the covers stay when the container moves.
    const QString cover = QDir(Paths::container()).relativeFilePath(finalFolder_ + '/' + package.coverPath);
    for (Link* link : {&entry_.coverImageLink, &entry_.coverImageThumbnailLink}) {
        if (link->href.isEmpty())
            link->href = cover;
    }
}

std::optional<ImportError> BookUnpacker::convertText()
{
    QFile text(source_);
    if (!text.open(QFile::ReadOnly))
        return ImportError::Unreadable;
    int pages = 0;
    auto catalog = txt2epub::convertTxtToEpub(
        text, entry_.entryId, finalFolder_, [&](const QString& name, const QByteArray& html) {
            return ++pages <= kMostSections && writeNew(folder_ + '/' + name, html);
        });
    if (!catalog)
        return pages > kMostSections ? ImportError::TooLarge : ImportError::CannotWrite;
    parsed_ = std::move(*catalog);
    return text.error() == QFile::NoError ? std::nullopt : std::optional(ImportError::Unreadable);
}

void BookUnpacker::listDocument()
{
    const Section section{.id = entry_.entryId, .indexId = 1, .localPath = entry_.bookFileName};
    parsed_ = {.chapters = {{.id = entry_.entryId, .sections = {section}}}, .fileType = entry_.fileType};
}

bool BookUnpacker::cutLongPages()
{
    static const QRegularExpression markup(R"(\.(x?html?|xml)$)", QRegularExpression::CaseInsensitiveOption);
    for (Chapter& chapter : parsed_.chapters) {
        const std::vector<Section> whole = std::exchange(chapter.sections, {});
        for (auto first = whole.begin(), end = first; first != whole.end(); first = end) {
            QSet<QString> anchors;
            for (; end != whole.end() && end->localPath == first->localPath; ++end)
                anchors.insert(end->anchor);
            const QString file = parsed_.localPath + '/' + first->localPath;
            const bool isLong = QFileInfo(folder_ + '/' + file).size() > PageCutter::kLongestFile;
            std::vector<PageCutter::Piece> pieces;
            if (isLong && file.contains(markup))
                pieces = PageCutter::cut(read(file), anchors);
            if (pieces.size() < 2) {
                chapter.sections.insert(chapter.sections.end(), first, end);
                continue;
            }
            for (std::size_t index = 0; index < pieces.size(); ++index) {
                if (!writeNew(folder_ + '/' + pieceName(file, index), pieces[index].html))
                    return false;
            }
            std::ranges::move(spreadOver(pieces, {first, end}), std::back_inserter(chapter.sections));
        }
    }
    return true;
}

std::optional<ImportError> BookUnpacker::makeCatalogs()
{
    catalogs_.original = CatalogBuilder::prepareCatalog(std::move(parsed_), folder_, CatalogType::Full);
    if (std::ranges::all_of(catalogs_.original.sections(), &Section::unavailable))
        return ImportError::NoPages;
    catalogs_.combined = CatalogBuilder::combineBookSections(catalogs_.original, CatalogType::Full);
    return !hasPages(entry_.fileType) || (removeFalsePages() && fitStyleSheets())
               ? std::nullopt
               : std::optional(ImportError::CannotWrite);
}

/// Makes sure that what has one of the library's names in the page folder is the library's own. A page that came with
/// the book under such a name would be shown as it is, scripts and all.
bool BookUnpacker::removeFalsePages() const
{
    const QDir pages(folder_ + '/' + catalogs_.original.localPath);
    return std::ranges::all_of(pages.entryList(QDir::AllEntries, QDir::Unsorted), [&](const QString& name) {
        return !BookPaths::isLibraryPage(name) || Files::remove(pages.filePath(name));
    });
}

/// Pages link to the book's style sheets, which import each other, so they are fitted where they lie.
bool BookUnpacker::fitStyleSheets() const
{
    for (QDirIterator sheets(folder_, {"*.css"}, QDir::Files, QDirIterator::Subdirectories); sheets.hasNext();) {
        const QString path = sheets.next();
        // Read as Latin-1, the bytes of any encoding come back as they were.
        const QString css = QString::fromLatin1(read(QDir(folder_).relativeFilePath(path)));
        if (const QString fitted = NarrowPage::fit(css); fitted != css && !Files::write(path, fitted.toLatin1()))
            return false;
    }
    return true;
}
