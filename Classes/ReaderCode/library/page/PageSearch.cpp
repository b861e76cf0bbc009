/*
 * Finds a keyword in the visible text of a page and returns the hits with their context and
 * section title. The raw bytes are checked for its words first, and the page is parsed only if all
 * of them may be there. The tree is then walked in document order, because a hit takes its title
 * from the section entered last before it.
 */
#include "books/page/PageSearch.h"

#include "books/markup/Markup.h"

#include <QRegularExpression>

namespace {

/// On each side of a hit: more than the rows of a list show.
constexpr qsizetype kContextLength = 100;
// Written to stand inside the brackets of a character class, hence the ranges.
constexpr QStringView kBlanks = u"\t-\r \u00A0\u2000-\u200A\u3000";

QStringList wordsOf(const QString& keyword)
{
    // A blank at either end of the keyword yields an empty word there, so " a" becomes "" and "a".
    static const QRegularExpression blanks(QString("[%1]+").arg(kBlanks));
    return keyword.split(blanks);
}

bool isInvisible(MarkupNode element)
{
    constexpr std::string_view kNames[] = {"script", "style", "svg", "math", "rp"};
    return std::ranges::count(kNames, element.name()) > 0 || element.hasAttribute("hidden");
}

/// Drops half of a character that a cut has split.
QString wholeCharacters(QStringView text)
{
    if (!text.isEmpty() && text.front().isLowSurrogate())
        text = text.sliced(1);
    if (!text.isEmpty() && text.back().isHighSurrogate())
        text.chop(1);
    return text.toString();
}

class Search {
public:
    Search(const QString& keyword, const Section& section, const PageMap& map)
        : keyword_(keyword), pattern_(searchPattern(keyword)), section_(section), map_(map)
    {
    }

    std::vector<BookSearchResult> run(MarkupNode body)
    {
        visit(body);
        return std::move(results_);
    }

private:
    void visit(MarkupNode parent)
    {
        for (MarkupNode node = parent.firstChild(); node; node = node.nextSibling()) {
            if (node.isElement()) {
                // Where several sections begin at one element, the last id counts: "s4 s5" gives
                // "s5". This comes before the visibility test, so a hidden element can still
                // change the title.
                enter(node.attribute(node.hasAttribute("md5") ? "id" : "roskid").section(' ', -1));
                if (!isInvisible(node))
                    visit(node);
            } else {
                addHits(node.text());
            }
        }
    }

    void enter(const QString& originalId)
    {
        // An element without an id, or with an unknown one, leaves the title as it was.
        if (const Section* original = originalId.isEmpty() ? nullptr : map_.searchSectionOriginal(originalId))
            title_ = original->title;
    }

    void addHits(const QString& text)
    {
        for (auto hits = pattern_.globalMatch(text); hits.hasNext();) {
            const QRegularExpressionMatch hit = hits.next();
            // The context ends with the text node, even if that gives fewer characters. `order`
            // counts from 0 through the page.
            results_.push_back(
                {.beforeString = wholeCharacters(QStringView(text).first(hit.capturedStart()).right(kContextLength)),
                 .keyWord = keyword_,
                 .afterString = wholeCharacters(QStringView(text).mid(hit.capturedEnd(), kContextLength)),
                 .chapterId = section_.parentId,
                 .sectionId = section_.id,
                 .order = int(results_.size()),
                 .title = title_});
        }
    }

    const QString keyword_;
    const QRegularExpression pattern_;
    const Section& section_;
    const PageMap& map_;
    QString title_;
    std::vector<BookSearchResult> results_;
};

} // namespace

QString searchPattern(const QString& keyword)
{
    QStringList words = wordsOf(keyword);
    for (QString& word : words)
        word = QRegularExpression::escape(word);
    // Any run of blanks matches any other, so "new york" also finds the words across a line break.
    // The conditions on both sides make the hit take in a whole run, even where the keyword begins
    // or ends with a blank.
    return words.join(QString("(?<=[^%1])[%1]+(?=[^%1])").arg(kBlanks));
}

std::vector<BookSearchResult> searchPage(const QByteArray& html, const QString& keyword, const Section& section,
                                         const PageMap& map)
{
    // Most pages need no parsing: a word stands in them as it is, unless it has a character that is written escaped.
    const auto mayStandIn = [&html](const QString& word) {
        return std::ranges::any_of(word, [](QChar c) { return QStringView(u"&<>").contains(c); }) ||
               html.contains(word.toUtf8());
    };
    // An empty pattern would match at every position.
    if (keyword.isEmpty() || !std::ranges::all_of(wordsOf(keyword), mayStandIn))
        return {};
    return Search(keyword, section, map).run(Markup::fromHtml(html).root().child("body"));
}
