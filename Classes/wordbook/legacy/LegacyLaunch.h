#pragma once

#include "core/Lifetime.h"
#include "wordbooklegacy/WordBookDataBaseHelper.h"

/// The oldest store of the lookup history. Only its table of errors is still of use, to XMLBaikeParser.
class HistoryDataBaseHelper : public KemlinDataBase {
public:
    explicit HistoryDataBaseHelper(const QString& folder);

    bool initDatabase() { return database()->open(); }
};

/// Opens the two oldest stores as the launch once did. Not for a wordbook that KLWordBook has written: the upgrade
/// would rename its accounts.
class LegacyLaunch : private WordBookDatabaseDelegate {
public:
    /// Waits for the files: use it on a worker. `unlock` then runs on the main thread, whether they opened or not.
    void initWordBook(Owner owner, std::function<void()> unlock);

    // Null or empty until then.
    WordBookDataBaseHelper* wordbookDBHelper() { return wordbook_ ? &*wordbook_ : nullptr; }
    HistoryDataBaseHelper* historyDBHelper() { return history_ ? &*history_ : nullptr; }
    const QString& userName() const { return userName_; }
    /// With its mail domain.
    const QString& currentUser() const { return currentUser_; }

private:
    void setCurrentLoginUser(const QString& user) override;
    void initDatabaseFinished() override;

    std::optional<WordBookDataBaseHelper> wordbook_;
    std::optional<HistoryDataBaseHelper> history_;
    QString userName_;
    QString currentUser_;
};
