#include "books/import/txt2epub.h"

#include "books/import/ChapterFinder.h"
#include "books/import/WrappedLines.h"
#include "books/markup/TextEncoding.h"
#include "util/Md5.h"

#include <QIODevice>
#include <QRegularExpression>
#include <QStringDecoder>

namespace {

constexpr qint64 kBlockSize = 65530;
constexpr qsizetype kLongestPage = 200'000;
/// Empty lines count nothing towards that length.
constexpr qsizetype kLongestPageMarkup = 4'000'000;
constexpr qsizetype kTitleLength = 20;

/// In a list of contents, dots or blanks lead to the page numbers. Made for a wide page, they would fill whole lines of
/// this one.
QString withShortLeader(QString line)
{
    static const QRegularExpression dots(R"((?:(?: ?\.){4,}|…{2,}) *(\d+|[ivxlc]+)\s*$)");
    static const QRegularExpression blanks(R"(^(\s*+\S++(?: {1,2}\S++)++) {3,}(\d+|[ivxlc]+)\s*$)");
    constexpr qsizetype kLongest = 200;
    return line.size() > kLongest ? line : line.replace(dots, " …\u00a0\\1").replace(blanks, "\\1 …\u00a0\\2");
}

bool isOfContents(QStringView line)
{
    return withShortLeader(line.toString()) != line;
}

/// Whether what stands right behind "第一节" is no title, but the rest of a sentence such as "第一节课是数学，…".
bool isSentence(QChar unit, QStringView rest)
{
    constexpr QStringView kSetApart = u":：.·—-";
    if (rest.isEmpty() || rest.front().isSpace() || kSetApart.contains(rest.front()))
        return false;
    rest = rest.trimmed();
    if (unit == u'章')
        return rest.endsWith(u'。');
    // "第一回宴桃园豪杰三结义，斩黄巾英雄首立功"
    const qsizetype comma = rest.indexOf(u'，');
    const bool isCouplet = unit == u'回' && comma * 2 + 1 == rest.size();
    return !isCouplet && std::ranges::any_of(rest, [](QChar sign) { return QStringView(u"，。；").contains(sign); });
}

bool isChineseHeading(QStringView line)
{
    static const QRegularExpression heading(
        R"(^\s*+(?:正文\s*+)?第[\d零〇一二两三四五六七八九十百千万壹贰叁肆伍陆柒捌玖拾佰仟]++([部集卷章节回])(.{0,60})$)",
        QRegularExpression::UseUnicodePropertiesOption);
    if (!line.contains(u'第'))
        return false;
    const auto match = heading.match(line.toString());
    return match.hasMatch() && !isSentence(match.capturedView(1).front(), match.capturedView(2)) && !isOfContents(line);
}

/// A sentence may begin with the same words, but goes on with a comma or in small letters.
bool isEnglishHeading(QStringView line)
{
    static const QRegularExpression heading(
        R"(^\s*+(?:(?=[A-Z])(?i:chapter|book|part|volume)\s++(?:\d++|[IVXLC]++|(?i:(?:(?:twen|thir|for|fif|six|seven|)"
        R"(eigh|nine)ty|(?:thir|four|fif|six|seven|eigh|nine)teen|one|two|three|four|five|six|seven|eight|nine|ten|)"
        R"(eleven|twelve)(?:-[a-z]++)?))(?:(?:[.:]|\s*+[-–—]++|\s)\s*+(?:[^\p{Ll}].{0,90})?)?)"
        R"(|(?=[A-Z])(?i:prologue|epilogue|preface)\.?\s*+)$)");
    constexpr qsizetype kLongest = 160;
    return line.size() <= kLongest && heading.match(line.toString()).hasMatch() && !isOfContents(line);
}

bool isNewline(QChar character)
{
    const char16_t code = character.unicode();
    return (code >= '\n' && code <= '\r') || code == 0x85 || code == QChar::LineSeparator ||
           code == QChar::ParagraphSeparator;
}

QStringList firstLines(QIODevice& text, const QByteArray& encoding)
{
    static const QRegularExpression newline(R"(\r\n|[\n-\r\x{85}\x{2028}\x{2029}])");
    QStringList lines = QString(QStringDecoder(encoding)(text.peek(kBlockSize))).split(newline);
    lines.removeLast();
    return lines;
}

QString titleOf(QStringView line)
{
    if (isEnglishHeading(line))
        return line.trimmed().toString();
    // One that was centred may begin further right than a title is long.
    const QStringView begun = line.left(kTitleLength);
    const QStringView title = begun.trimmed().isEmpty() ? line.trimmed().left(kTitleLength) : begun;
    return title.chopped(!title.isEmpty() && title.back().isHighSurrogate() ? 1 : 0).toString();
}

/// Indents and runs of blanks keep their width. The blank after a word stays one, or no line could break there.
QString paragraphOf(QStringView line)
{
    QString text = withShortLeader(line.toString().remove(QChar::Null)).toHtmlEscaped();
    if (text.startsWith(' '))
        text.replace(0, 1, QChar::Nbsp);
    for (qsizetype at = text.size() - 1; at > 0; --at) {
        if (text.at(at) == ' ' && text.at(at - 1).isSpace())
            text[at] = QChar::Nbsp;
    }
    return "<p>" + text.replace(QChar::Nbsp, "&nbsp;") + "</p>";
}

class Pager {
public:
    Pager(const QString& bookFolder, const QSet<qsizetype>& linesOfChapters, const txt2epub::WritePage& write)
        : bookFolder_(bookFolder), linesOfChapters_(linesOfChapters), write_(write)
    {
    }

