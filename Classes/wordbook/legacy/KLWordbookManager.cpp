#include "wordbooklegacy/KLWordbookManager.h"

#include "KLWordBookManager/StoredForm.h"
#include "KLWordBookManager/WordEntry.h"
#include "core/Clock.h"
#include "core/Paths.h"
#include "settings/DictSettings.h"
#include "util/KLUtils.h"
#include "wordbooklegacy/LegacyActions.h"
#include "wordbooklegacy/LegacyTables.h"

namespace {

constexpr int kMostBelievableRemovals = 50;
constexpr unsigned kRemovalChecks = 3;

// For the parameters of WordBookUsers::visible().
const QString kOfWord = " WHERE USERNAME IN (?1, ?2) AND WORD = ?3";
const QString kListed = " FROM WORDBOOK WHERE USERNAME IN (?1, ?2) AND OP <> 'remove' AND WORD <> '' AND (?3 = ''"
                        " OR WORD IN (SELECT WORD FROM TAGTABLE WHERE USERNAME IN (?1, ?2) AND TAG = ?3))";
/// Files that an old version has upgraded have one column more.
const QString kIntoWordBook = " INTO WORDBOOK (WORD, DATE, TIME, INTP, TS, OP, USERNAME) ";
const QString kLineBreak = " \n";

bool isBracketed(const QString& text)
{
    return text.startsWith('[') && text.endsWith(']');
}

QStringList firstColumn(const std::vector<Database::Row>& rows)
{
    QStringList texts;
    for (const Database::Row& row : rows)
        texts.append(row.text(0));
    return texts;
}

/// Its key, and the word as it is filed.
std::pair<QString, QString> filed(QString word)
{
    const bool trim = word.front().isSpace() && word.front() != ' ' && word.front().unicode() < 0x100;
    if (trim && KLUtils::isEmpty(word))
        return {"ZZ", word};
    if (trim)
        word = word.trimmed();
    const QString initial = getFirstCharCategory(word).toUpper();
    return {initial.size() == 1 && initial.front().isLetter() ? initial : "#", word};
}

} // namespace

KLWordbookManager* KLWordbookManager::sharedInstance()
{
    static std::mutex mutex;
    static KLWordbookManager* instance = nullptr;
    const std::lock_guard lock(mutex);
    if (!instance) {
        std::unique_ptr<KLWordbookManager> manager(new KLWordbookManager);
        instance = manager->initWordbook() ? manager.release() : nullptr;
    }
    return instance;
}

KLWordbookManager::KLWordbookManager()
    : database_(Paths::documents(LegacyTables::kFileName), "单词本", [](Database& database) {
          return LegacyTables::createWordBook(database) && LegacyTables::createAccountTables(database);
      })
{
}

bool KLWordbookManager::initWordbook()
{
    const bool ready = database_.transaction([this] {
        username_ = LegacyTables::userName(database_);
        currentLoginUser_ = getLastLoginUser().value_or(LegacyTables::lastSyncedUser(database_));
        return LegacyTables::recordFirstLogin(database_, currentLoginUser_) &&
               database_.execute("DELETE FROM WORDBOOK WHERE WORD = ?", {LegacyTables::kPlaceholder});
    });
    if (ready)
        initDatabaseFinished();
    return ready;
}

void KLWordbookManager::initDatabaseFinished()
{
    // -1 once nothing was found.
    const Setting<int> checks("upgrade402");
    if (unsigned(checks()) >= kRemovalChecks)
        return;
    needFix_ = database_.value("SELECT count(*) FROM WORDBOOK WHERE OP = 'remove'").toInt() > kMostBelievableRemovals;
    checks.set(needFix_ ? checks() + 1 : -1);
}

bool KLWordbookManager::fixRemove()
{
    return database_.execute("UPDATE WORDBOOK SET OP = 'add' WHERE OP = 'remove'");
}

WordBookUsers KLWordbookManager::users() const
{
    const DictSettings& settings = DictSettings::sharedInstance();
    return {settings.currentUser.isSet() ? settings.currentUser() : currentLoginUser_, settings.lastLoginUser()};
}

bool KLWordbookManager::hasWord(const QString& word)
{
    return getPhoneticAndDefinitionOfWord(word).has_value();
}

std::optional<std::pair<QString, QString>> KLWordbookManager::getPhoneticAndDefinitionOfWord(const QString& word)
{
    const auto rows = database_.query("SELECT INTP FROM WORDBOOK" + kOfWord + " AND OP <> 'remove'",
                                      users().visible({StoredForm::text(word)}));
    if (rows.empty() || KLUtils::isEmpty(word))
        return std::nullopt;
    const WordEntry entry{word, StoredForm::restore(rows.front().text(0))};
    return std::pair(entry.phonetic(), entry.definition(WordEntry::kSeparator.toString()));
}

