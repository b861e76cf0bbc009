#pragma once

#include "parser/DictPack.h"
#include "parser/WordIndex.h"

#include <QJsonArray>
#include <QJsonObject>

namespace standin {

/// What the stand-in knows about English and Chinese words: the built-in dictionary, and the packs that the build
/// made. The shapes are those of docs/dictionary-entries.md.
class Lexicon {
public:
    Lexicon();

    static QString packPath(const QString& file);

    /// The word's readings; empty when it is not known.
    QJsonArray entries(const QString& word) const;
    /// Empty when that dictionary does not hold the word.
    QJsonObject fromPack(const QString& name, const QString& word);

    /// The commonest words that begin with `prefix` and are longer, each with its first meanings.
    QJsonArray continuations(const QString& prefix, int count) const;
    /// Spelling candidates.
    QJsonArray lookAlikes(const QString& word) const;
    /// Several words, most of which are known.
    bool isSentence(const QString& text) const;

private:
    QJsonObject pairOf(WordIndex::Id id) const;

    WordIndex index_;
    std::map<QString, DictPack> packs_;
};

/// Every gloss of an entry, in order.
QStringList glossesOf(const QJsonValue& entry);

} // namespace standin
