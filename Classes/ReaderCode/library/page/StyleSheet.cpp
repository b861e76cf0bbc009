/*
 * Rewrites a style sheet so that its rules reach only one block of a shared page. Comments are
 * stripped and the text is fitted to the narrow page; addRules then cuts it into statements, puts
 * the block's id before the selectors and descends into media and supports groups. Addresses go
 * through the caller's LinkMover, and those of imported sheets are collected apart from the rules.
 * The scanners step over escapes and strings as units but know nothing of comments, so
 * withoutComments has to run before them.
 */
#include "books/page/StyleSheet.h"

#include "books/markup/Replaced.h"
#include "books/page/NarrowPage.h"

namespace {

constexpr auto kIgnoreCase = QRegularExpression::CaseInsensitiveOption;
// Bounds the recursion of addRules, whose depth the sheet decides. Groups at depths 0 to 7 are
// opened, and one nested deeper is dropped with all that it holds.
constexpr int kDeepestGroup = 8;

/// The last index of the escape or string that begins at `at`; `at` itself for any other character.
qsizetype endOfLiteral(QStringView css, qsizetype at)
{
    const QChar first = css[at];
    if (first == '\\')
        return std::min(at + 1, css.size() - 1);
    if (first != '"' && first != '\'')
        return at;
    // A backslash takes the next character with it, so an escaped quote does not end the string. A
    // line break does end it, which keeps a forgotten quote from swallowing the rest of the sheet.
    for (++at; at < css.size() && css[at] != first && css[at] != '\n'; ++at)
        at += css[at] == '\\';
    return std::min(at, css.size() - 1);
}

/// The index of the first of `stops` outside strings and brackets; the size when there is none.
qsizetype findOutside(QStringView css, QStringView stops)
{
    int depth = 0;
    // The stop is looked for before the depth changes, so an opening brace can itself be a stop.
    // In "a:is(b, c), d" the comma inside the brackets is passed over and the second one is found.
    // A closing bracket at depth 0 that is no stop is ignored.
    for (qsizetype at = 0; at < css.size(); at = endOfLiteral(css, at) + 1) {
        const QChar character = css[at];
        if (depth == 0 && stops.contains(character))
            return at;
        if (character == '{' || character == '(' || character == '[')
            ++depth;
        else if (depth > 0 && (character == '}' || character == ')' || character == ']'))
            --depth;
    }
    return css.size();
}

/// Takes what stands before the first of `stops` off the front of `css`, and the stop with it.
QStringView takeUntil(QStringView& css, QStringView stops, QChar* stop = nullptr)
{
    const qsizetype end = findOutside(css, stops);
    const QStringView taken = css.first(end);
    if (stop)
        *stop = end < css.size() ? css[end] : QChar();
    // The stop goes too, so each call shortens a view that is not empty, and the loops around it
    // come to an end. Without a stop the view becomes empty.
    css = css.mid(end + 1);
    return taken.trimmed();
}

QString withoutComments(QStringView css)
{
    QString result;
    while (!css.isEmpty()) {
        // Strings and escapes are copied whole, so a comment mark inside a string stays. A comment
        // without an end takes the rest of the sheet with it.
        qsizetype length = endOfLiteral(css, 0) + 1;
        if (css.startsWith(u"/*")) {
            const qsizetype end = css.indexOf(u"*/", 2);
            length = end < 0 ? css.size() : end + 2;
        } else {
            result += css.first(length);
        }
        css = css.sliced(length);
    }
    return result.remove("<!--").remove("-->");
}

QString idSelector(const QString& id)
{
    QString selector = "#";
    for (const QChar character : id) {
        // A digit or a hyphen may not simply open an id selector, so it is escaped there: the id
        // "1a" becomes "#\000031 a". The blank ends the escape and is not part of the name.
        const bool plain = character.isLetter() || character.unicode() >= 0x80 || character == '_' ||
                           (selector.size() > 1 && (character.isDigit() || character == '-'));
        selector += plain ? QString(character) : QString("\\%1").arg(character.unicode(), 6, 16, QChar('0')) + ' ';
    }
    return selector;
}

QString scopeSelectors(QStringView selectors, const StyleSheet::Block& block)
{
    // Recognises html, :root and body at the front of a selector, with the classes that follow.
    // The lookaheads keep longer names such as body-text out.
    static const QRegularExpression page(
        R"(^(?:(?:html|:root)(?![\w-])(?:\s*>?\s*body(?![\w-]))?|body(?![\w-]))((?:\.[\w-]+)*+))", kIgnoreCase);
    const QString id = idSelector(block.id);
    QStringList scoped;
    while (!selectors.isEmpty()) {
        const QString selector = takeUntil(selectors, u",").toString();
        const QRegularExpressionMatch match = page.match(selector);
        // A class that the page lacks stays in the selector, which then matches nothing.
        QStringList classes = match.captured(1).split('.');
        // For the id b1 and the class dark, "body.dark p" becomes "#b1 p" and "body.x p" becomes
        // "#b1.x p", while a plain "p" becomes "#b1 p". The empty name that split() leaves before
        // the first dot is kept, since join() needs it to put that dot back.
        classes.removeIf([&](const QString& name) { return !name.isEmpty() && block.classes.contains(name); });
        scoped.append(
            id + (match.hasMatch() ? classes.join('.') + selector.sliced(match.capturedLength()) : ' ' + selector));
    }
    return scoped.join(", ");
}

void addRules(StyleSheet::Scoped& sheet, QStringView css, const StyleSheet::Block& block, const LinkMover& move,
              int depth)
{
    static const QRegularExpression import(R"(^@import\s*+(?:url\(\s*+)?["']?([^"')]+))", kIgnoreCase);
    static const QRegularExpression group(R"(^@(media|supports)\b)", kIgnoreCase);
    static const QRegularExpression unscoped(R"(^@(font-face|counter-style|(-\w+-)?keyframes)\b)", kIgnoreCase);
    while (!css.isEmpty()) {
        QChar stop;
        const QString prelude = takeUntil(css, u"{;}", &stop).toString();
        // Without an opening brace there is no body to read: this is a statement such as an
        // import, a stray closing brace, or the end of the text.
        if (stop != '{') {
            if (const auto address = move(import.match(prelude).captured(1)))
                sheet.imports.append(*address);
            continue;
        }
        const QStringView body = takeUntil(css, u"}");
        if (depth < kDeepestGroup && group.match(prelude).hasMatch()) {
            sheet.rules += prelude + " {\n";
            addRules(sheet, body, block, move, depth + 1);
            // Other at-rules with a body, such as @page, match neither branch and are left out.
            // Font faces, counter styles and keyframes keep their prelude, because it names no
            // element that could be put under the block.
            sheet.rules += "}\n";
        } else if (!prelude.startsWith('@') || unscoped.match(prelude).hasMatch()) {
            sheet.rules += (prelude.startsWith('@') ? prelude : scopeSelectors(prelude, block)) + " { " +
                           StyleSheet::moveUrls(body.toString(), move) + " }\n";
        }
    }
}

} // namespace

StyleSheet::Scoped StyleSheet::scope(const QString& css, const Block& block, const LinkMover& move)
{
    Scoped sheet;
    addRules(sheet, NarrowPage::fit(withoutComments(css)), block, move, 0);
    // A string that holds the end tag of a style element would close the element around the rules.
    // The escape means the same character within a CSS string.
    sheet.rules.replace('<', "\\3c ");
    return sheet;
}

QString StyleSheet::moveUrls(const QString& css, const LinkMover& move)
{
    // The branch reset gives the address the same group number whether it stands in double quotes,
    // in single quotes or in none.
    static const QRegularExpression url(R"re(url\(\s*+(?|"([^"]*+)"|'([^']*+)'|([^()"']*+))\s*+\))re", kIgnoreCase);
    return replaced(css, url, [&](const QRegularExpressionMatch& match) {
        auto address = move(match.captured(1));
        // The result is put in double quotes whatever the source had, so a double quote in the
        // address must be encoded.
        return address ? "url(\"" + address->replace('"', "%22") + "\")" : "none";
    });
}