    bool addLine(QStringView line)
    {
        length_ += line.size();
        const bool opensChapter = linesOfChapters_.contains(lineCount_++);
        if (opensChapter || length_ > kLongestPage || body_.size() > kLongestPageMarkup) {
            if (!closePage())
                return false;
            ++number_;
            length_ = 0;
        }
        if (!hasText_)
            title_ = !opensChapter && txt2epub::isHeading(line) ? "目录" : titleOf(line);
        body_ += paragraphOf(line);
        hasText_ |= !line.trimmed().isEmpty();
        return true;
    }

    /// The lines before the first heading may all be empty. A book has a page all the same.
    bool closePage(bool isLast = false)
    {
        const bool isNeeded = std::exchange(hasText_, false) || (isLast && sections.empty());
        if (!isNeeded)
            body_.clear();
        if (body_.isEmpty())
            return true;
        const QString name = QString::number(number_) + ".html";
        sections.push_back(
            {.id = Md5::encode(bookFolder_ + '/' + name), .title = title_, .indexId = number_, .localPath = name});
        return write_(name, R"(<html><head></head> <body><style type="text/css">body p{text-indent:0em}</style>)" +
                                std::exchange(body_, {}).toUtf8() + "</body></html>");
    }

    std::vector<Section> sections;

private:
    const QString& bookFolder_;
    const QSet<qsizetype> linesOfChapters_;
    const txt2epub::WritePage& write_;
    qsizetype lineCount_ = 0;
    int number_ = 1;
    qsizetype length_ = 0;
    bool hasText_ = false;
    QString title_;
    QString body_;
};

/// False when `take` stopped it.
bool readLines(QIODevice& text, const QByteArray& encoding, WrappedLines::Shape shape, WrappedLines::WriteLine take)
{
    WrappedLines lines(shape, std::move(take));
    QStringDecoder decode(encoding);
    QChar lastNewline;
    QString carry;
    for (QByteArray block; !(block = text.read(kBlockSize)).isEmpty();) {
        carry += QString(decode(block));
        QStringView rest = carry;
        for (const QChar* end; (end = std::ranges::find_if(rest, isNewline)) != rest.end();
             rest = {end + 1, rest.end()}) {
            // Between the two signs of one line end there is no empty line that could end a paragraph.
            const bool isPair = *end == '\n' && end == rest.begin() && lastNewline == '\r';
            lastNewline = *end;
            if (!(isPair && shape.width > 0) && !lines.addLine({rest.begin(), end}))
                return false;
        }
        // A line longer than a block is cut, or a text without line ends would be one page of any size.
        const bool endless = rest.size() == carry.size() && !text.atEnd();
        if (endless && !lines.addLine(rest))
            return false;
        carry = endless ? QString() : rest.toString();
    }
    return (text.size() == 0 || lines.addLine(carry)) && lines.finish();
}

} // namespace

bool txt2epub::isHeading(QStringView line)
{
    return isChineseHeading(line) || isEnglishHeading(line);
}

std::optional<BookCatalog> txt2epub::convertTxtToEpub(QIODevice& text, const QString& bookId, const QString& bookFolder,
                                                      const WritePage& write)
{
    const QByteArray encoding = TextEncoding::detect(text);
    const auto shape = WrappedLines::Shape::of(firstLines(text, encoding));
    ChapterFinder finder;
    readLines(text, encoding, shape, [&finder](QStringView line) {
        finder.addLine(line);
        return true;
    });
    Pager pager(bookFolder, finder.linesOfChapters(), write);
    if (!text.seek(0) ||
        !readLines(text, encoding, shape, [&pager](QStringView line) { return pager.addLine(line); }) ||
        !pager.closePage(true))
        return std::nullopt;
    return BookCatalog{.chapters = {{.id = bookId, .sections = std::move(pager.sections)}},
                       .fileType = BookFileType::Txt};
}
