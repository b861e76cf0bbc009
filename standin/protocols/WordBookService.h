#pragma once

#include "standin/StandIn.h"

namespace standin {

/// Keeps each account's wordbook at /wordbook/api.
///
/// Every change of a word gets the account's next number, which serves as both timestamps. A device is told of the
/// words changed since the number that it names, and may commit only when there are none.
class WordBookService {
public:
    struct Word {
        QString phonetic;
        QString trans;
        /// Each preceded by ";".
        QString tags;
        /// Seconds since 1970, as is `reviewed`.
        qint64 added = 0;
        QString progress = "-1";
        qint64 reviewed = 0;
    };

    explicit WordBookService(StandIn& server);

    /// How many words an account may hold.
    qsizetype capacity = 100'000;

    QMap<QString, Word> words(const QString& account) const { return books_.value(account).words; }
    /// Changes a word as another client would; nothing deletes it.
    void put(const QString& account, const QString& word, std::optional<Word> details);

private:
    struct Book {
        QMap<QString, Word> words;
        /// The number of each word's last change, deleted words included.
        QHash<QString, qint64> changes;
        qint64 lastChange = 0;
    };
    struct Action;
    struct Call;

    static std::optional<Call> read(const QString& xml);
    static Reply update(const Book& book, qint64 since, qsizetype limit);
    Reply answer(const Request& request, const QString& account);
    Reply commit(const QString& account, const Call& call);

    QHash<QString, Book> books_;
};

} // namespace standin
