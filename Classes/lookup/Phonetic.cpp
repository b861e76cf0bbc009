/*
 * Strips a phonetic to its signs and picks the first of a word's three that has any.
 */
#include "lookup/Phonetic.h"

QString Phonetic::bare(const QString& phonetic)
{
    // "英 [ˈæpl]" gives "ˈæpl"; without a pair of brackets the whole text is kept.
    const qsizetype open = phonetic.indexOf('[');
    const qsizetype close = phonetic.lastIndexOf(']');
    return (open >= 0 && close > open ? phonetic.sliced(open + 1, close - open - 1) : phonetic).simplified();
}

QString Phonetic::forWordBook(const KLDictWord& word)
{
    for (const QString& phonetic : {word.ukphone, word.usphone, word.phone}) {
        if (const QString signs = bare(phonetic); !signs.isEmpty())
            return signs;
    }
    return {};
}
