#include "translate/TransPage.h"

#include "core/Percent.h"
#include "lookup/KLDictQuerier.h"
#include "settings/Servers.h"
#include "ui/view/TextBlock.h"

namespace {

const QString kLinkPrefix = QStringLiteral("link:");
/// Accents, composed or not, and the typesetter's apostrophe are part of their word.
const QString kWordCharacters = QStringLiteral(R"(0-9\p{Latin}\x{300}-\x{36F}'’,.:\-)");
const QRegularExpression kWordRun('[' + kWordCharacters + "]+");

/// Clear of the button in the corner.
constexpr QSizeF kFullScreenMargin{Metric::margin, 50};
constexpr double kFullScreenLeading = 1.3;

bool isEngWord(const QString& text)
{
    static const QRegularExpression other("[^ \n" + kWordCharacters + ']');
    return !text.contains(other);
}

/// From the first word character to the last.
QString formatWord(const QString& text)
{
    qsizetype first = -1;
    qsizetype end = 0;
    for (const QRegularExpressionMatch& run : kWordRun.globalMatch(text)) {
        first = first < 0 ? run.capturedStart() : first;
        end = run.capturedEnd();
    }
    return first < 0 ? QString() : text.mid(first, end - first);
}

QString link(const QString& word, const QString& text)
{
    return QStringLiteral(R"(<a href="%1">%2</a>)").arg(kLinkPrefix + Percent::encode(word), text.toHtmlEscaped());
}

QString getPointTransText(const QString& text)
{
    QString html;
    qsizetype done = 0;
    for (const QRegularExpressionMatch& run : kWordRun.globalMatch(text)) {
        html += text.mid(done, run.capturedStart() - done).toHtmlEscaped() + link(run.captured(), run.captured());
        done = run.capturedEnd();
    }
    return html + text.mid(done).toHtmlEscaped();
}

/// "[xíng] to walk (on foot)" is found under "walk".
QString headWordOf(QString meaning)
{
    static const QRegularExpression notes(QStringLiteral(R"(\[.*?\]|\(.*?\))"));
    const QString word = formatWord(meaning.remove(notes).simplified());
    return word.startsWith("to ") && !KLDictQuerier::sharedInstance().definitionOfWord(word) ? word.mid(3) : word;
}

/// A line may hold several meanings, and each has an entry of its own.
QString linkedMeanings(const QString& line)
{
    QStringList meanings = line.split("; ");
    for (QString& meaning : meanings) {
        const QString word = headWordOf(meaning);
        meaning = word.isEmpty() ? meaning.toHtmlEscaped() : link(word, meaning);
    }
    return meanings.join("; ");
}

QString formatMoreResult(const Translation& translation)
{
    const auto word = translation.pair.isChineseEnglish()
                          ? KLDictQuerier::sharedInstance().definitionOfWord(translation.source)
                          : std::nullopt;
    if (!word)
        return {};
    QString html = "<section><h1>更多翻译</h1>";
    for (const QString& line : word->definitionLines())
        html += "<p>" + (isEngWord(translation.source) ? line.toHtmlEscaped() : linkedMeanings(line)) + "</p>";
    return html + "</section>";
}

/// Quotes and dots come from the first font, and Chinese characters have other shapes in Japanese and Korean.
QString fontsFor(const QString& text)
{
    const auto has = [&](QChar::Script script) {
        return std::ranges::any_of(text, [script](QChar unit) { return unit.script() == script; });
    };
    const QString region = has(QChar::Script_Hiragana) || has(QChar::Script_Katakana) ? "JP"
                           : has(QChar::Script_Hangul)                                ? "KR"
                                                                                      : "SC";
    return QStringLiteral("Inter, 'Noto Sans CJK %1', 'DejaVu Sans', sans-serif").arg(region);
}

QString page(const QString& style, const QString& text, const QString& body)
{
    const QString common = QStringLiteral(R"(
        * { margin: 0 }
        body { color: %1; font: %2px/%3px Inter, 'Noto Sans CJK SC', 'DejaVu Sans', sans-serif; overflow-wrap: anywhere }
        main { font-family: %4; white-space: pre-line })")
                               .arg(Color::text.name())
                               .arg(Type::row.size)
                               .arg(Type::row.lineHeight)
                               .arg(fontsFor(text));
    return "<style>" + common + style + "</style>" + body;
}

QString noticeOf(Translation::Status status)
{
    switch (status) {
    case Translation::Status::Failed:
        return QStringLiteral("<aside>网络不给力，无法为您翻译。%1</aside>")
            .arg(Servers::isConfigured(Server::Translation) ? "" : "<br>在线翻译需要服务器，可在设置中填写。");
    case Translation::Status::Stopped: return "<aside>已停止，只翻译了前面的部分。</aside>";
    case Translation::Status::Complete: break;
    }
    return {};
}

} // namespace

