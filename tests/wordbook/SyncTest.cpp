#include "WordBookFixture.h"

#include "core/CookieJar.h"
#include "core/NotificationCenter.h"
#include "standin/protocols/LoginService.h"

using standin::Fault;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// A run's outcome is an optional error, so an empty one compares equal to this.
constexpr std::nullopt_t kSuccess = std::nullopt;

class Sync : public WordBookFixture {
protected:
    /// Starts a sync and returns while the server, which has acted on the first request, holds its answer back.
    void startHeldSync()
    {
        // Earlier requests must be forgotten first, or the wait below would be satisfied by one of
        // them.
        server.forgetRequests();
        server.fail(kSyncPath, Fault::Held);
        startSync();
        ASSERT_TRUE(server.waitForRequests(kSyncPath));
    }

    // Replaces the server's answers by a script that gets the number of the request, counted from
    // 0. The count runs on across syncs until answerWith() is called again.
    void answerWith(std::function<QByteArray(int request)> script)
    {
        // The counter is shared so that copies of the handler go on with the same number.
        server.route(kSyncPath, [script, count = std::make_shared<int>()](const auto&) {
            return standin::Reply::xml(script((*count)++));
        });
    }
};

} // namespace

TEST_F(Sync, FetchesInPagesThenCommits)
{
    wordsPerAnswer = 100;
    for (int number = 0; number < 250; ++number)
        putOnServer("ann", "word" + QString::number(number), ServerWord{.tags = number < 3 ? ";it's;b" : ""});
    // A second version of word0, at stage 4 and last reviewed in 1970, so it is due at once. It
    // repeats the tag because it replaces the first version.
    putOnServer("ann", "word0", ServerWord{"[w]", "n. 词", ";it's", 86400, "4", 1});
    // Contains what could break the request: the end mark of a CDATA section, markup, a percent
    // sign and quotes.
    const QString awkward = "a]]>b & <c> 100% 'd'";
    add(awkward, "one\\ntwo\x01]]>", "ə");
    logIn("ann");

    ASSERT_EQ(sync(), kSuccess);
    EXPECT_THAT(progress, ElementsAre(10, 100, 150, 200, 220, 240, 260, 1000));
    EXPECT_EQ(words().size(), 251);
    EXPECT_EQ(book.lastSyncNum(), 251);
    EXPECT_FALSE(hasUnsyncWords());
    EXPECT_EQ(onServer("ann")[awkward].phonetic, "[ə]");
    // The two characters \n arrive as a space and a real line break. The control character is
    // dropped, as XML 1.0 does not allow it.
    EXPECT_EQ(onServer("ann")[awkward].trans, "one \ntwo]]>");
    EXPECT_THAT(words({.tag = "it's"}), ElementsAre("word0", "word1", "word2"));
    EXPECT_THAT(due(), ElementsAre("word0"));
    const auto first =
        answerOf<KLWordBook::Preload>([&](auto done) { book.preloadWordListWithCategory(Owner::app(), {}, done); });
    EXPECT_EQ(first.total, 251);
    // The preload reports the full number of words but hands over just the first 50.
    EXPECT_EQ(first.groups[0].words.size() + first.groups[1].words.size(), 50);

    server.forgetRequests();
    ASSERT_EQ(sync(), kSuccess);
    ASSERT_EQ(server.requests().size(), 1);
    // With nothing new on either side, one request is enough. Its timestamp matches 250 words, the
    // second version of word0 and the committed word: 252 changes.
    EXPECT_TRUE(server.requests()[0].form("data").contains("update</operation><maxLocalTimestamp>252<"));
}

