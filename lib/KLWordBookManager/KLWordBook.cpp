/*
 * Runs the wordbook's operations on one serial queue and brings their answers back through
 * callbacks. An operation is a lambda over the database and the current users: ask queues it, and
 * change does the same and then raises the changed flag. The queued operations also keep a set of
 * saved words in memory, touched only after the database has succeeded, so that hasWord needs no
 * file access. Login, logout and configuration meet in accountChanged, which ends a running sync
 * and reads the words again. A sync goes from startSyncWithDelegate through SyncRun and readWords
 * to endSync, with its reports posted to the main queue.
 */
#include "KLWordBookManager/KLWordBook.h"

#include "KLWordBookManager/ReviewPlan.h"
#include "KLWordBookManager/ReviewSettings.h"
#include "KLWordBookManager/SavedWords.h"
#include "KLWordBookManager/SyncRun.h"
#include "core/Clock.h"
#include "core/NotificationCenter.h"
#include "core/Setting.h"

namespace {

// Both values live in settings, so lastSyncTime and lastSyncNum can answer without the queue or
// the database.
const Setting<double> syncTime{"kSyncWordTime"};
const Setting<int> syncCount{"kSyncWordNum"};
// Upper bound on the due words that one call of getNeedRemWords asks for.
constexpr int kMostDueWords = 10000;

} // namespace

KLWordBook& KLWordBook::sharedInstance()
{
    // Allocated once and never deleted, so no destructor runs at exit while queued work still uses
    // the members.
    static auto* const shared = new KLWordBook;
    return *shared;
}

KLWordBook::KLWordBook() : accounts_(std::make_shared<WordBookAccounts>()), saved_(std::make_shared<SavedWords>()) {}

void KLWordBook::configureWithDbFileName(const QString& fileName, std::function<QUrl()> syncUrl)
{
    {
        // The lock guards only the pointer. Operations queued earlier hold their own reference to
        // the previous store, which therefore stays open until the last of them has finished.
        const std::lock_guard lock(storeMutex_);
        store_ = std::make_shared<KLWordBookDb>(fileName);
    }
    syncUrl_ = std::move(syncUrl);
    // Comes last, because the reading it starts takes the store that was set above.
    accountChanged();
}

std::shared_ptr<KLWordBookDb> KLWordBook::store() const
{
    const std::lock_guard lock(storeMutex_);
    return store_;
}

template <class Value, class Operation>
void KLWordBook::ask(Owner owner, Operation operation, Answer<Value> answer)
{
    // The store is fixed when the call is made, whereas the users are looked up when the
    // operation's turn comes.
    queue_.run(
        owner,
        [store = store(), accounts = accounts_, operation = std::move(operation)] {
            // Without a store the operation is skipped and a default value is answered: false,
            // zero or an empty container. The callback still runs.
            return store ? operation(*store, accounts->users()) : Value();
        },
        [answer = std::move(answer)](Value value) {
            if (answer)
                answer(std::move(value));
        });
}

// Done is the same type as Answer<bool>, so ask deduces bool here and the operation has to return
// whether it succeeded.
template <class Operation>
void KLWordBook::change(Owner owner, Operation operation, Done done)
{
    ask(owner, std::move(operation), std::move(done));
    // Raised after queueing, so that a list which is read because of it holds the change.
    changed_ = true;
}

void KLWordBook::addWord(Owner owner, const QString& word, const QString& phonetic, const QString& definition,
                         Done done)
{
    const auto add = [word, phonetic, definition, saved = saved_](KLWordBookDb& store, const WordBookUsers& users) {
        // The word and its review record are written together or not at all. If automatic adding
        // is off, the word alone decides the result.
        const bool added = store.database().transaction([&] {
            return store.addWord(users, word, phonetic, definition) &&
                   (!ReviewSettings::addsAutomatically() || ReviewPlan(store, users).addRemForWords({word}));
        });
        // Only a completed transaction reaches the set in memory, so hasWord does not claim a word
        // that failed to be stored.
        if (added)
            saved->add(word);
        return added;
    };
    change(owner, add, std::move(done));
}

void KLWordBook::delWord(Owner owner, const QString& word, Done done)
{
    delWords(owner, {word}, std::move(done));
}

void KLWordBook::delWords(Owner owner, const QStringList& words, Done done)
{
    const auto remove = [words, saved = saved_](KLWordBookDb& store, const WordBookUsers& users) {
        const bool removed = store.deleteWords(users, words);
        if (removed)
            saved->remove(words);
        return removed;
    };
    change(owner, remove, std::move(done));
}

bool KLWordBook::hasWord(const QString& word) const
{
    return saved_->contains(accounts_->users(), word);
}