QString TransPage::result(const Translation& translation)
{
    const QString style = QStringLiteral(R"(
        body { padding: 18px 16px 8px }
        h1 { color: %1; font: inherit; margin-bottom: 6px }
        aside { color: %1 }
        aside + main:not(:empty) { margin-top: 6px }
        section { border-top: .5px solid %2; margin-top: 12px; padding-top: 12px; word-break: keep-all }
        a { color: inherit; text-decoration: none; -webkit-tap-highlight-color: transparent }
        a:active, section a { color: %3 })")
                              .arg(Color::quiet.name(), Color::separator.name(), Color::link.name());
    return page(style, translation.text,
                "<h1>译文</h1>" + noticeOf(translation.status) + "<main>" + getPointTransText(translation.text) +
                    "</main>" + formatMoreResult(translation));
}

QString TransPage::renderFullscreenHTML(const QString& text)
{
    if (text.isEmpty())
        return {};
    const QString style = QStringLiteral(R"(
        body { display: grid; place-items: center; box-sizing: border-box; min-height: 100vh; padding: %2px %3px }
        main { font-size: %1px; line-height: %4; text-align: center })")
                              .arg(fullScreenFontSize(text))
                              .arg(kFullScreenMargin.height())
                              .arg(kFullScreenMargin.width())
                              .arg(kFullScreenLeading);
    return page(style, text, "<main>" + text.toHtmlEscaped() + "</main>");
}

int TransPage::fullScreenFontSize(const QString& text)
{
    constexpr int kLargest = 160, kLargestOnManyLines = 56, kSmallest = 24;
    constexpr qsizetype kMoreThanFits = 400;
    // A little narrower than the page, which measures for itself.
    const QSizeF room = QSizeF(Metric::screenWidth - 8, Metric::screenHeight) - 2 * kFullScreenMargin;
    const auto largestOnOneLine = [&](const QString& line) {
        return int(room.width() * Type::row.size / std::max(1.0, measureText(line, Type::row).width()));
    };
    const QString shown = text.left(kMoreThanFits);
    if (const int size = largestOnOneLine(shown); size >= kLargestOnManyLines && !shown.contains('\n'))
        return std::min(size, kLargest);

    int size = kLargestOnManyLines;
    for (const QRegularExpressionMatch& word : kWordRun.globalMatch(shown))
        size = std::min(size, largestOnOneLine(word.captured()));
    while (size > kSmallest &&
           measureText(shown, {size, qCeil(size * kFullScreenLeading)}, room.width()).height() > room.height())
        size -= 4;
    return std::max(size, kSmallest);
}

QString TransPage::wordOfLink(const QString& link)
{
    if (!link.startsWith(kLinkPrefix))
        return {};
    // An abbreviation such as "U.S." keeps its last dot.
    static const QRegularExpression word(QStringLiteral(R"((?:[A-Za-z]\.){2,}(?!\w)|\w(?:.*\w)?)"),
                                         QRegularExpression::UseUnicodePropertiesOption);
    const QString run = Percent::decode(link.mid(kLinkPrefix.size())).value_or(QString());
    return word.match(run.normalized(QString::NormalizationForm_C)).captured().replace(u'’', u'\'');
}
