#include "WordBookFixture.h"

#include "core/CookieJar.h"
#include "standin/protocols/LoginService.h"

WordBookFixture::WordBookFixture()
{
    // The address is built when it is asked for, so a test can still change wordsPerAnswer after
    // construction.
    book.configureWithDbFileName(
        "wordbookPro.db", [this] { return server.url(kSyncPath + "?requestNum=" + QString::number(wordsPerAnswer)); });
    settle();
}

bool WordBookFixture::add(const QString& word, const QString& definition, const QString& phonetic)
{
    return answerOf<bool>([&](auto done) { book.addWord(lifetime_, word, phonetic, definition, done); });
}

bool WordBookFixture::remove(const QString& word)
{
    return answerOf<bool>([&](auto done) { book.delWord(lifetime_, word, done); });
}

bool WordBookFixture::plan(const QStringList& joining, const QStringList& leaving)
{
    return answerOf<bool>([&](auto done) { book.changeReviewPlan(lifetime_, joining, leaving, done); });
}

bool WordBookFixture::remember(const QString& word)
{
    return answerOf<bool>([&](auto done) { book.setNextProgressForWord(lifetime_, word, done); });
}

WordGroups WordBookFixture::groups(const WordFilter& filter)
{
    return answerOf<WordGroups>([&](auto done) { book.wordListWithCategory(lifetime_, filter, done); });
}

QStringList WordBookFixture::words(const WordFilter& filter)
{
    QStringList words;
    // Keeps the order of the groups and of the words within them, which the tests compare.
    for (const WordGroup& group : groups(filter))
        std::ranges::transform(group.words, std::back_inserter(words), &WordEntry::word);
    return words;
}

QStringList WordBookFixture::due()
{
    QStringList words;
    for (const WordEntry& entry : answerOf<QList<WordEntry>>([&](auto done) { book.getNeedRemWords(lifetime_, done); }))
        words.append(entry.word);
    return words;
}

QString WordBookFixture::stageOf(const QString& word)
{
    // Reads the file instead of asking the wordbook. The query names no account, so the word
    // should have a single record.
    return file.value("SELECT PROGRESS FROM REMTABLE WHERE WORD = ?", {word}).toString();
}

bool WordBookFixture::hasUnsyncWords()
{
    return answerOf<bool>([&](auto done) { book.hasUnsyncWords(lifetime_, done); });
}

bool WordBookFixture::logIn(const QString& account)
{
    // The server must know the account and the jar must hold its cookies before a sync can
    // succeed. The result is the wordbook's own: whether another account's words could be merged.
    const auto cookies = server.with<standin::LoginService>([&](auto& login) {
        login.addAccount(account, "secret");
        return login.cookiesFor(account);
    });
    CookieJar::shared().setFromUrl(cookies, server.url("/"));
    return book.didLoginWithUser(account);
}

void WordBookFixture::startSync(bool merge)
{
    // Must come before the start, or endOfSync() could return the outcome of the run before.
    outcome_.reset();
    progress.clear();
    ASSERT_TRUE(book.startSyncWithDelegate(lifetime_, this, merge));
}

std::optional<SyncError> WordBookFixture::endOfSync()
{
    // Throws because a fatal gtest assertion needs a function that returns void, and without an
    // outcome there is nothing to return.
    if (!waitUntil([&] { return outcome_.has_value(); }))
        throw std::runtime_error("the sync never ended");
    EXPECT_FALSE(book.isSyncing());
    return *outcome_;
}

std::optional<SyncError> WordBookFixture::sync(bool merge)
{
    startSync(merge);
    return endOfSync();
}

QMap<QString, WordBookFixture::ServerWord> WordBookFixture::onServer(const QString& account)
{
    // The map is sorted by word, which lets tests compare its keys with a list.
    return server.with<standin::WordBookService>([&](auto& service) { return service.words(account); });
}

void WordBookFixture::putOnServer(const QString& account, const QString& word, std::optional<ServerWord> details)
{
    // Without details the word is deleted on the server.
    server.with<standin::WordBookService>([&](auto& service) { service.put(account, word, details); });
}
