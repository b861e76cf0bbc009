/*
 * Checks what the wordbook stores, lists and schedules without a server. Most tests act through
 * the fixture's helpers, which return once the wordbook has answered, then compare its lists with
 * the expected ones. Where the answer alone proves too little, they read the database through a
 * second connection or from a copy of its directory. Tests that depend on the date or on intervals
 * set the clock first and move it by hand. Store and Review are the same fixture under two names,
 * so the tests report as two suites.
 */
#include "WordBookFixture.h"

#include "KLWordBookManager/ReviewSettings.h"
#include "core/Clock.h"
#include "testsupport/FullDisk.h"
#include "testsupport/PowerCut.h"

#include <QDeadlineTimer>

using namespace std::chrono_literals;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

using Store = WordBookFixture;
using Review = WordBookFixture;

const QDateTime kMorning({2024, 3, 1}, {10, 0}, QTimeZone::utc());

QStringList keysOf(const WordGroups& groups)
{
    QStringList keys;
    std::ranges::transform(groups, std::back_inserter(keys), &WordGroup::key);
    return keys;
}

} // namespace

TEST(Initials, AreCapitalsOrPinyin)
{
    // A Latin initial is a capital and a pinyin one is lower case, so "A" and "a" are different
    // groups. An initial may be longer than one character, since ß has the capital form "SS".
    // Accented Latin, Cyrillic, digits and emoji share "#".
    const std::pair<QString, QString> cases[] = {{"apple", "A"}, {"Zoo", "Z"},  {"3D", "#"},    {"élan", "#"},
                                                 {"ßig", "SS"},  {"一起", "y"}, {"本", "b"},    {"啊", "a"},
                                                 {"學習", "x"},  {"做", "z"},   {"слово", "#"}, {"😀", "#"}};
    for (const auto& [word, initial] : cases)
        EXPECT_EQ(getFirstCharCategory(word), initial) << word;
}

TEST_F(Store, GroupsByInitialAndByLocalDay)
{
    Clock::setTimeZone(QTimeZone(8 * 3600));
    Clock::set(kMorning);
    for (const char* word : {"本", "apply", "o'clock", "3D"})
        add(word);
    // The first words are added at 18:00 local time. Seven hours later it is 17:00 UTC, still 1
    // March, but 01:00 on 2 March locally, so grouping by UTC day would give one group here.
    Clock::advance(7h);
    add("Apple", "n. 苹果\\nn. 家伙's", "ˈæpl");
    add("本");

    EXPECT_THAT(keysOf(groups()), ElementsAre("#", "A", "O", "b"));
    EXPECT_THAT(words(), ElementsAre("3D", "Apple", "apply", "o'clock", "本"));
    EXPECT_THAT(keysOf(groups({.order = WordOrder::ByDate})), ElementsAre("2024-03-02", "2024-03-01"));
    // Newest comes first, also among words added without moving the clock. Adding "本" again has
    // moved it to the later day.
    EXPECT_THAT(words({.order = WordOrder::ByDate}), ElementsAre("本", "Apple", "3D", "o'clock", "apply"));
    EXPECT_EQ(groups()[1].words[0].intp, "[ˈæpl]\\nn. 苹果\\nn. 家伙's");
    // An apostrophe is stored as two double quotes, so a query on the file must use that form.
    // TIME is kept in UTC although the groups follow the local zone.
    EXPECT_EQ(file.value("SELECT TIME FROM WORDBOOK WHERE WORD = 'o\"\"clock'"), "2024-03-01 10:00:00 +0000");

    EXPECT_TRUE(book.hasWord("o'clock"));
    EXPECT_TRUE(remove("o'clock"));
    EXPECT_FALSE(book.hasWord("o'clock"));
    EXPECT_FALSE(add(""));
}

TEST_F(Store, AnAccountsNameCannotOpenOtherWordbooks)
{
    book.didLoginWithUser("ann");
    add("private");
    // Pasted into SQL text, this name would turn a condition on the account into one that holds
    // for every row. The list, the deletion and the later look from ann's side each have to stay
    // within one account.
    book.didLoginWithUser("x' OR '1' = '1");
    add("mine");
    remove("private");
    EXPECT_THAT(words(), ElementsAre("mine"));
    book.didLoginWithUser("ann");
    EXPECT_FALSE(book.hasWord("mine"));
    EXPECT_THAT(words(), ElementsAre("private"));
    EXPECT_TRUE(book.hasWord("private"));
}

TEST_F(Store, LoggedOutShowsTheLastAccountsWordsOnceEach)
{
    add("both");
    EXPECT_FALSE(book.didLoginWithUser("ann"));
    add("both");
    add("hers");
    book.didLogout();
    // The second logout must not forget which account was the last one.
    book.didLogout();
    EXPECT_THAT(words(), ElementsAre("both", "hers"));
    EXPECT_FALSE(book.didLoginWithUser("ann"));
    book.didLogout();
    // The result is true here because another account's words are present. Ann's logins gave
    // false, the first with just anonymous words before it and the second as a return to the same
    // account.
    EXPECT_TRUE(book.didLoginWithUser("bob"));
    EXPECT_THAT(words(), IsEmpty());
}

TEST_F(Store, AWordThatCannotBeWrittenIsNotConfirmed)
{
    add("before");
    {
        const FullDisk full;
        EXPECT_FALSE(add("lost"));
        EXPECT_FALSE(remove("before"));
    }
    // What the wordbook answers must match the file after a failed write: the refused word is
    // absent and the word whose deletion failed is still there. The next addition shows that the
    // failure does not block later writes.
    EXPECT_FALSE(book.hasWord("lost"));
    EXPECT_TRUE(book.hasWord("before"));
    EXPECT_TRUE(add("after"));
    EXPECT_THAT(words(), ElementsAre("after", "before"));
}