TEST_F(Sync, NoFaultOfTheServerLosesAnything)
{
    logIn("ann");
    add("start");
    ASSERT_EQ(sync(), kSuccess);
    // Names the word that the next round will delete. Each round thus has an addition and a
    // deletion to send, and the expected list is what was added for good plus this one word.
    QString doomed = "start";
    QStringList expected;
    for (const Fault fault : {Fault::Slow, Fault::Trickling, Fault::Broken, Fault::Empty, Fault::Nonsense,
                              Fault::ServerError, Fault::Refusing, Fault::Dropping, Fault::Hanging}) {
        // Without news on the server the fault strikes a commit that it accepts; with news, one that it turns down.
        for (const bool news : {false, true}) {
            const QString name = QString::number(int(fault)) + (news ? "n" : "");
            SCOPED_TRACE(name.toStdString());
            add("mine" + name);
            add("doomed" + name);
            remove(std::exchange(doomed, "doomed" + name));
            expected.append("mine" + name);
            const QStringList before = words();
            if (news) {
                putOnServer("ann", "theirs" + name, ServerWord());
                expected.append("theirs" + name);
            }

            server.forgetRequests();
            server.fail(kSyncPath, fault, {.delay = std::chrono::milliseconds(40)});
            startSync();
            // A hanging server gives no answer to end the run, so a logout does. Waiting for the
            // request makes sure that it strikes a run under way.
            if (fault == Fault::Hanging) {
                ASSERT_TRUE(server.waitForRequests(kSyncPath));
                book.didLogout();
                logIn("ann");
            }
            if (fault == Fault::Slow || fault == Fault::Trickling) {
                EXPECT_EQ(endOfSync(), kSuccess);
            } else {
                EXPECT_NE(endOfSync(), kSuccess);
                // A failed run must leave the visible list as it was, without "theirs" even if
                // that had arrived, and must keep the local changes marked as unsent.
                EXPECT_EQ(words(), before);
                EXPECT_TRUE(hasUnsyncWords());
            }

            server.heal();
            ASSERT_EQ(sync(), kSuccess);
            EXPECT_THAT(words(), testing::UnorderedElementsAreArray(expected + QStringList{doomed}));
            EXPECT_THAT(onServer("ann").keys(), testing::UnorderedElementsAreArray(words()));
        }
    }
}

TEST_F(Sync, RefusalsEndTheRunBeforeTheyAreAnnounced)
{
    QList<bool> syncingWhenAnnounced;
    // Whoever hears of the failure must be able to start a new sync at once, so the run has to be
    // over by then.
    NotificationCenter::observe(Owner::app(), WordBookNotification::kSyncFailed,
                                [&] { syncingWhenAnnounced.append(book.isSyncing()); });
    add("word");
    EXPECT_EQ(sync(), SyncError::LoginNeeded);
    logIn("ann");
    server.with<standin::WordBookService>([](auto& service) { service.capacity = 0; });
    EXPECT_EQ(sync(), SyncError::ServerFull);
    server.with<standin::LoginService>([](auto& login) { login.expireSessions(); });
    EXPECT_EQ(sync(), SyncError::LoginNeeded);
    // Two that would never end by themselves.
    for (const QByteArray code : {"3", "5"}) {
        answerWith([code](int) { return "<r><operation/><errcode>" + code + "</errcode></r>"; });
        EXPECT_EQ(sync(), SyncError::Server);
    }
    EXPECT_EQ(progress.last(), 0);
    // The file stays the same and just the address is empty, so the unsent word is still there
    // below.
    book.configureWithDbFileName("wordbookPro.db", [] { return QUrl(); });
    EXPECT_EQ(sync(), SyncError::NotConfigured);

    // One entry for each of the six failed runs above.
    EXPECT_EQ(syncingWhenAnnounced, QList<bool>(6, false));
    EXPECT_TRUE(hasUnsyncWords());
    EXPECT_EQ(book.lastSyncTime(), 0);
}

TEST_F(Sync, AServerThatAlwaysHasMoreIsGivenUpOn)
{
    logIn("ann");
    // Each answer brings a new word and a higher timestamp, so the run looks as if it were getting
    // on. Short answers test a limit on the number of requests, answers of a million characters
    // one that takes effect much sooner.
    for (const int length : {1, 1'000'000}) {
        server.forgetRequests();
        answerWith([length](int request) {
            return QString("<response><errcode>3</errcode><operation>update</operation>"
                           "<maxServerTimestamp>%1</maxServerTimestamp><maxRemServerTimestamp>1</maxRemServerTimestamp>"
                           R"(<actionlist><action type="add"><word>%1</word><wordInfo><trans>%2</trans>)"
                           "<addtime>1</addtime></wordInfo></action></actionlist></response>")
                .arg(QString::number(request + 1), QString(length, 'x'))
                .toUtf8();
        });
        EXPECT_EQ(sync(), SyncError::Server);
        EXPECT_THAT(server.requests(kSyncPath).size(),
                    testing::AllOf(testing::Gt(20), testing::Lt(length > 1 ? 100 : 1000)));
    }
    answerWith([](int) { return "<response><errcode>0</errcode><operation>update</operation></response>"; });
    EXPECT_EQ(sync(), kSuccess);
    // What the abandoned runs had received does not appear once a later run succeeds.
    EXPECT_THAT(words(), IsEmpty());
}

