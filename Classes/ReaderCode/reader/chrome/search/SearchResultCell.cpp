/*
 * Shows one search hit on two lines with as much of the text around it as they hold. show()
 * applies skin and face, then longestExcerpt() measures candidates from excerpt() for the longest
 * that is not cut. The measuring has to use the label's own style, width and number of lines, or
 * the chosen text would not fit.
 */
#include "readerchrome/search/SearchResultCell.h"

#include "readerchrome/skin/NRFontManager.h"
#include "readerchrome/skin/NRSkinManager.h"
#include "ui/controls/Label.h"
#include "ui/view/TextBlock.h"

#include <QTextBoundaryFinder>

#include <ranges>

namespace {

constexpr int kLines = 2;
constexpr double kTextWidth = Metric::screenWidth - 2 * SkinnedCell::kMargin;

/// The hit with `context` characters around it, and the rest of the words that these begin or end in.
QString excerpt(const BookSearchResult& hit, qsizetype context)
{
    const QString text = hit.beforeString + hit.keyWord + hit.afterString;
    // Half the context goes before the hit, and what one side lacks the other takes. With 10
    // characters before, 4 after and a context of 12, clamp(6, 8, 10) gives 8 before and 4 after.
    // A context above 14 would put the lower bound over the upper one.
    const qsizetype before = std::clamp(context / 2, context - hit.afterString.size(), hit.beforeString.size());
    QTextBoundaryFinder words(QTextBoundaryFinder::Word, text);
    const auto wholeWord = [&words](qsizetype place, auto toBoundary) {
        words.setPosition(place);
        return words.isAtBoundary() ? place : (words.*toBoundary)();
    };
    const qsizetype start = wholeWord(hit.beforeString.size() - before, &QTextBoundaryFinder::toPreviousBoundary);
    const qsizetype end =
        wholeWord(text.size() - hit.afterString.size() + context - before, &QTextBoundaryFinder::toNextBoundary);
    // The line ends of a page's source are blanks on the page.
    return "..." + text.sliced(start, end - start).simplified() + "...";
}

/// With as much around the hit as there is room for.
QString longestExcerpt(const BookSearchResult& hit, TextStyle style)
{
    const auto fits = [&](qsizetype context) {
        return !TextBlock(excerpt(hit, context), style, kTextWidth, kLines).isCut();
    };
    // Both ends of the excerpt only move outwards as the context grows, so a binary search will
    // do. The contexts start at 1, so the number that fit is also the largest that fits, and 0 if
    // none does.
    const auto contexts = std::views::iota(qsizetype(1), hit.beforeString.size() + hit.afterString.size() + 1);
    return excerpt(hit, std::ranges::partition_point(contexts, fits) - contexts.begin());
}

} // namespace

SearchResultCell::SearchResultCell()
    : SkinnedCell("imageKdbkCategoryCellBottomLine"), result_(contentView()->add<Label>(QString(), Type::meaning))
{
    result_->setNumberOfLines(kLines);
}

void SearchResultCell::show(const BookSearchResult& hit)
{
    applySkin();
    const TextStyle style = NRFontManager::sharedManager().inCurrentFace(Type::meaning);
    result_->setStyle(style);
    result_->setText(longestExcerpt(hit, style));
    result_->setTextColor(skinColor("colorKdbkCategoryCellTitle"));
}

void SearchResultCell::layoutSubviews()
{
    SkinnedCell::layoutSubviews();
    result_->setFrame(bounds().adjusted(kMargin, 0, -kMargin, 0));
}
