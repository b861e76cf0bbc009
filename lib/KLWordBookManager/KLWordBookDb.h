#pragma once

#include "KLWordBookManager/KLSyncAction.h"
#include "KLWordBookManager/WordBookAccounts.h"
#include "KLWordBookManager/WordEntry.h"
#include "core/Database.h"

#include <QSet>

/// The wordbook's file, and the words and tags in it. Usable on any thread; every change is all or nothing.
///
/// A word's OP is 'add' or 'remove' while the server has not heard of the change, and empty when it is in step. A word
/// that is deleted before the server has heard of it leaves no trace; ONSERVER lists the unsent additions for which
/// that would be wrong, because the server may hold the word all the same.
class KLWordBookDb {
public:
    explicit KLWordBookDb(const QString& fileName);

    Database& database() { return database_; }

    /// Replaces the word if it is there, so that it counts as added now.
    bool addWord(const WordBookUsers& users, const QString& word, const QString& phonetic, const QString& definition);
    /// With their tags and review records.
    bool deleteWords(const WordBookUsers& users, const QStringList& words);
    /// Every word on show, in stored form.
    QSet<QString> storedWords(const WordBookUsers& users);

    QStringList getAllTags(const WordBookUsers& users);
    int getWordsNumWithTag(const WordBookUsers& users, const QString& tag);
    WordGroups getWords(const WordBookUsers& users, const WordFilter& filter, std::optional<int> limit = {});

    bool hasUnSyncedWordsForUser(const QString& account);
    int getNumOfSyncedWordForUser(const QString& account);

    /// Gives `to` the words and review records of `from` that it lacks, as unsent additions. Anonymous ones move; an
    /// account keeps its own.
    bool carryWordsFromUser(const QString& from, const QString& to);

    SyncTimestamps timestamps(const QString& account);
    /// On disk when it answers true.
    bool setTimestamps(const QString& account, const SyncTimestamps& timestamps);

private:
    void deleteWord(const WordBookUsers& users, const QString& stored);

    Database database_;
};
