#include "books/page/PageSearch.h"

#include "books/markup/Markup.h"

namespace {

constexpr qsizetype kContextLength = 10;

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
        : keyword_(keyword), utf8_(keyword.toStdString()), section_(section), map_(map)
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
                enter(node.attribute(node.hasAttribute("md5") ? "id" : "roskid").section(' ', -1));
                if (!isInvisible(node))
                    visit(node);
            } else if (node.content().find(utf8_) != std::string_view::npos) {
                addHits(node.text());
            }
        }
    }

    void enter(const QString& originalId)
    {
        if (const Section* original = originalId.isEmpty() ? nullptr : map_.searchSectionOriginal(originalId))
            title_ = original->title;
    }

    void addHits(QStringView text)
    {
        for (qsizetype at = text.indexOf(keyword_); at >= 0; at = text.indexOf(keyword_, at + keyword_.size())) {
            results_.push_back({.beforeString = wholeCharacters(text.first(at).right(kContextLength)),
                                .keyWord = keyword_,
                                .afterString = wholeCharacters(text.mid(at + keyword_.size(), kContextLength)),
                                .chapterId = section_.parentId,
                                .sectionId = section_.id,
                                .order = int(results_.size()),
                                .title = title_});
        }
    }

    const QString keyword_;
    const std::string utf8_;
    const Section& section_;
    const PageMap& map_;
    QString title_;
    std::vector<BookSearchResult> results_;
};

} // namespace

std::vector<BookSearchResult> searchPage(const QByteArray& html, const QString& keyword, const Section& section,
                                         const PageMap& map)
{
    // Most pages need no parsing: a keyword stands in them as it is, unless it has a character that is written escaped.
    const bool literal = std::ranges::none_of(keyword, [](QChar c) { return QStringView(u"&<>\u00a0").contains(c); });
    if (keyword.isEmpty() || (literal && !html.contains(keyword.toUtf8())))
        return {};
    return Search(keyword, section, map).run(Markup::fromHtml(html).root().child("body"));
}
