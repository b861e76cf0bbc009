#include "result/KLTyposCell.h"

#include "query/KLSuggestCell.h"
#include "ui/controls/Control.h"
#include "ui/controls/Label.h"

namespace {

constexpr double kCardWidth = Metric::screenWidth - 2 * Metric::cardMargin;
constexpr double kTextWidth = kCardWidth - 2 * Metric::margin;
constexpr double kLineHeight = 40;
constexpr std::size_t kMostCandidates = 10;

} // namespace

KLTyposCell::KLTyposCell() : card_(contentView()->add())
{
    setBackgroundColor(Color::clear);
    card_->setBackgroundColor(Color::card);
    card_->setCornerRadius(Metric::cardRadius);
    card_->add<Label>(kTitle, Type::row, Color::title)->setFrame(Metric::margin, 0, kTextWidth, kLineHeight);
}

void KLTyposCell::setTypos(const std::vector<KLDictWord>& typos)
{
    for (View* row : std::exchange(rows_, {}))
        row->dispose();
    for (std::size_t i = 0; i < std::min(typos.size(), kMostCandidates); ++i)
        rows_.append(addRow(typos[i], kLineHeight * (i + 1)));
    card_->setFrame(Metric::cardMargin, Metric::cardMargin, kCardWidth, kLineHeight * (rows_.size() + 1));
}

View* KLTyposCell::addRow(const KLDictWord& typo, double top)
{
    auto* row = card_->add<Control>();
    row->setFrame(0, top, kCardWidth, kLineHeight);
    row->setAccessibleName(typo.word);
    row->addHairline(Qt::TopEdge, Color::separator, Metric::margin);
    row->onTap = [this, word = typo.word] { onWord(word); };
    row->onStateChanged = [row] { row->setBackgroundColor(row->isHighlighted() ? Color::pressed : Color::clear); };

    auto* word = row->add<Label>(typo.word, Type::meaning, Color::link);
    const double wordWidth = std::min(std::ceil(measureText(typo.word, Type::meaning).width()), kTextWidth);
    word->setFrame(Metric::margin, 0, wordWidth, kLineHeight);
    if (const double room = kTextWidth - wordWidth - 10; room > 24) {
        auto* meaning = row->add<Label>(definitionOnOneLine(typo.trs), Type::caption, Color::quiet);
        meaning->setFrame(Metric::margin + kTextWidth - room, 1, room, kLineHeight - 1);
    }
    return row;
}