bool KLWordbookManager::addWord(const QString& word, const QString& phonetic, const QString& definition)
{
    const WordBookUsers who = users();
    const QString stored = StoredForm::text(word);
    const QDateTime now = Clock::now();
    return !KLUtils::isEmpty(word) && database_.transaction([&] {
        database_.execute("DELETE FROM WORDBOOK" + kOfWord + " AND OP = 'remove'", who.visible({stored}));
        return database_.update("INSERT OR IGNORE" + kIntoWordBook + "VALUES (?, ?, ?, ?, '', 'add', ?)",
                                {stored, StoredForm::day(now), StoredForm::moment(now),
                                 WordEntry::explanation(StoredForm::text(phonetic), definition), who.current}) > 0;
    });
}

bool KLWordbookManager::addWord(const QString& word, const QString& phonetic, const QString& definition,
                                const QString& date, const QString& time, const QString& timestamp)
{
    const WordBookUsers who = users();
    const QString stored = StoredForm::text(word);
    const bool bare = !phonetic.isEmpty() && !isBracketed(phonetic);
    const QString explanation = WordEntry::explanation(bare ? '[' + phonetic + ']' : phonetic, definition);
    return !KLUtils::isEmpty(word) && database_.transaction([&] {
        const QString take = "UPDATE WORDBOOK SET OP = '', INTP = ?4" + kOfWord;
        return database_.update(take, who.visible({stored, explanation})) > 0 ||
               database_.execute("INSERT" + kIntoWordBook + "VALUES (?, ?, ?, ?, ?, '', ?)",
                                 {stored, date, time, explanation, timestamp, who.current});
    });
}

bool KLWordbookManager::delWord(const QString& word)
{
    return !KLUtils::isEmpty(word) && delWords({word});
}

bool KLWordbookManager::delWords(const QStringList& words)
{
    const WordBookUsers who = users();
    return !words.isEmpty() && database_.transaction([&] {
        for (const QString& word : words) {
            const QVariantList row = who.visible({StoredForm::text(word)});
            database_.execute("UPDATE WORDBOOK SET OP = 'remove'" + kOfWord, row);
            // Logged out, nobody may speak for the last account, so its row just goes.
            database_.execute("DELETE FROM WORDBOOK" + kOfWord + " AND USERNAME <> ?1", row);
            database_.execute("DELETE FROM TAGTABLE" + kOfWord, row);
        }
        return true;
    });
}

bool KLWordbookManager::syncDelWord(const QString& word)
{
    return database_.transaction([&] {
        return delTagForWord(word) &&
               database_.execute("DELETE FROM WORDBOOK WHERE USERNAME IN (?1, ?2, '') AND WORD = ?3",
                                 users().visible({StoredForm::text(word)}));
    });
}

bool KLWordbookManager::updateConflictWord(const QString& word)
{
    return !KLUtils::isEmpty(word) && database_.execute("UPDATE WORDBOOK SET OP = '' WHERE USERNAME = ? AND WORD = ?",
                                                        {users().current, StoredForm::text(word)});
}

KLWordbookManager::Groups KLWordbookManager::getWordsByDate(const QString& tag)
{
    Groups groups;
    database_.forEachRow("SELECT DATE, WORD" + kListed + " ORDER BY TIME DESC", users().visible({tag}),
                         [&](const Database::Row& row) { groups[row.text(0)].append(row.text(1)); });
    return groups;
}

KLWordbookManager::Groups KLWordbookManager::getWordsByAlphabet(const QString& tag)
{
    Groups groups{{"#", {}}, {"ZZ", {}}};
    for (char letter = 'A'; letter <= 'Z'; ++letter)
        groups.insert(QChar(letter), {});
    const auto file = [&](const Database::Row& row) {
        const auto [key, word] = filed(row.text(0));
        groups[key].append(word);
    };
    database_.forEachRow("SELECT DISTINCT WORD" + kListed + " ORDER BY WORD", users().visible({tag}), file);
    return groups;
}

QStringList KLWordbookManager::getTags()
{
    return firstColumn(
        database_.query("SELECT DISTINCT TAG FROM TAGTABLE WHERE USERNAME IN (?1, ?2)", users().visible()));
}

QStringList KLWordbookManager::tagsOfWord(const QString& stored, const WordBookUsers& who)
{
    return firstColumn(
        database_.query("SELECT TAG FROM TAGTABLE" + kOfWord + " AND TAG <> '' ORDER BY rowid", who.visible({stored})));
}

