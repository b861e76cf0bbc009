/*
 * Keeps the visible words in stored form, together with the accounts they belong to, behind one
 * mutex. replace sets both at once, so contains cannot match new accounts against old words.
 */
#include "KLWordBookManager/SavedWords.h"

#include "KLWordBookManager/StoredForm.h"

void SavedWords::replace(const WordBookUsers& users, QSet<QString> stored)
{
    const std::lock_guard lock(mutex_);
    accounts_ = users.visible();
    // The old set leaves in the parameter, which outlives the lock, so freeing a long list does
    // not hold up readers.
    words_.swap(stored);
}

void SavedWords::add(const QString& word)
{
    const std::lock_guard lock(mutex_);
    words_.insert(StoredForm::text(word));
}

void SavedWords::remove(const QStringList& words)
{
    for (const QString& word : words) {
        // Locked anew for each word, so that readers get in between.
        const std::lock_guard lock(mutex_);
        words_.remove(StoredForm::text(word));
    }
}

bool SavedWords::contains(const WordBookUsers& users, const QString& word) const
{
    const std::lock_guard lock(mutex_);
    return accounts_ == users.visible() && words_.contains(StoredForm::text(word));
}
