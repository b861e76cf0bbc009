#pragma once

#include "wordbooklegacy/KemlinDataBase.h"

class WordBookDatabaseDelegate {
public:
    virtual ~WordBookDatabaseDelegate() = default;

    virtual void beforeUpdateDatabase() {}
    virtual void setCurrentLoginUser(const QString& user) {}
    /// Also when the file could not be opened.
    virtual void initDatabaseFinished() {}
};

/// The oldest store of the wordbook, which brings a file from before version 1.1.6 up to that version. It waits for the
/// file, and calls its delegate on the caller's thread.
class WordBookDataBaseHelper : public KemlinDataBase {
public:
    /// Accounts of that time could be named without their mail domain.
    static inline const QString kMailDomain = QStringLiteral("@kemlin.example");

    WordBookDataBaseHelper(const QString& folder, WordBookDatabaseDelegate& delegate);

    void initDatabase();
    /// All of it or nothing; what has failed is tried again by the next `initDatabase`.
    bool updateDatabase();
    /// Whether the upgrade found that words had owners already.
    bool hasUsername() const { return hasUsername_; }

    const QString& currentLoginedUser() const { return currentLoginedUser_; }
    /// Among that user's words and the anonymous ones.
    bool isWordInWordBook(const QString& word);

    void loadUser();
    /// False without a name.
    bool saveUserInfo();

    QString userName;

private:
    bool hasColumn(const QString& table, const QString& column);
    bool upgradeRows();
    void findCurrentUser();

    const QString flagPath_;
    WordBookDatabaseDelegate& delegate_;
    Database& database_ = *database();
    QString currentLoginedUser_;
    bool hasUsername_ = false;
};
