/*
 * Rewrites the HTML of picture books by pattern, so that fonts follow the reader's level and each
 * whole-page picture is fenced off by spacers. Fonts come first, then page breaks, then pictures,
 * because each step relies on the one before. The text written so far is handed back to the
 * picture step, which can thus see the spacers that it has just added itself.
 */
#include "reader/page/PictureBookMarkup.h"

#include <QRegularExpression>

using PictureBookMarkup::kSpacer;

namespace {

constexpr double kBodySize = 18;
constexpr QStringView kParagraphEnd = u"</p>";
constexpr QStringView kChapter = uR"(class="chapter")";
constexpr QStringView kConverted = uR"(ispagebreakalready="1")";

double factorOf(int fontSize)
{
    return fontSize == 2 ? 0.9 : fontSize == 5 ? 1.2 : fontSize == 6 ? 1.3 : 1;
}

/// Copies `html`, putting what `change` answers in place of each match.
QString replaced(const QString& html, const QRegularExpression& pattern, const auto& change)
{
    QString result;
    qsizetype done = 0;
    for (const QRegularExpressionMatch& match : pattern.globalMatch(html)) {
        result += QStringView(html).sliced(done, match.capturedStart() - done);
        result += change(match, std::as_const(result));
        done = match.capturedEnd();
    }
    return result += QStringView(html).sliced(done);
}

/// The size that the book gave stays beside the scaled one, so that scaling never adds up. Relative sizes follow the
/// body's by themselves.
QString scaleFonts(const QString& html, double factor)
{
    // Matches only within a tag, since a `>` must follow before another bracket. Sizes in em or
    // percent fail on the character after the number, and the digits cannot be split to get round
    // that.
    static const QRegularExpression size(
        R"((?<![\w-])font-size:\s*([0-9.]+)(?:px|pt)?(?![\w.%])(?:;\s*raw-fontsize:(\d+)px)?(?=[^<>]{0,200}>))");
    return replaced(html, size, [&](const QRegularExpressionMatch& match, const QString&) {
        const double raw = match.captured(match.capturedLength(2) > 0 ? 2 : 1).toDouble();
        // At level 5, 20px becomes "font-size:24px;raw-fontsize:20px"; put through again at level
        // 2, it starts from 20 and gives 18. `int` cuts off, so 15 at 0.9 gives 13, and the step
        // through float lifts a product that lies a hair below a whole number.
        return QStringLiteral("font-size:%1px;raw-fontsize:%2px").arg(int(float(raw * factor))).arg(int(raw));
    });
}

void sizeBody(QString& html, double factor)
{
    const qsizetype body = html.indexOf(u"<body");
    const qsizetype end = body < 0 ? -1 : html.indexOf('>', body);
    if (end >= 0 && !html.sliced(body, end - body).contains(u"font-size:"))
        html.insert(end, QStringLiteral(R"( style="font-size:%1px !important")").arg(qRound(kBodySize * factor)));
}

bool holdsElement(QStringView text)
{
    return PictureBookMarkup::filterDivTag(text.toString()).contains('<');
}

bool beginsPage(QStringView before)
{
    const qsizetype spacer = before.lastIndexOf(kSpacer);
    const qsizetype chapter = before.lastIndexOf(kChapter);
    // When a chapter's opening is nearer than a spacer, the picture begins a page only if no tag
    // stands between them.
    if (chapter > spacer)
        return !before.sliced(chapter).contains('<');
    return spacer >= 0 && !holdsElement(before.sliced(spacer + kSpacer.size()));
}

bool endsPage(QStringView after)
{
    const qsizetype spacer = after.indexOf(kSpacer);
    return spacer >= 0 && !holdsElement(after.first(spacer));
}

} // namespace

QList<FullPageImage> PictureBookMarkup::formatHtmlAttr(QString& html, int fontSize)
{
    static const QRegularExpression pageBreak(R"(<p\b[^>]*class="pagebreak"[^>]*>.{0,200}?</p>)",
                                              QRegularExpression::DotMatchesEverythingOption);
    static const QRegularExpression picturePage(R"(<p\b[^>]*class="page"[^>]*>.*?</p>)",
                                                QRegularExpression::DotMatchesEverythingOption);
    static const QRegularExpression source(R"re(src="([^"]*)")re");

    html = scaleFonts(html, factorOf(fontSize));
    // Has to follow `scaleFonts`: at level 5 the body gets 22px, which would otherwise be scaled
    // once more, to 26.
    sizeBody(html, factorOf(fontSize));
    // Must be done before the pictures, whose neighbouring page breaks are recognised only as
    // spacers.
    html.replace(pageBreak, kSpacer);

    QList<FullPageImage> images;
    html = replaced(html, picturePage, [&](const QRegularExpressionMatch& paragraph, const QString& before) {
        // The first address in the paragraph counts, whether it stands on an element inside or,
        // after conversion, on the paragraph itself.
        const QString name = source.match(paragraph.captured()).captured(1);
        if (name.isEmpty())
            return paragraph.captured();
        const QString id = QStringLiteral("rosk_book_image_%1").arg(images.size());
        images.append({id, name});
        // A converted page is listed and numbered like the others but stays as it is.
        if (paragraph.capturedView().contains(kConverted))
            return paragraph.captured();

        QString page =
            QStringLiteral(R"(<p id="%1" class="page" src="%2" %3><br>%4)").arg(id, name, kConverted, kParagraphEnd);
        if (!beginsPage(before))
            page.prepend(kSpacer);
        // Looks at the source, not the output. Of two adjacent pictures, the first therefore adds
        // a spacer behind itself, and the second finds it in `before` and adds none in front.
        if (!endsPage(QStringView(html).sliced(paragraph.capturedEnd())))
            page.append(kSpacer);
        return page;
    });
    return images;
}

QString PictureBookMarkup::filterDivTag(QString text)
{
    // The two tags are looked up separately and need not belong together, so a lone `</div>`
    // between a picture and a spacer goes too and does not count as an element.
    const qsizetype opening = text.indexOf(u"<div");
    if (const qsizetype end = opening < 0 ? -1 : text.indexOf('>', opening); end >= 0)
        text.remove(opening, end + 1 - opening);
    if (const qsizetype closing = text.indexOf(u"</div>"); closing >= 0)
        text.remove(closing, qstrlen("</div>"));
    return text;
}
