/*
 * Gives the wordbook's tests one fixture that holds the server, the wordbook and a direct view of
 * its database. Tests call the helpers and read the members; the sync callbacks stay private and
 * pass their result on through outcome_.
 */
#pragma once

#include "KLWordBookManager/KLWordBook.h"
#include "core/Database.h"
#include "core/Paths.h"
#include "standin/protocols/WordBookService.h"
#include "testsupport/TestServer.h"

inline const QString kSyncPath = QStringLiteral("/wordbook/api");

/// The wordbook of this process, with every call waited for, and the stand-in as its server.
class WordBookFixture : public testing::Test, private KLWordBookSyncDelegate {
protected:
    using ServerWord = standin::WordBookService::Word;

    WordBookFixture();

    bool add(const QString& word, const QString& definition = "n.", const QString& phonetic = {});
    bool remove(const QString& word);
    bool plan(const QStringList& joining, const QStringList& leaving = {});
    bool remember(const QString& word);
    WordGroups groups(const WordFilter& filter = {});
    QStringList words(const WordFilter& filter = {});
    QStringList due();
    /// Empty without a review record.
    QString stageOf(const QString& word);

    bool hasUnsyncWords();
    bool logIn(const QString& account);
    void startSync(bool merge = false);
    /// Nothing for success.
    std::optional<SyncError> endOfSync();
    std::optional<SyncError> sync(bool merge = false);

    QMap<QString, ServerWord> onServer(const QString& account);
    void putOnServer(const QString& account, const QString& word, std::optional<ServerWord> details);

    TestServer server;
    // One object for the whole process, which the constructor points at this test's server.
    KLWordBook& book = KLWordBook::sharedInstance();
    // A connection of its own, so tests can see what was really written or hold a lock against the
    // wordbook.
    Database file{Paths::documents("wordbookPro.db"), {}, Database::Prepare()};
    // Enough for one page in most tests; a smaller number forces several.
    int wordsPerAnswer = 2000;
    QList<int> progress;

private:
    void wordBookSyncProcessing(int value) override { progress.append(value); }
    // Fills the outer optional and leaves the inner one empty. Assigning std::nullopt instead
    // would look like a run that has not ended.
    void wordBookSyncSecuss() override { outcome_.emplace(); }
    void wordBookSyncFailed(SyncError error) override { outcome_.emplace(error); }

    // Empty while a run is under way, holding an empty optional after success and an error after
    // failure.
    std::optional<std::optional<SyncError>> outcome_;
    // Declared last and so destroyed first, before the members that callbacks write to.
    Lifetime lifetime_;
};