void KLWordBook::readWords(Owner owner, std::function<void()> done)
{
    const auto read = [saved = saved_](KLWordBookDb& store, const WordBookUsers& users) {
        // The whole set is replaced. Because this runs on the same queue as the changes,
        // everything queued before it is already in the database when it reads.
        saved->replace(users, store.storedWords(users));
        syncCount.set(store.getNumOfSyncedWordForUser(users.current));
        return true;
    };
    // The value type is spelled out because it cannot be deduced from a lambda. The notification
    // follows done, so when a sync ends its listeners already find isSyncing() false.
    ask<bool>(owner, read, [done = std::move(done)](bool) {
        if (done)
            done();
        NotificationCenter::post(kWordsRead);
    });
}

void KLWordBook::preloadWordListWithCategory(Owner owner, const WordFilter& filter, Answer<Preload> answer)
{
    const auto read = [=](KLWordBookDb& store, const WordBookUsers& users) {
        // Both reads belong to one queued operation, so no other operation on the queue can come
        // between them and make the total disagree with the groups.
        return Preload{store.getWords(users, filter, kPreloadedWords), store.getWordsNumWithTag(users, filter.tag)};
    };
    ask(owner, read, std::move(answer));
}

void KLWordBook::wordListWithCategory(Owner owner, const WordFilter& filter, Answer<WordGroups> answer)
{
    const auto read = [=](KLWordBookDb& store, const WordBookUsers& users) {
        // Checked when the operation's turn comes: a full list can be long, and it is not worth
        // reading for an owner that has gone in the meantime.
        return owner.alive() ? store.getWords(users, filter) : WordGroups();
    };
    ask(owner, read, std::move(answer));
}

void KLWordBook::getTags(Owner owner, Answer<QStringList> answer)
{
    ask(owner, [](auto& store, const auto& users) { return store.getAllTags(users); }, std::move(answer));
}

void KLWordBook::wordsInReviewPlan(Owner owner, Answer<QSet<QString>> answer)
{
    const auto read = [](auto& store, const auto& users) { return ReviewPlan(store, users).wordsInReviewPlan(); };
    ask(owner, read, std::move(answer));
}

void KLWordBook::changeReviewPlan(Owner owner, const QStringList& joining, const QStringList& leaving, Done done)
{
    const auto write = [=](KLWordBookDb& store, const WordBookUsers& users) {
        ReviewPlan plan(store, users);
        // One transaction for both lists, so that if the joining words fail, the leaving ones are
        // not taken out either.
        return store.database().transaction(
            [&] { return plan.setNotRemWords(leaving) && plan.addRemForWords(joining); });
    };
    change(owner, write, std::move(done));
}

void KLWordBook::setNextProgressForWord(Owner owner, const QString& word, Done done)
{
    const auto write = [=](auto& store, const auto& users) {
        return ReviewPlan(store, users).setNextProgressForWord(word);
    };
    change(owner, write, std::move(done));
}

void KLWordBook::makeRemWordsToReviewPlan(Owner owner, Done done)
{
    const auto write = [](auto& store, const auto& users) {
        return ReviewPlan(store, users).makeRemWordsToReviewPlan();
    };
    // Goes through ask and not change, so it leaves the changed flag as it is.
    ask(owner, write, std::move(done));
}

void KLWordBook::getNeedRemWords(Owner owner, Answer<QList<WordEntry>> answer)
{
    const auto read = [](auto& store, const auto& users) {
        return ReviewPlan(store, users).getNeedRemWords(kMostDueWords);
    };
    ask(owner, read, std::move(answer));
}

std::chrono::seconds KLWordBook::getNearestReviewTime() const
{
    const std::chrono::milliseconds left(Clock::now().msecsTo(ReviewPlan::nearest().time));
    // Rounds up, so that whoever waits this long does not wake before the words are due: 200 ms
    // left gives 1 second, not 0. A moment 1500 ms in the past rounds to -1 and is raised to zero.
    return std::max(std::chrono::ceil<std::chrono::seconds>(left), std::chrono::seconds::zero());
}

int KLWordBook::getNearestReviewNum() const
{
    return ReviewPlan::nearest().count;
}

bool KLWordBook::didLoginWithUser(const QString& account)
{
    // Has to be compared before logIn replaces the current account. A repeated login to the same
    // account neither abandons a sync nor reads the words again.
    const bool isAnother = account != accounts_->users().current;
    accounts_->logIn(account);
    if (isAnother)
        accountChanged();
    return needMergeUser();
}

void KLWordBook::didLogout()
{
    accounts_->logOut();
    // Zero is what lastSyncTime gives when there has been no sync. Both values are cleared before
    // accountChanged, whose reading sets the count anew.
    syncTime.set(0.0);
    syncCount.set(0);
    accountChanged();
}

