#pragma once

#include "lookup/KLDictWord.h"
#include "settings/QueryLanguage.h"

#include <vector>

/// Everything that is known about one word: the built-in entry, the installed dictionaries and the server's answer.
class DictResult {
public:
    /// Stands among the dictionary ids for the section of spelling candidates.
    static inline const QString kTyposId = QStringLiteral("typos");

    DictResult() = default;
    /// What is known without a server. `offline` holds the entries of the installed dictionaries by id.
    DictResult(KLDictWord info, QueryLanguage language, const QJsonObject& offline = {},
               std::vector<KLDictWord> typos = {});

    /// The server's sections join the local ones and replace those of the same dictionary.
    void merge(QJsonObject answer);

    /// The word that was asked for, as the dictionary spells it; empty before the first lookup.
    const QString& word() const { return word_; }
    /// The head word and its phonetics.
    const KLDictWord& info() const { return info_; }
    const std::vector<KLDictWord>& typoWords() const { return typoWords_; }

    /// The sections in display order: exactly one main dictionary, the others, and maybe `typosId`.
    QStringList orderedKeys() const;
    QJsonValue model(const QString& id) const { return dictDatas_[id]; }
    /// Every source has been heard, and none knows the word.
    bool isNothingFound() const;
    /// False for a text that may be no word at all, since the dictionaries heard so far lack it.
    bool hasHeadWord() const;

private:
    bool hasEntries() const;
    void handleDictSimple(const QJsonValue& simple);
    void handleDictTypos(const QJsonValue& typos);
    void takeMainDictionary(QJsonObject& answer);

    QString word_;
    KLDictWord info_;
    QueryLanguage language_ = QueryLanguage::English;
    QString mainId_;
    QJsonObject dictDatas_;
    std::vector<KLDictWord> typoWords_;
    bool hasMainEntry_ = false;
    bool merged_ = false;
};
