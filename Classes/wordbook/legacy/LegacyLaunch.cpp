/*
 * Opens the wordbook and then the history, and only then posts `unlock`. The wordbook calls back
 * while it opens, on the same thread, and those calls fill the two names kept here.
 */
#include "wordbooklegacy/LegacyLaunch.h"

#include "core/MainQueue.h"
#include "core/Paths.h"

HistoryDataBaseHelper::HistoryDataBaseHelper(const QString& folder)
    : KemlinDataBase(folder, "historyPro.db", "查词历史", [](Database& database) {
          return database.execute("CREATE TABLE IF NOT EXISTS ERRORTRACE (ERR TEXT, TYPE TEXT, TIME TEXT)");
      })
{
}

void LegacyLaunch::initWordBook(Owner owner, std::function<void()> unlock)
{
    wordbook_.emplace(Paths::documents(), static_cast<WordBookDatabaseDelegate&>(*this)).initDatabase();
    history_.emplace(Paths::documents()).initDatabase();
    MainQueue::post(owner, std::move(unlock));
}

void LegacyLaunch::setCurrentLoginUser(const QString& user)
{
    currentUser_ = user.isEmpty() || user.contains('@') ? user : user + WordBookDataBaseHelper::kMailDomain;
}

void LegacyLaunch::initDatabaseFinished()
{
    userName_ = wordbook_->userName;
}
