#include "wordbook/WordList.h"

void WordList::setGroups(WordGroups groups)
{
    groups_ = std::move(groups);
    searchword(search_);
}

void WordList::searchword(const QString& text)
{
    search_ = text;
    if (text.isEmpty()) {
        shown_ = groups_;
        return;
    }
    shown_.clear();
    for (const WordGroup& group : std::as_const(groups_)) {
        WordGroup found{group.key};
        std::ranges::copy_if(group.words, std::back_inserter(found.words),
                             [&](const WordEntry& entry) { return entry.word.startsWith(text, Qt::CaseInsensitive); });
        if (!found.words.isEmpty())
            shown_.append(std::move(found));
    }
}

QStringList WordList::shownWords() const
{
    QStringList words;
    for (const WordGroup& group : shown_)
        std::ranges::transform(group.words, std::back_inserter(words), &WordEntry::word);
    return words;
}

QList<WordEntry> WordList::allEntries() const
{
    QList<WordEntry> entries;
    for (const WordGroup& group : groups_)
        entries += group.words;
    return entries;
}
