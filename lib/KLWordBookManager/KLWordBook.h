#pragma once

#include "KLWordBookManager/KLWordBookSyncDelegate.h"
#include "KLWordBookManager/WordEntry.h"
#include "core/Lifetime.h"

#include <QSet>
#include <QStringList>
#include <QUrl>

#include <chrono>

/// The wordbook: the saved words of each account, their review plan, and their sync with the server.
///
/// Operations that take an Owner may be called from any thread. They run on one queue, in the order of the calls, and
/// answer on the main thread; a change is made even if its owner has gone. Those that return their answer do not wait
/// for that queue, so they may not see a change that has not been confirmed yet. Until the wordbook is configured,
/// every answer is "no" or empty.
class KLWordBook {
public:
    /// Says whether the change is on disk.
    using Done = std::function<void(bool saved)>;
    template <class Value>
    using Answer = std::function<void(Value)>;

    static KLWordBook& sharedInstance();

    /// Opens the file of that name in Documents. `syncUrl` is asked at the start of each run; empty means no server.
    void configureWithDbFileName(const QString& fileName, std::function<QUrl()> syncUrl);

    // Words
    void addWord(Owner owner, const QString& word, const QString& phonetic, const QString& definition, Done done = {});
    void delWord(Owner owner, const QString& word, Done done = {});
    void delWords(Owner owner, const QStringList& words, Done done = {});
    bool hasWord(const QString& word) const;

    // Accounts, on the main thread. A change of account abandons the sync that is running.
    /// Answers `needMergeUser()`.
    bool didLoginWithUser(const QString& account);
    void didLogout();
    /// Whether another account's words were on show before this login, so that the learner may want to keep them.
    bool needMergeUser() const;

    // Sync, on the main thread. A start is refused, with `false` and no report, while another run is under way.
    bool startSync(bool needMerge = false);
    bool startSyncWithDelegate(Owner owner, KLWordBookSyncDelegate* delegate, bool needMerge = false);
    bool isSyncing() const;
    bool hasUnsyncWords() const;
    /// Seconds since 1970; 0 if there has been no sync since the login.
    double lastSyncTime() const;
    int lastSyncNum() const;
    void updateLastSyncTime();
    /// Recounts the words that are in step with the server, for `lastSyncNum()`.
    void updateLastSyncNum(Owner owner, std::function<void()> done = {});
};
