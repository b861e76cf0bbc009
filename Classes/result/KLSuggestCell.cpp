#include "result/KLSuggestCell.h"

#include "KLWordBookManager/KLWordBook.h"
#include "ui/ImageView.h"
#include "ui/Label.h"

namespace {

constexpr double sideMargin = 13;
constexpr double gap = 8;
constexpr double narrowestDetail = 24;
/// Text is shaped before it is cut, however long it is.
constexpr int longestText = 120;

} // namespace

QString definitionOnOneLine(const QString& definition)
{
    return definition == "(null)" ? QString() : definition.left(longestText).replace("\\n", "  ").replace('\n', "  ");
}

KLSuggestCell::KLSuggestCell()
    : wordbookMark_(contentView()->add<ImageView>(Picture::named("dict_suggest_highlight"))),
      wikiIcon_(contentView()->add<ImageView>(Picture::icon("book_circle", 18, Color::secondary))),
      title_(contentView()->add<Label>()), detail_(contentView()->add<Label>(QString(), Type::detail, Color::secondary))
{
    setBackgroundColor(Color::page);
    wordbookMark_->setAccessibleName("已在单词本");
}

void KLSuggestCell::showWord(const QString& word, const QString& definition, bool isExactMatch)
{
    wordbookMark_->setHidden(!KLWordBook::sharedInstance().hasWord(word));
    wikiIcon_->setHidden(true);
    title_->setText(word.left(longestText).simplified());
    title_->setStyle(isExactMatch ? Type::input.bold() : Type::input);
    title_->setTextColor(Color::text);
    detail_->setText(definitionOnOneLine(definition));
    setNeedsLayout();
}

void KLSuggestCell::showWikiSearch(const QString& term)
{
    wordbookMark_->setHidden(true);
    wikiIcon_->setHidden(false);
    title_->setText("百科搜索");
    title_->setStyle(Type::row);
    title_->setTextColor(Color::danger);
    detail_->setText(QString("使用在线百科搜索“%1”").arg(term.left(longestText).simplified()));
    setNeedsLayout();
}

QString KLSuggestCell::accessibleValue() const
{
    return detail_->text();
}

QString KLSuggestCell::shownText() const
{
    return title_->text();
}

void KLSuggestCell::layoutSubviews()
{
    TableViewCell::layoutSubviews();
    double left = sideMargin;
    const double right = width() - sideMargin;
    if (!wikiIcon_->isHidden()) {
        wikiIcon_->setFrame(left, 0, wikiIcon_->picture().size().width(), height());
        left = wikiIcon_->frame().right() + 5;
    }
    const double titleWidth = std::ceil(measureText(title_->text(), title_->style()).width());
    title_->setFrame(left, 0, std::min(titleWidth, right - left), height());

    // Two points lower, the smaller text stands on the title's baseline.
    left = title_->frame().right() + gap;
    detail_->setHidden(right - left < narrowestDetail);
    detail_->setFrame(left, 2, std::max(0.0, right - left), height() - 2);
}
