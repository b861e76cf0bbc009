#include "core/Clock.h"
#include "core/Paths.h"
#include "database/KLDictHistory.h"
#include "testsupport/Waiting.h"

using namespace testing;

namespace {

QStringList lookups(const KLDictHistory& history)
{
    QStringList rows;
    for (const auto& item : history.getDictHistory())
        rows.append(item.displayWord + '=' + item.definition);
    return rows;
}

QStringList translations(const KLDictHistory& history)
{
    QStringList rows;
    for (const auto& item : history.getTransHistory())
        rows.append(QString::number(item.language) + item.sentense + '=' + item.translation);
    return rows;
}

} // namespace

TEST(History, AWordLookedUpAgainMovesToTheTopEvenWithinOneSecond)
{
    Clock::set(QDateTime::currentDateTime());
    KLDictHistory& history = KLDictHistory::sharedInstance();
    history.addWord("don't", "[医] 一\\n[化] 二", "{}");
    history.addWord("bonjour", {}, {});
    history.addWord("'); DROP TABLE HISTORY; --", "[rʌn]\\nv. 跑", {});
    history.addWord("don't", "other", {});
    EXPECT_FALSE(history.addWordWithJsonDefinition("bk:apple", " "));
    EXPECT_THAT(lookups(history),
                ElementsAre("don't=[医] 一\\n[化] 二", "'); DROP TABLE HISTORY; --=v. 跑", "bonjour="));

    EXPECT_TRUE(history.getDictHistory().front().deleteFromDB());
    EXPECT_EQ(lookups(history).size(), 2);
}

TEST(History, TranslationsAreKeptBySentenceAndLanguagePair)
{
    KLDictHistory& history = KLDictHistory::sharedInstance();
    history.addTrans(" 你好\n", "hi", 1);
    history.addTrans("你好", "salut", 7);
    history.addTrans("你好", " hello ", 1);
    EXPECT_THAT(translations(history), ElementsAre("1你好=hello", "7你好=salut"));

    EXPECT_TRUE(history.getTransHistory().front().deleteFromDB());
    EXPECT_THAT(translations(history), ElementsAre("7你好=salut"));
}

TEST(History, OldRowsGetTheirApostrophesBackAndNewOnesStayAsTheyAre)
{
    const QString path = Paths::documents("old.db");
    ASSERT_TRUE(Database(path, {}, QString(R"(
        CREATE TABLE TRANHISTORY (SENTENCE TEXT, RESULT TEXT, LANGUAGE INTEGER, DATE TEXT, TIME TEXT,
                                  PRIMARY KEY (SENTENCE, LANGUAGE));
        INSERT INTO TRANHISTORY VALUES ('我是', 'I""m', 0, '2014-01-01', '2014-01-01 10:00:00 +0000');)"))
                    .open());
    KLDictHistory(path).addTrans("空", R"(it's "")", 0);
    EXPECT_THAT(translations(KLDictHistory(path)), ElementsAre(R"(0空=it's "")", "0我是=I'm"));
}
