#pragma once

#include "KLWordBookManager/WordBookAccounts.h"
#include "core/Database.h"

#include <atomic>

/// The store that came before KLWordBook, on the same file and with the sync protocol of its time. Usable on any
/// thread; every call waits for the file, and one that changes several rows changes all or none.
///
/// It shows the words of whoever is logged in; logged out, the anonymous ones and those of the last account. A word of
/// nothing but white space is never found or taken.
class KLWordbookManager {
public:
    /// Words as they are stored, by day or by initial.
    using Groups = QMap<QString, QStringList>;

    /// Null while the file cannot be opened.
    static KLWordbookManager* sharedInstance();
    /// Calls made inside a transaction of this one join it.
    Database& getDatabase() { return database_; }

    // ---- Words

    bool hasWord(const QString& word);
    /// False too when the user has it already.
    bool addWord(const QString& word, const QString& phonetic, const QString& definition);
    /// One that comes from the server.
    bool addWord(const QString& word, const QString& phonetic, const QString& definition, const QString& date,
                 const QString& time, const QString& timestamp);
    bool delWord(const QString& word);
    bool delWords(const QStringList& words);
    std::optional<std::pair<QString, QString>> getPhoneticAndDefinitionOfWord(const QString& word);

    /// Of those with the tag, or of all when it is empty. Within a day the newest come first.
    Groups getWordsByDate(const QString& tag);
    /// Always with the keys "A" to "Z", "#" and, for blank words, "ZZ".
    Groups getWordsByAlphabet(const QString& tag);

    QStringList getTags();
    /// False too when the word has it already.
    bool addTag(const QString& tag, const QString& word);
    bool delTagForWord(const QString& word);

    // ---- Accounts

    const QString& username() const { return username_; }
    /// Stands in for the current user while the settings name none.
    const QString& currentLoginUser() const { return currentLoginUser_; }
    std::optional<QString> getLastLoginUser();
    std::optional<QString> getLocalTSForUser(const QString& user);
    /// With their tags, as additions still to be sent. The anonymous words, if they are wanted, are moved.
    bool copyWordsFromeUser(const QString& from, bool withNoUser, const QString& to);

    // ---- Syncing

    bool hasUnSyncedWords();
    QString getActionList(const QString& timestamp);
    std::optional<QString> getActionListFromWord(const QString& word, const QString& timestamp);
    /// The server has confirmed the deletion.
    bool syncDelWord(const QString& word);
    /// The server's version holds.
    bool updateConflictWord(const QString& word);

    /// Version 4.0.2 could mark many words as deleted by mistake. This looks for that, in up to three launches.
    void initDatabaseFinished();
    bool needFix() const { return needFix_; }
    /// Takes back every deletion that has not been sent.
    bool fixRemove();

private:
    KLWordbookManager();

    bool initWordbook();
    WordBookUsers users() const;
    QStringList tagsOfWord(const QString& stored, const WordBookUsers& users);

    Database database_;
    QString username_;
    QString currentLoginUser_;
    std::atomic<bool> needFix_ = false;
};