TEST_F(Sync, WhatChangesDuringARunIsSentByTheNext)
{
    logIn("ann");
    add("readded");
    ASSERT_EQ(sync(), kSuccess);
    remove("readded");
    for (const char* word : {"deleted", "edited", "reviewed"})
        add(word, "old");
    plan({"reviewed"});

    startHeldSync();
    // A second run is refused while one is under way.
    EXPECT_FALSE(book.startSync());
    add("readded");
    remove("deleted");
    add("edited", "new");
    remember("reviewed");
    server.release();
    // The held answer confirms what was sent before these changes. Taking it as confirmation of
    // the later ones would leave them unsent, and the next sync would not correct the server.
    ASSERT_EQ(endOfSync(), kSuccess);
    ASSERT_EQ(sync(), kSuccess);

    EXPECT_THAT(words(), ElementsAre("edited", "readded", "reviewed"));
    EXPECT_EQ(onServer("ann").keys(), words());
    EXPECT_EQ(onServer("ann")["edited"].trans, "new");
    EXPECT_EQ(onServer("ann")["reviewed"].progress, "2");
}

TEST_F(Sync, NewsFromTheServerDoNotUndoLaterChangesHere)
{
    logIn("ann");
    for (const char* word : {"deleted", "readded", "reviewed"})
        add(word);
    plan({"reviewed"});
    ASSERT_EQ(sync(), kSuccess);
    // Each piece of news contradicts a change made below: a new text for a word about to be
    // deleted, a deletion of one about to be added, and a higher stage with an older review time.
    putOnServer("ann", "deleted", ServerWord{.trans = "theirs"});
    putOnServer("ann", "readded", std::nullopt);
    putOnServer("ann", "reviewed", ServerWord{.progress = "7", .reviewed = 1});

    startHeldSync();
    remove("deleted");
    add("readded");
    remember("reviewed");
    server.release();
    // The second pass shows that the local changes reached the server and do not come back
    // reversed.
    for (int run = 0; run < 2; ++run) {
        ASSERT_EQ(run == 0 ? endOfSync() : sync(), kSuccess);
        EXPECT_THAT(words(), ElementsAre("readded", "reviewed"));
        EXPECT_EQ(stageOf("reviewed"), "2");
    }
    EXPECT_EQ(onServer("ann").keys(), words());
}

TEST_F(Sync, OnlyAWordThatTheServerNeverSawIsDeletedWithoutTrace)
{
    logIn("ann");
    add("known");
    ASSERT_EQ(sync(), kSuccess);
    add("fleeting");
    remove("fleeting");
    // The server has nothing to forget here, so no deletion is left waiting.
    EXPECT_FALSE(hasUnsyncWords());

    // Adding a known word again must not make it count as unknown to the server, or its deletion
    // would not be sent.
    add("known");
    remove("known");
    ASSERT_EQ(sync(), kSuccess);
    EXPECT_THAT(onServer("ann").keys(), IsEmpty());
    // Once the server has accepted the deletion, its row goes too.
    EXPECT_EQ(file.value("SELECT count(*) FROM WORDBOOK"), 0);
}

TEST_F(Sync, AChangeOfAccountAbandonsTheRun)
{
    putOnServer("ann", "hers", ServerWord());
    putOnServer("bob", "his", ServerWord());
    logIn("ann");
    startHeldSync();
    book.didLogout();
    logIn("bob");
    // Ann's answer arrives when bob is already logged in. Her word must reach neither his list nor
    // his account on the server.
    server.release();
    EXPECT_EQ(endOfSync(), SyncError::Abandoned);

    ASSERT_EQ(sync(), kSuccess);
    EXPECT_THAT(words(), ElementsAre("his"));
    EXPECT_THAT(onServer("bob").keys(), ElementsAre("his"));
}