TEST_F(Store, AConfirmedWordOutlastsAPowerCut)
{
    const auto countAfter = [](const PowerCut::Remains& remains) {
        PowerCut::restore(remains, Paths::temporary("after"));
        Database after(Paths::temporary("after/wordbookPro.db"), {}, Database::Prepare());
        return after.value("SELECT count(*) FROM WORDBOOK").toInt();
    };
    const PowerCut cut(Paths::documents());
    for (int count = 1; count <= 20; ++count) {
        ASSERT_TRUE(add("word" + QString::number(count)));
        // The copy is taken right after the confirmation, before the log is emptied, so a word
        // that has so far reached just the log has to be recoverable too.
        ASSERT_EQ(countAfter(cut.now()), count);
        if (count % 5 == 0)
            Database::emptyLogs();
    }
    // Nor may one be lost while the log is emptied.
    int least = 0;
    // The count may stay or rise from one step to the next, as in 4, 5, 5, 6. A fall would mean
    // that a word already recoverable had gone.
    for (const auto& remains : cut.atEveryStep()) {
        const int count = countAfter(remains);
        ASSERT_GE(count, least);
        least = count;
    }
}

TEST_F(Store, AskingForAWordDoesNotWaitForTheFile)
{
    add("before");
    // Stays empty until the callback runs, which tells a missing answer from a refusal.
    std::optional<bool> saved;
    // The addition waits for this lock. Questions that queued up behind it would hold the lock until it gave up.
    file.transaction([&] {
        // add() would wait here for an answer that cannot come while this transaction holds the
        // lock.
        book.addWord(Owner::app(), "during", {}, "n.", [&](bool done) { saved = done; });
        for (const QDeadlineTimer asking(100ms); !asking.hasExpired();)
            EXPECT_TRUE(book.hasWord("before"));
        return true;
    });
    settle();
    EXPECT_EQ(saved, true);
    EXPECT_TRUE(book.hasWord("during"));
}

TEST_F(Review, AWordFallsDueAtEachIntervalUntilItIsLearned)
{
    Clock::set(kMorning);
    add("word");
    plan({"word"});
    // Nine stages, from 5 minutes over 12 hours and 1, 2, 4, 7 and 15 days to 30 days. Each
    // interval counts from the moment the word was last remembered, and the word is due at exactly
    // that second.
    for (const auto interval : {5min, 30min, 720min, 1440min, 2880min, 5760min, 10080min, 21600min, 43200min}) {
        Clock::advance(interval - 1s);
        EXPECT_THAT(due(), IsEmpty());
        EXPECT_EQ(book.getNearestReviewTime(), 1s);
        Clock::advance(1s);
        EXPECT_THAT(due(), ElementsAre("word"));
        EXPECT_TRUE(remember("word"));
    }
    EXPECT_EQ(stageOf("word"), "-1");
    EXPECT_FALSE(remember("word"));
    EXPECT_THAT(due(), IsEmpty());
    EXPECT_EQ(book.getNearestReviewTime(), 0s);

    // Planning a learned word starts it again at stage 1, while planning one that is still under
    // review leaves its stage alone.
    plan({"word"});
    EXPECT_EQ(stageOf("word"), "1");
    remember("word");
    plan({"word"});
    EXPECT_EQ(stageOf("word"), "2");
}

TEST_F(Review, WordsBeyondTheQuotaWaitForTheNextDay)
{
    Clock::setTimeZone(QTimeZone::utc());
    Clock::set(kMorning);
    ReviewSettings::setDailyQuota(2);
    ReviewSettings::setAddsAutomatically(true);
    for (const char* word : {"a", "b", "c", "d", "e"})
        add(word);
    // Admits words, then moves on by the first interval so that the new ones are due when the list
    // is read.
    const auto letIn = [&] {
        book.makeRemWordsToReviewPlan(Owner::app());
        settle();
        Clock::advance(5min);
        return due().join("");
    };
    EXPECT_EQ(letIn(), "ab");
    // From 10:05 this leads to 00:05 on the next day, which opens a new quota: "c" and "d" join.
    // The following call is on the same day, so "e" has to wait.
    Clock::advance(14h);
    EXPECT_EQ(letIn(), "abcd");
    EXPECT_EQ(letIn(), "abcd");

    remember("c");
    plan({}, {"a"});
    remove("b");
    // "c" was remembered at 00:15 and is due again at 00:45. "d" has simply stayed due, while "a"
    // left the plan and "b" was deleted.
    Clock::advance(30min);
    EXPECT_THAT(due(), ElementsAre("c", "d"));
}

TEST_F(Review, TheReminderCountsWhatFallsDueWithinTenSeconds)
{
    Clock::set(kMorning);
    plan({"advanced"});
    remember("advanced");
    // Each of these is at stage 1, and due 4 s before, 5 s after and 6 s after the advanced one.
    for (const auto& [word, after] : {std::pair{"first", 1496s}, {"close", 9s}, {"late", 1s}}) {
        Clock::advance(after);
        plan({word});
    }
    EXPECT_THAT(due(), IsEmpty());
    // Counted from the start, the words fall due at 1796 s (first), 1800 s (advanced), 1805 s
    // (close) and 1806 s (late). It is now 1506 s, so the nearest is 290 s away. Three lie less
    // than ten seconds after it; the late one, at exactly ten, is left out.
    EXPECT_EQ(book.getNearestReviewTime(), 290s);
    EXPECT_EQ(book.getNearestReviewNum(), 3);
}
