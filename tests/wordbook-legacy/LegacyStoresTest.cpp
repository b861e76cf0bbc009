/*
 * Exercises the old word book database: accounts, tags, grouping, the list of changes to be
 * synchronised, copying between accounts, and the upgrade of earlier files. The store and the
 * fixture's own connection work on the same file, so a test can plant rows with SQL and read back
 * what the store wrote. The fixture is also the delegate of the upgrade helper and records the
 * order of its calls. Deleting a word leaves a row marked "remove" until a synchronised deletion
 * takes the row itself away.
 */
#include "KLWordBookManager/KLWordBookDb.h"
#include "core/Clock.h"
#include "core/Files.h"
#include "core/Paths.h"
#include "settings/DictSettings.h"
#include "testsupport/Waiting.h"
#include "wordbooklegacy/KLWordbookManager.h"
#include "wordbooklegacy/LegacyLaunch.h"

#include <QXmlStreamReader>

#include <thread>

namespace {

using testing::ElementsAre;

class LegacyStores : public testing::Test, protected WordBookDatabaseDelegate {
protected:
    // A fixed time makes stored times predictable; it comes back as the modifytime in the action
    // list.
    LegacyStores() { Clock::set(QDateTime::fromSecsSinceEpoch(1'400'000'000)); }

    static KLWordbookManager& store() { return *KLWordbookManager::sharedInstance(); }
    static void logIn(const QString& user) { DictSettings::sharedInstance().currentUser.set(user); }

    /// "user/word/state" of each.
    QStringList rows()
    {
        QStringList found;
        for (const auto& row : file.query("SELECT USERNAME || '/' || WORD || '/' || OP FROM WORDBOOK ORDER BY 1"))
            found.append(row.text(0));
        return found;
    }

    void beforeUpdateDatabase() override { heard.append("update"); }
    void setCurrentLoginUser(const QString& user) override { heard.append("user " + user); }
    void initDatabaseFinished() override { heard.append("finished"); }

    // This connection has no preparing step, so it creates no tables. They exist once the store
    // has been opened or a test has made them.
    Database file{Paths::documents("wordbookPro.db"), {}, Database::Prepare()};
    QStringList heard;
};

} // namespace

TEST_F(LegacyStores, LoggedOutTheLastAccountsWordsShowAndGo)
{
    logIn("ann");
    ASSERT_TRUE(store().addWord("it's", "ɪt's", "a\\nb") && store().addTag("cet", "it's"));
    // A second adding of the same word or tag is refused, and so is a word of nothing but blanks.
    EXPECT_FALSE(store().addWord("it's", {}, {}) || store().addTag("cet", "it's") || store().addWord(" ", {}, {}));
    EXPECT_EQ(store().getPhoneticAndDefinitionOfWord("it's"), std::pair(QString("[ɪt's]"), QString("a\\nb")));

    logIn("");
    // With nobody logged in, words are looked up under the empty name, where ann's are not found.
    // Once she is set as the last user, her tags show.
    EXPECT_FALSE(store().hasWord("it's"));
    DictSettings::sharedInstance().setLastLoginUser("ann");
    EXPECT_THAT(store().getTags(), ElementsAre("cet"));
    ASSERT_TRUE(store().addWord("it's", {}, {}) && store().delWord("it's"));
    // Only the nameless account's row is left, marked for the next synchronisation; ann's row has
    // gone, and her tag with it. The apostrophe is stored as two double quotes.
    EXPECT_THAT(rows(), ElementsAre(R"(/it""s/remove)"));
    EXPECT_TRUE(store().getTags().isEmpty());
    ASSERT_TRUE(store().syncDelWord("it's"));
    EXPECT_TRUE(rows().isEmpty());
}

TEST_F(LegacyStores, WordsAreGroupedByDayAndByInitial)
{
    int second = 0;
    for (const QString word : {"apple", "3D", " x", "鲸", "\tbee"}) {
        ++second;
        ASSERT_TRUE(store().addWord(word, {}, {}, second == 2 ? "other day" : "day", QString::number(second), "1"));
    }
    // Planted with SQL, because addWord refuses a word made of blanks.
    ASSERT_TRUE(file.execute("INSERT INTO WORDBOOK VALUES ('\t ', '', '', '', '', '', '')"));
    ASSERT_TRUE(store().addTag("fruit", "apple"));

    // Newest first, by the running number given as the time: 5, 4, 3, 1. Number 2, "3D", belongs
    // to the other day.
    EXPECT_THAT(store().getWordsByDate({})["day"], ElementsAre("\tbee", "鲸", " x", "apple"));
    EXPECT_EQ(store().getWordsByDate("fruit"), (KLWordbookManager::Groups{{"day", {"apple"}}}));
    auto groups = store().getWordsByAlphabet({});
    // "#", the 26 letters and "ZZ" make 28; the groups exist even when empty.
    EXPECT_EQ(groups.size(), 28);
    groups.removeIf([](const auto& group) { return group.value().isEmpty(); });
    // "鲸" is filed under J by its pronunciation, jing. A leading space sends " x" to "#", whereas
    // a leading tab is dropped and "bee" goes to B. The word of blanks ends up in "ZZ".
    EXPECT_EQ(groups, (KLWordbookManager::Groups{
                          {"#", {" x", "3D"}}, {"A", {"apple"}}, {"B", {"bee"}}, {"J", {"鲸"}}, {"ZZ", {"\t "}}}));
}

TEST_F(LegacyStores, TheActionListHoldsThisAccountsChangesOnly)
{
    logIn("bob");
    // Bob tags the same word, and his tag must not turn up in ann's list. The word holds an
    // apostrophe, which ends a string in SQL, and "]]>", which ends a CDATA section in XML.
    ASSERT_TRUE(store().addTag("private", "a]]>'b"));
    logIn("ann");
    // Without changes the list is a single request to refresh.
    EXPECT_EQ(store().getActionList("7"), R"(<action type="refresh"><localtimestamp>7</localtimestamp></action>)");
    ASSERT_TRUE(store().addWord("a]]>'b", "[]", "one\\ntwo") && store().addTag("mine", "a]]>'b") &&
                store().addWord("sent", {}, {}) && store().updateConflictWord("sent") &&
                store().addWord("gone", {}, {}) && store().delWords({"gone"}));
    EXPECT_TRUE(store().hasUnSyncedWords());

    const auto outline = [](const QString& actions) {
        QString text;
        // The actions stand side by side without a common root, which XML requires, so they are
        // wrapped before parsing. An action is shown by its type, other elements by their name.
        for (QXmlStreamReader xml("<list>" + actions + "</list>"); !xml.atEnd(); xml.readNext()) {
            if (xml.isStartElement())
                text += '|' + (xml.name() == u"action" ? xml.attributes().value("type") : xml.name()).toString() + ' ';
            text += xml.text();
        }
        return text;
    };
    // "sent" is missing since updateConflictWord took it out of the pending changes. The phonetic
    // "[]" becomes empty, and the backslash and n in the definition become a space and a line
    // break. The last removal names a word this test never added.
    EXPECT_EQ(
        outline(store().getActionList("7")),
        "|list |add |localtimestamp 7|word a]]>'b|phonetic |trans one \ntwo|tags ;mine|modifytime 1400000000|flag 1"
        "|remove |localtimestamp 7|word gone|remove |localtimestamp 7|word k1e0m0l8i4n");
    // The list for a single word differs: it keeps the "[]" and adds a line break after the
    // definition.
    EXPECT_TRUE(outline(store().getActionListFromWord("a]]>'b", "7").value())
                    .contains("|phonetic []|trans one \ntwo \n|tags ;mine|"));
    EXPECT_FALSE(store().getActionListFromWord("missing", "7"));
}

TEST_F(LegacyStores, WordsAreCopiedToAnAccountWithTheirOwnTags)
{
    // The store is opened first because that creates the tables the script fills.
    ASSERT_TRUE(KLWordbookManager::sharedInstance() && file.executeScript(R"(
        INSERT INTO WORDBOOK (USERNAME, WORD, OP) VALUES ('ann', 'new', ''), ('ann', 'gone', 'remove'), ('', 'loose', 'add'),
            ('ann', 'both', ''), ('bob', 'both', ''), ('ann', 'refused', ''), ('bob', 'refused', 'remove');
        INSERT INTO TAGTABLE VALUES ('both', 'hers', 'ann'), ('new', 'private', 'eve'))"));
    // Copying twice must give the same result as copying once.
    ASSERT_TRUE(store().copyWordsFromeUser("ann", true, "bob") && store().copyWordsFromeUser("ann", true, "bob"));
    // "gone" is not copied because ann removed it, and "refused" stays removed because bob did.
    // "loose" moves from the nameless account to bob, and "both", which he already had, is marked
    // as added.
    EXPECT_THAT(rows(), ElementsAre("ann/both/", "ann/gone/remove", "ann/new/", "ann/refused/", "bob/both/add",
                                    "bob/loose/add", "bob/new/add", "bob/refused/remove"));
    // Eve's tag on "new" is not taken along, and ann's appears once despite two copies.
    EXPECT_EQ(file.value("SELECT group_concat(TAG) FROM TAGTABLE WHERE USERNAME = 'bob'"), "hers");
}

TEST_F(LegacyStores, TooManyDeletionsAreOfferedForRepair)
{
    const Setting<int> checks("upgrade402");
    EXPECT_FALSE(store().needFix());
    EXPECT_EQ(checks(), -1);
    for (int number = 0; number < 51; ++number)
        ASSERT_TRUE(file.execute("INSERT INTO WORDBOOK (WORD, OP, USERNAME) VALUES (?, 'remove', '')", {number}));
    store().initDatabaseFinished();
    // 51 removed words are not enough while the setting stands at -1. With 2 the same rows lead to
    // an offer, and the setting moves on to 3.
    EXPECT_FALSE(store().needFix());

    checks.set(2);
    store().initDatabaseFinished();
    EXPECT_TRUE(store().needFix());
    EXPECT_EQ(checks(), 3);
    // The numbers run from 0 to 50, so the last word deleted must be back.
    EXPECT_TRUE(store().fixRemove() && store().hasWord("50"));
}

TEST_F(LegacyStores, AFileFromBeforeAccountsIsUpgradedWholeOrNotAtAll)
{
    ASSERT_TRUE(file.executeScript(R"(
        CREATE TABLE WORDBOOK (WORD, DATE, TIME, INTP, OP);
        INSERT INTO WORDBOOK VALUES ('it''s', '', '', '', 'add'), ('gone', '', '', '', 'remove');
        CREATE TABLE USERINFO (USERNAME, PASSWD);
        INSERT INTO USERINFO VALUES ('ann', 'hunter2'))"));
    WordBookDataBaseHelper helper(Paths::documents(), *this);
    // The rows cannot be moved while they lack a column.
    EXPECT_FALSE(helper.updateDatabase());
    // The failed attempt must leave both old rows where they were.
    EXPECT_EQ(file.value("SELECT count(*) FROM WORDBOOK"), 2);

    ASSERT_TRUE(file.execute("ALTER TABLE WORDBOOK ADD TS"));
    helper.initDatabase();
    helper.initDatabase();
    // "update" is heard once although the helper is started twice, so a file already upgraded is
    // not upgraded again.
    EXPECT_THAT(heard, ElementsAre("update", "user ", "finished", "user ", "user ", "finished"));
    // The word marked as removed is not carried over, and the apostrophe takes its stored form.
    // The row of blanks beside it has gone by the last check.
    EXPECT_THAT(rows(), ElementsAre("/ / ", R"(/it""s/add)"));
    EXPECT_TRUE(helper.isWordInWordBook("it's"));
    EXPECT_EQ(helper.userName, "ann");
    // Reads the raw bytes, since a deleted row can linger in a database file after queries have
    // stopped finding it.
    EXPECT_FALSE(Files::read(file.path()).value().contains("hunter2"));

    helper.userName = "bob";
    ASSERT_TRUE(helper.saveUserInfo());
    EXPECT_EQ(store().username(), "bob");
    EXPECT_TRUE(KLWordBookDb("wordbookPro.db").addWord({}, "today", {}, {}));
    EXPECT_THAT(rows(), ElementsAre(R"(/it""s/add)", "/today/add"));
}

TEST_F(LegacyStores, TheUpgradeGivesAccountsTheirMailDomain)
{
    logIn("ann");
    ASSERT_TRUE(store().addWord("whale", {}, {}) && store().addTag("sea", "whale"));
    ASSERT_TRUE(file.executeScript("DELETE FROM LASTLOGIN; INSERT INTO USERTS VALUES ('a@b', '1'), ('c@d', '2')"));
    WordBookDataBaseHelper(Paths::documents(), *this).initDatabase();
    // With LASTLOGIN empty, the last user is taken from USERTS: c@d, which has the higher stamp.
    EXPECT_THAT(heard, ElementsAre("update", "user c@d", "finished"));
    EXPECT_EQ(store().getLastLoginUser(), "c@d");
    EXPECT_EQ(store().getLocalTSForUser("a@b"), "1");
    // The plain name "ann" has gained the domain, and her word and tag must have moved with it.
    // Names that already hold an "@" stay as they are, as the lookup of a@b shows.
    logIn("ann" + WordBookDataBaseHelper::kMailDomain);
    EXPECT_THAT(store().getWordsByAlphabet("sea")["W"], ElementsAre("whale"));
}

TEST_F(LegacyStores, TheLaunchOpensBothFilesAndLearnsWhoWasLoggedIn)
{
    ASSERT_TRUE(file.executeScript("CREATE TABLE USERINFO AS SELECT 'bob' USERNAME, '' PASSWD;"
                                   "CREATE TABLE LASTLOGIN AS SELECT 'ann' USERNAME"));
    LegacyLaunch launch;
    EXPECT_FALSE(launch.wordbookDBHelper() || launch.historyDBHelper());
    bool unlocked = false;
    std::jthread([&] { launch.initWordBook(Owner::app(), [&] { unlocked = true; }); }).join();
    // The thread has ended, yet the callback has not run: it waits for the main thread, which gets
    // to it in the wait below.
    EXPECT_FALSE(unlocked);
    ASSERT_TRUE(waitUntil([&] { return unlocked; }));
    EXPECT_EQ(launch.userName(), "bob");
    // The two names come from different tables: bob from USERINFO as he stands, ann from LASTLOGIN
    // with the domain added.
    EXPECT_EQ(launch.currentUser(), "ann" + WordBookDataBaseHelper::kMailDomain);
    EXPECT_EQ(launch.historyDBHelper()->database()->value("SELECT count(*) FROM ERRORTRACE"), 0);
}
