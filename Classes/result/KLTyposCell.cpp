#include "result/KLTyposCell.h"

#include "result/KLSuggestCell.h"
#include "ui/Control.h"
#include "ui/Label.h"

namespace {

constexpr double cardWidth = Metric::screenWidth - 2 * Metric::cardMargin;
constexpr double textWidth = cardWidth - 2 * Metric::margin;
constexpr double lineHeight = 40;
constexpr std::size_t mostCandidates = 10;

} // namespace

KLTyposCell::KLTyposCell() : card_(contentView()->add())
{
    setBackgroundColor(Color::clear);
    card_->setBackgroundColor(Color::card);
    card_->setCornerRadius(Metric::cardRadius);
    card_->add<Label>(title, Type::row, Color::title)->setFrame(Metric::margin, 0, textWidth, lineHeight);
}

void KLTyposCell::setTypos(const std::vector<KLDictWord>& typos)
{
    for (View* row : std::exchange(rows_, {}))
        row->dispose();
    for (std::size_t i = 0; i < std::min(typos.size(), mostCandidates); ++i)
        rows_.append(addRow(typos[i], lineHeight * (i + 1)));
    card_->setFrame(Metric::cardMargin, Metric::cardMargin, cardWidth, lineHeight * (rows_.size() + 1));
}

View* KLTyposCell::addRow(const KLDictWord& typo, double top)
{
    auto* row = card_->add<Control>();
    row->setFrame(0, top, cardWidth, lineHeight);
    row->setAccessibleName(typo.word);
    row->addHairline(Qt::TopEdge, Color::separator, Metric::margin);
    row->onTap = [this, word = typo.word] { onWord(word); };
    row->onStateChanged = [row] { row->setBackgroundColor(row->isHighlighted() ? Color::pressed : Color::clear); };

    auto* word = row->add<Label>(typo.word, Type::meaning, Color::link);
    const double wordWidth = std::min(std::ceil(measureText(typo.word, Type::meaning).width()), textWidth);
    word->setFrame(Metric::margin, 0, wordWidth, lineHeight);
    if (const double room = textWidth - wordWidth - 10; room > 24) {
        auto* meaning = row->add<Label>(definitionOnOneLine(typo.trs), Type::caption, Color::quiet);
        meaning->setFrame(Metric::margin + textWidth - room, 1, room, lineHeight - 1);
    }
    return row;
}
