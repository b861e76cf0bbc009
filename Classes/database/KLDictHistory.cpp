#include "database/KLDictHistory.h"

#include "core/Clock.h"
#include "core/Paths.h"

namespace {

const QString kSchema = R"(
    PRAGMA journal_mode = WAL;
    PRAGMA synchronous = NORMAL;
    CREATE TABLE IF NOT EXISTS HISTORY (WORD TEXT PRIMARY KEY, DATE TEXT, TIME TEXT, RESULT TEXT, JSON BLOB);
    CREATE TABLE IF NOT EXISTS TRANHISTORY (SENTENCE TEXT, RESULT TEXT, LANGUAGE INTEGER, DATE TEXT, TIME TEXT,
                                            PRIMARY KEY (SENTENCE, LANGUAGE));
)";

/// Files of version 0 hold every apostrophe as two double quotes. Turning them back once, and not at every reading,
/// leaves the double quotes of later rows alone.
const QString kRestoreApostrophes = R"(
    UPDATE OR REPLACE HISTORY SET WORD = replace(WORD, '""', ''''), RESULT = replace(RESULT, '""', '''');
    UPDATE TRANHISTORY SET RESULT = replace(RESULT, '""', '''');
    PRAGMA user_version = 1;
)";

bool prepare(Database& database)
{
    if (!database.executeScript(kSchema))
        return false;
    // Without it, for which a full disk may have no room, the list of words is slower, and no worse.
    database.execute("CREATE INDEX IF NOT EXISTS HISTORY_BY_TIME ON HISTORY (TIME)");
    return database.value("PRAGMA user_version").toInt() > 0 ||
           database.transaction([&] { return database.executeScript(kRestoreApostrophes); });
}

QString today()
{
    return Clock::today().toString(Qt::ISODate);
}

/// Sorts by time. Within a second the row ids decide, which is why a renewed row is replaced, not updated.
QString now()
{
    return Clock::now().toUTC().toString("yyyy-MM-dd HH:mm:ss +0000");
}

/// A null QString would be stored as NULL, which marks a row without definition.
QString present(const QString& text)
{
    return text.isNull() ? QString("") : text;
}

/// A first line that is all in brackets holds the phonetics.
QString withoutPhonetics(const QString& result)
{
    const QString first = result.section("\\n", 0, 0);
    const QString rest = result.section("\\n", 1);
    return first.startsWith('[') && first.indexOf(']') == first.size() - 1 && !rest.isEmpty() ? rest : result;
}

} // namespace

bool DictQueryHistoryItem::deleteFromDB() const
{
    return KLDictHistory::sharedInstance().deleteDictQueryHistory(*this);
}

bool TransHistoryItem::deleteFromDB() const
{
    return KLDictHistory::sharedInstance().deleteTransHistory(*this);
}

KLDictHistory::KLDictHistory(const QString& path) : database_(path, "查询历史", prepare) {}

KLDictHistory& KLDictHistory::sharedInstance()
{
    static KLDictHistory history(Paths::documents("historyPro.db"));
    return history;
}

std::vector<DictQueryHistoryItem> KLDictHistory::getDictHistory(int skipped, int most) const
{
    std::vector<DictQueryHistoryItem> items;
    for (const auto& row : database_.query("SELECT WORD, RESULT FROM HISTORY WHERE WORD <> '' AND RESULT NOT NULL "
                                           "ORDER BY TIME DESC, rowid DESC LIMIT ? OFFSET ?",
                                           {most, skipped}))
        items.push_back({row.text(0), withoutPhonetics(row.text(1))});
    return items;
}

bool KLDictHistory::addWord(const QString& word, const QString& definition, const QString& json)
{
    return !word.trimmed().isEmpty() &&
           database_.execute("INSERT OR REPLACE INTO HISTORY (WORD, DATE, TIME, RESULT, JSON) "
                             "SELECT ?1, ?2, ?3, coalesce(RESULT, ?4), coalesce(JSON, ?5) "
                             "FROM (SELECT 1) LEFT JOIN HISTORY ON WORD = ?1",
                             {word, today(), now(), present(definition), json.toUtf8()});
}

bool KLDictHistory::addWordWithJsonDefinition(const QString& word, const QString& json)
{
    return !json.trimmed().isEmpty() && addWord(word, json, json);
}

bool KLDictHistory::deleteDictQueryHistory(const DictQueryHistoryItem& item)
{
    return database_.execute("DELETE FROM HISTORY WHERE WORD = ?", {item.displayWord});
}

std::vector<TransHistoryItem> KLDictHistory::getTransHistory() const
{
    std::vector<TransHistoryItem> items;
    for (const auto& row :
         database_.query("SELECT SENTENCE, RESULT, LANGUAGE FROM TRANHISTORY ORDER BY TIME DESC, rowid DESC"))
        items.push_back({row.text(0), row.text(1), int(row.integer(2))});
    return items;
}

bool KLDictHistory::addTrans(const QString& sentence, const QString& translation, int language)
{
    return !sentence.trimmed().isEmpty() &&
           database_.execute("INSERT OR REPLACE INTO TRANHISTORY (SENTENCE, RESULT, LANGUAGE, DATE, TIME) "
                             "SELECT ?1, coalesce(nullif(?2, ''), RESULT, ''), ?3, ?4, ?5 "
                             "FROM (SELECT 1) LEFT JOIN TRANHISTORY ON SENTENCE = ?1 AND LANGUAGE = ?3",
                             {sentence.trimmed(), translation.trimmed(), language, today(), now()});
}

bool KLDictHistory::deleteTransHistory(const TransHistoryItem& item)
{
    return database_.execute("DELETE FROM TRANHISTORY WHERE SENTENCE = ? AND LANGUAGE = ?",
                             {item.sentense, item.language});
}