bool KLWordbookManager::addTag(const QString& tag, const QString& word)
{
    const QString insert =
        "INSERT INTO TAGTABLE SELECT ?3, ?4, ?1 WHERE NOT EXISTS (SELECT 1 FROM TAGTABLE" + kOfWord + " AND TAG = ?4)";
    return !KLUtils::isEmpty(tag) && !KLUtils::isEmpty(word) &&
           database_.update(insert, users().visible({StoredForm::text(word), tag})) > 0;
}

bool KLWordbookManager::delTagForWord(const QString& word)
{
    return !KLUtils::isEmpty(word) &&
           database_.execute("DELETE FROM TAGTABLE" + kOfWord, users().visible({StoredForm::text(word)}));
}

std::optional<QString> KLWordbookManager::getLastLoginUser()
{
    return LegacyTables::lastLoginUser(database_);
}

std::optional<QString> KLWordbookManager::getLocalTSForUser(const QString& user)
{
    const QVariant timestamp = database_.value("SELECT TS FROM USERTS WHERE USERNAME = ?", {user});
    return timestamp.isValid() ? std::optional(timestamp.toString()) : std::nullopt;
}

bool KLWordbookManager::copyWordsFromeUser(const QString& from, bool withNoUser, const QString& to)
{
    const QVariantList accounts{from, withNoUser ? QString() : from, to};
    // What the receiver has deleted stays deleted.
    const QString wanted = " FROM WORDBOOK WHERE USERNAME IN (?1, ?2) AND USERNAME <> ?3 AND OP <> 'remove'"
                           " AND WORD NOT IN (SELECT WORD FROM WORDBOOK WHERE USERNAME = ?3 AND OP = 'remove')";
    const QString newTags = " FROM TAGTABLE t WHERE USERNAME IN (?1, ?2) AND WORD IN (SELECT WORD" + wanted +
                            ") AND TAG NOT IN (SELECT TAG FROM TAGTABLE WHERE WORD = t.WORD AND USERNAME = ?3)";
    return database_.transaction([&] {
        database_.execute("UPDATE WORDBOOK SET OP = 'add' WHERE USERNAME = ?3 AND WORD IN (SELECT WORD" + newTags + ')',
                          accounts);
        database_.execute("INSERT INTO TAGTABLE SELECT DISTINCT WORD, TAG, ?3" + newTags, accounts);
        database_.execute("INSERT OR IGNORE" + kIntoWordBook + "SELECT WORD, DATE, TIME, INTP, '', 'add', ?3" + wanted +
                              " ORDER BY rowid",
                          accounts);
        return !withNoUser || to.isEmpty() ||
               database_.execute("DELETE FROM WORDBOOK WHERE USERNAME = '' AND WORD IN (SELECT WORD" + wanted + ')',
                                 accounts);
    });
}

bool KLWordbookManager::hasUnSyncedWords()
{
    return database_
        .value("SELECT 1 FROM WORDBOOK WHERE USERNAME = ? AND OP IN ('add', 'remove') LIMIT 1", {users().current})
        .isValid();
}

QString KLWordbookManager::getActionList(const QString& timestamp)
{
    const WordBookUsers own{users().current};
    QString actions;
    for (const Database::Row& row : database_.query("SELECT WORD, INTP, TIME, OP FROM WORDBOOK WHERE USERNAME = ?"
                                                    " AND OP IN ('add', 'remove') ORDER BY rowid",
                                                    {own.current})) {
        const WordEntry entry{row.text(0), row.text(1)};
        if (row.text(3) == "remove") {
            actions += LegacyActions::remove(entry.word, timestamp);
            continue;
        }
        // Two characters are only the brackets.
        const QString phonetic = entry.phonetic().size() > 2 ? entry.phonetic() : QString();
        actions += LegacyActions::add(
            {entry.word, phonetic, entry.definition(kLineBreak), tagsOfWord(entry.word, own), row.text(2)}, timestamp);
    }
    return LegacyActions::finished(actions, timestamp);
}

std::optional<QString> KLWordbookManager::getActionListFromWord(const QString& word, const QString& timestamp)
{
    const WordBookUsers own{users().current};
    const QString stored = StoredForm::text(word);
    const auto rows = database_.query("SELECT INTP, TIME FROM WORDBOOK" + kOfWord, own.visible({stored}));
    if (rows.empty())
        return std::nullopt;
    QStringList lines = rows.front().text(0).split(WordEntry::kSeparator.toString());
    const QString phonetic = isBracketed(lines.front()) ? lines.takeFirst() : QString();
    const QString translation = lines.isEmpty() ? QString() : lines.join(kLineBreak) + kLineBreak;
    return LegacyActions::add({stored, phonetic, translation, tagsOfWord(stored, own), rows.front().text(1)},
                              timestamp);
}
