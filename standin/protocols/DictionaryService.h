#pragma once

#include "standin/StandIn.h"

namespace standin {

class Lexicon;

/// Answers lookups at /jsonapi, with the pictures that they name, and those of lessons at /jsonresult.
class DictionaryService {
public:
    explicit DictionaryService(StandIn& server);
    ~DictionaryService();

private:
    Lexicon& lexicon();
    QJsonObject lookUp(const Request& request);
    QJsonObject phraseAt(const QString& sentence, qsizetype position);
    QJsonObject translation(const QString& sentence);
    QJsonObject dictionary(const QString& id, const QJsonArray& entries, const QString& origin);
    QJsonObject encyclopediaEntry(const QJsonObject& entry, const QString& origin);
    QJsonObject relatedEntries(const QString& term);

    StandIn& server_;
    /// Opened by the first lookup.
    std::unique_ptr<Lexicon> lexicon_;
};

} // namespace standin
