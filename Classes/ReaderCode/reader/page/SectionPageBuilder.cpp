#include "reader/page/SectionPageBuilder.h"

#include "books/import/txt2epub.h"
#include "books/page/NarrowPage.h"
#include "core/Files.h"
#include "core/Paths.h"
#include "core/SerialQueue.h"
#include "reader/page/BlankTrimmer.h"
#include "readermodel/BookPage.h"
#include "readermodel/NRBookInfo.h"

#include <QRegularExpression>

namespace {

constexpr QStringView kHeadEnd = u"</head>";
constexpr QStringView kBodyStart = u"<body";
/// How the library's pages name the layout.
constexpr QStringView kLayoutLink = uR"(<link rel="stylesheet" href="style-iphone.css">)";

QString packagedStyle(const QString& file)
{
    return "<style>" + QString::fromUtf8(Files::read(Paths::resources("reader/" + file)).value_or(QByteArray())) +
           "</style>";
}

/// What the layout is made of. A book's own styles come later, and must not change it.
QString pageSize()
{
    return QString("<style>html { --page-width: %1px !important; --page-height: %2px !important; }</style>")
        .arg(BookPage::kWidth)
        .arg(BookPage::kHeight);
}

/// From the package, so that a mend reaches the books that are on the shelf already. The layout comes before the book's
/// own styles and the reader's additions after them.
void addStyles(QString& html, bool isPlainText)
{
    html.insert(html.indexOf(kHeadEnd),
                packagedStyle("section.css") + (isPlainText ? packagedStyle("plain-text.css") : QString()));
    if (const qsizetype link = html.indexOf(kLayoutLink); link >= 0)
        html.replace(link, kLayoutLink.size(), pageSize() + packagedStyle("BookMgrResources/style-iphone.css"));
}

/// A plain text has only paragraphs. Where it was cut at a chapter's heading, that is the first of them.
void markHeadings(QString& html)
{
    static const QRegularExpression firstLine(R"(class="chapter"[^>]*>\s*<p()(?: data-latin[^>]*)?>([^<]*)<)");
    for (auto line = firstLine.match(html); line.hasMatch(); line = firstLine.match(html, line.capturedEnd())) {
        if (txt2epub::isHeading(line.capturedView(2)))
            html.insert(line.capturedStart(1), R"( class="rosk-heading")");
    }
}

} // namespace

SerialQueue& SectionPageBuilder::queue()
{
    static auto* const queue = new SerialQueue("book pages");
    return *queue;
}

SectionPageBuilder::SectionPageBuilder(const NRBookInfo& book)
    : pages_(book.pages()), bookType_(book.bookType()), isPlainText_(book.bookCatalog().fileType == BookFileType::Txt)
{
}

std::optional<SectionHtml> SectionPageBuilder::createHtmlStringForSectionId(const QString& sectionId,
                                                                            int fontSize) const
{
    const auto stored = pages_->getBookSectionHtml(sectionId);
    if (!stored)
        return std::nullopt;
    SectionHtml page{trimTitleBlank(QString::fromUtf8(*stored))};
    if (bookType_ != 0) {
        page.text = NarrowPage::withFixedSizes(page.text);
        page.fullPageImages = PictureBookMarkup::formatHtmlAttr(page.text, fontSize);
    }
    if (isPlainText_)
        markHeadings(page.text);
    addStyles(page.text, isPlainText_);
    return page;
}

bool SectionPageBuilder::saveHtmlString(const QString& blocks, const QString& sectionId) const
{
    const QString stored = QString::fromUtf8(pages_->getBookSectionHtml(sectionId).value_or(QByteArray()));
    const QString page =
        stored.left(stored.indexOf(kBodyStart, stored.indexOf(kHeadEnd))) + "<body>" + blocks + "</body></html>";
    return pages_->saveBookSectionHtml(sectionId, page);
}