TEST_F(Sync, WhatAFailedRunReceivedStaysWithItsAccount)
{
    // The answers go round in threes: a page with "hers" that promises more, an empty body that
    // fails, and an ending without words. Ann's first run takes 0 and 1, bob's takes 2, ann's
    // second takes 3 and 4, and her last takes 5. That last answer has no words, so "hers" must
    // come from what a failed run had kept for her.
    answerWith([](int request) -> QByteArray {
        if (request % 3 == 0)
            return R"(<r><operation/><errcode>3</errcode>
                      <actionlist><action type="add"><word>hers</word><addtime>1</addtime></action></actionlist></r>)";
        return request % 3 == 1 ? "" : "<r><operation/></r>";
    });
    logIn("ann");
    EXPECT_EQ(sync(), SyncError::Xml);
    logIn("bob");
    ASSERT_EQ(sync(), kSuccess);
    EXPECT_THAT(words(), IsEmpty());

    logIn("ann");
    EXPECT_EQ(sync(), SyncError::Xml);
    EXPECT_THAT(words(), IsEmpty());
    ASSERT_EQ(sync(), kSuccess);
    EXPECT_THAT(words(), ElementsAre("hers"));
}

TEST_F(Sync, AnonymousWordsJoinTheAccountAndThePreviousOnesOnlyIfAsked)
{
    putOnServer("ann", "hers", ServerWord{.tags = ";exam", .progress = "3", .reviewed = 1});
    logIn("ann");
    ASSERT_EQ(sync(), kSuccess);
    book.didLogout();
    add("anonymous");

    EXPECT_TRUE(logIn("bob"));
    // Merging copies ann's word with its review stage but not her tag. The anonymous word comes
    // along without being asked for.
    ASSERT_EQ(sync(true), kSuccess);
    EXPECT_FALSE(book.needMergeUser());
    EXPECT_THAT(onServer("bob").keys(), ElementsAre("anonymous", "hers"));
    EXPECT_EQ(onServer("bob")["hers"].progress, "3");
    EXPECT_THAT(words({.tag = "exam"}), IsEmpty()) << "the tag is Ann's";

    book.didLogout();
    EXPECT_TRUE(logIn("cid"));
    ASSERT_EQ(sync(false), kSuccess);
    // The anonymous word belongs to bob by now, so nothing is left to join cid unasked.
    EXPECT_THAT(words(), IsEmpty());
    logIn("ann");
    EXPECT_THAT(words(), ElementsAre("hers"));
}

TEST_F(Sync, AnAnonymousWordReplacesTheAccountsUnsentDeletion)
{
    logIn("ann");
    add("word");
    ASSERT_EQ(sync(), kSuccess);
    remove("word");
    // Makes bob the last account, so that the word is added anonymously while ann's deletion is
    // still unsent.
    logIn("bob");
    book.didLogout();
    add("word", "again");

    logIn("ann");
    ASSERT_EQ(sync(), kSuccess);
    EXPECT_THAT(words(), ElementsAre("word"));
    EXPECT_EQ(onServer("ann")["word"].trans, "again");
}

TEST_F(Sync, WordsComeBackAfterALoggedOutDeletionOrTheLossOfTheFile)
{
    logIn("ann");
    add("one");
    add("two");
    ASSERT_EQ(sync(), kSuccess);
    book.didLogout();
    // A deletion while logged out hides the word here but is not passed on as ann's, so her next
    // sync brings it back.
    remove("one");
    EXPECT_THAT(words(), ElementsAre("two"));
    logIn("ann");
    ASSERT_EQ(sync(), kSuccess);
    EXPECT_THAT(words(), ElementsAre("one", "two"));

    // The new file starts empty. The sync must take that as words to fetch, not as deletions to
    // send. The fixture's own connection stays on the old file.
    book.configureWithDbFileName("new.db", [this] { return server.url(kSyncPath); });
    add("three");
    ASSERT_EQ(sync(), kSuccess);
    EXPECT_THAT(words(), ElementsAre("one", "three", "two"));
}

TEST_F(Sync, OtherSitesCookiesStayHome)
{
    logIn("ann");
    CookieJar::shared().setFromUrl({QNetworkCookie("foreign", "secret")}, QUrl("https://example.org/"));
    ASSERT_EQ(sync(), kSuccess);
    // The successful sync shows that the login's own cookies were sent.
    EXPECT_EQ(server.requests(kSyncPath)[0].cookie("foreign"), "");
}
