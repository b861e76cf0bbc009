#pragma once

#include "KLWordBookManager/KLWordBookSyncDelegate.h"
#include "KLWordBookManager/ReceivedActions.h"
#include "KLWordBookManager/WordEntry.h"
#include "core/SerialQueue.h"

#include <QSet>
#include <QStringList>
#include <QUrl>

#include <chrono>

class KLWordBookDb;
class SavedWords;
class SyncRun;
class WordBookAccounts;

/// The wordbook: the saved words of each account, their review plan, and their sync with the server.
///
/// Operations that take an Owner may be called from any thread. They run on one queue, in the order of the calls, and
/// answer on the main thread; a change is made even if its owner has gone. Those that return their answer wait
/// neither for that queue nor for the file, so they do not see a change that has not been confirmed yet. Until the
/// wordbook is configured, every answer is "no" or empty.
class KLWordBook {
public:
    /// Says whether the change is on disk.
    using Done = std::function<void(bool saved)>;
    template <class Value>
    using Answer = std::function<void(Value)>;

    /// Posted when `hasWord` and `lastSyncNum` have caught up with the launch, a change of account or a sync.
    static inline const QString kWordsRead = QStringLiteral("kWordBookWordsRead");

    static KLWordBook& sharedInstance();

    /// Opens the file of that name in Documents. `syncUrl` is asked at the start of each run; empty means no server.
    void configureWithDbFileName(const QString& fileName, std::function<QUrl()> syncUrl);

    // Words
    void addWord(Owner owner, const QString& word, const QString& phonetic, const QString& definition, Done done = {});
    void delWord(Owner owner, const QString& word, Done done = {});
    void delWords(Owner owner, const QStringList& words, Done done = {});
    /// After the launch and after a change of account it says "no" until `kWordsRead` has been posted.
    bool hasWord(const QString& word) const;

    /// The first words of a list, which come at once however long it is.
    struct Preload {
        WordGroups groups;
        /// How many words the whole list has.
        int total = 0;
    };
    static constexpr int kPreloadedWords = 50;
    void preloadWordListWithCategory(Owner owner, const WordFilter& filter, Answer<Preload> answer);
    void wordListWithCategory(Owner owner, const WordFilter& filter, Answer<WordGroups> answer);
    void getTags(Owner owner, Answer<QStringList> answer);

    /// Raised by whatever may change a list, and lowered by the screen that reloads it.
    bool wordBookIsChanged() const { return changed_; }
    void setWordBookIsChanged(bool changed) { changed_ = changed; }

    // Review plan
    void wordsInReviewPlan(Owner owner, Answer<QSet<QString>> answer);
    /// Puts the `joining` words into the plan and takes the `leaving` ones out.
    void changeReviewPlan(Owner owner, const QStringList& joining, const QStringList& leaving, Done done = {});
    /// The word was remembered: it moves one stage on.
    void setNextProgressForWord(Owner owner, const QString& word, Done done = {});
    /// Lets queued words into the plan, as far as today's quota allows.
    void makeRemWordsToReviewPlan(Owner owner, Done done = {});
    /// The words that are due, the most advanced first.
    void getNeedRemWords(Owner owner, Answer<QList<WordEntry>> answer);
    /// How long until more words fall due (zero if none will), and how many, as the last `getNeedRemWords` found.
    std::chrono::seconds getNearestReviewTime() const;
    int getNearestReviewNum() const;

    // Accounts, on the main thread. A change of account abandons the sync that is running.
    /// Answers `needMergeUser()`.
    bool didLoginWithUser(const QString& account);
    void didLogout();
    /// Whether another account's words were on show before this login, so that the learner may want to keep them.
    bool needMergeUser() const;
    /// Whether that account has any words.
    void hasWordsToMerge(Owner owner, Answer<bool> answer);

    // Sync, on the main thread. A start is refused, with `false` and no report, while another run is under way.
    bool startSync(bool needMerge = false);
    bool startSyncWithDelegate(Owner owner, KLWordBookSyncDelegate* delegate, bool needMerge = false);
    bool isSyncing() const { return syncing_; }
    void hasUnsyncWords(Owner owner, Answer<bool> answer);
    /// Seconds since 1970; 0 if there has been no sync since the login.
    double lastSyncTime() const;
    /// How many of the account's words were in step with the server at the launch, the login or the last run.
    int lastSyncNum() const;
    void updateLastSyncTime();

private:
    struct Observer {
        Owner owner = Owner::app();
        KLWordBookSyncDelegate* delegate = nullptr;
    };

    KLWordBook();

    std::shared_ptr<KLWordBookDb> store() const;
    template <class Value, class Operation>
    void ask(Owner owner, Operation operation, Answer<Value> answer);
    template <class Operation>
    void change(Owner owner, Operation operation, Done done);

    void accountChanged();
    void readWords(Owner owner, std::function<void()> done = {});
    void endSync(std::optional<SyncError> error);
    void report(const QString& notification, std::function<void(KLWordBookSyncDelegate&)> tell = {});
    void reportProgress(int progress);

    mutable std::mutex storeMutex_;
    std::shared_ptr<KLWordBookDb> store_;
    const std::shared_ptr<WordBookAccounts> accounts_;
    const std::shared_ptr<SavedWords> saved_;
    std::atomic<bool> changed_ = false;
    SerialQueue queue_{"wordbook"};

    std::function<QUrl()> syncUrl_;
    std::unique_ptr<SyncRun> run_;
    /// Of a run whose end is still to be reported.
    Lifetime ending_;
    std::atomic<bool> syncing_ = false;
    Observer observer_;
    ReceivedActions received_;
};
