#include "wordbook/WordSelection.h"

void WordSelection::toggle(const QString& word)
{
    if (!flipped_.remove(word))
        flipped_.insert(word, ++flips_);
}

void WordSelection::tickAll(const QStringList& words)
{
    for (const QString& word : words) {
        if (!isTicked(word))
            toggle(word);
    }
    tickedAll_ = true;
}

QStringList WordSelection::flipped(bool ticked) const
{
    QMap<int, QString> inOrder;
    for (const auto& [word, place] : flipped_.asKeyValueRange()) {
        if (isTicked(word) == ticked)
            inOrder.insert(place, word);
    }
    return inOrder.values();
}