void KLWordBook::accountChanged()
{
    if (syncing_)
        endSync(SyncError::Abandoned);
    // These actions are handed to each run, so they are emptied here lest those of the account
    // just left reach the next one.
    received_ = {};
    changed_ = true;
    // No word may be confirmed for an account that the next launch would not know of.
    queue_.post([] { UserDefaults::standard().synchronize(); });
    readWords(Owner::app());
}

bool KLWordBook::needMergeUser() const
{
    return store() && accounts_->users().needMerge();
}

void KLWordBook::hasWordsToMerge(Owner owner, Answer<bool> answer)
{
    const auto read = [](KLWordBookDb& store, const WordBookUsers& users) {
        // Counts as if the previous account were the current one, with an empty tag so that all
        // its words count. If there is nothing to merge, the database is not asked.
        return users.needMerge() && store.getWordsNumWithTag({.current = users.previous}, {}) > 0;
    };
    ask(owner, read, std::move(answer));
}

bool KLWordBook::startSync(bool needMerge)
{
    return startSyncWithDelegate(Owner::app(), nullptr, needMerge);
}

bool KLWordBook::startSyncWithDelegate(Owner owner, KLWordBookSyncDelegate* delegate, bool needMerge)
{
    // Tests and sets the flag in one step. A refused start returns before it touches the observer
    // of the run under way.
    if (syncing_.exchange(true))
        return false;
    // Set before the first report, since report copies the observer at the moment it is called.
    observer_ = {owner, delegate};
    report(WordBookNotification::kStatusChanged);

    const QUrl url = syncUrl_ ? syncUrl_() : QUrl();
    if (url.isEmpty()) {
        endSync(SyncError::NotConfigured);
    } else if (!accounts_->users().loggedIn()) {
        endSync(SyncError::LoginNeeded);
    } else {
        report(WordBookNotification::kSyncStart, &KLWordBookSyncDelegate::wordBookSyncStart);
        // Even a failed run may have handed anonymous words to the account.
        const auto end = [this](auto error) { readWords(ending_, [this, error] { endSync(error); }); };
        run_ = std::make_unique<SyncRun>(SyncRun::Setup{.queue = queue_,
                                                        .store = store(),
                                                        .accounts = accounts_,
                                                        .received = received_,
                                                        .url = url,
                                                        .needMerge = needMerge,
                                                        .onProgress = [this](int value) { reportProgress(value); },
                                                        .onEnd = end});
        changed_ = true;
    }
    // True even if the run ended at once for want of a server address or a login; the caller
    // learns of that through the failure report.
    return true;
}

void KLWordBook::endSync(std::optional<SyncError> error)
{
    run_.reset();
    // Drops a reading that still waits to end this run. Without it, a run abandoned by a change of
    // account would be ended a second time when that reading answers, perhaps in the middle of the
    // next run.
    ending_.renewLifetime();
    syncing_ = false;
    changed_ = true;
    if (error) {
        reportProgress(0);
        report(WordBookNotification::kSyncFailed, [error](auto& delegate) { delegate.wordBookSyncFailed(*error); });
    } else {
        updateLastSyncTime();
        reportProgress(KLWordBookSyncDelegate::kComplete);
        report(WordBookNotification::kSyncDone, &KLWordBookSyncDelegate::wordBookSyncSecuss);
    }
}

/// Queued, so that a listener may start or abandon a run without pulling this one from under its own feet.
void KLWordBook::report(const QString& notification, std::function<void(KLWordBookSyncDelegate&)> tell)
{
    // The observer is copied, so a report goes to the delegate of the run it came from even if
    // another run has started since. The delegate is a bare pointer, hence the check of its owner
    // at delivery. The notification is posted in either case.
    MainQueue::post(Owner::app(), [notification, tell = std::move(tell), observer = observer_] {
        if (tell && observer.delegate && observer.owner.alive())
            tell(*observer.delegate);
        NotificationCenter::post(notification);
    });
}

void KLWordBook::reportProgress(int progress)
{
    report(WordBookNotification::kStatusChanged,
           [progress](auto& delegate) { delegate.wordBookSyncProcessing(progress); });
}

void KLWordBook::hasUnsyncWords(Owner owner, Answer<bool> answer)
{
    const auto read = [](auto& store, const auto& users) { return store.hasUnSyncedWordsForUser(users.current); };
    ask(owner, read, std::move(answer));
}

double KLWordBook::lastSyncTime() const
{
    return syncTime();
}

int KLWordBook::lastSyncNum() const
{
    return syncCount();
}

void KLWordBook::updateLastSyncTime()
{
    syncTime.set(Clock::seconds());
}
