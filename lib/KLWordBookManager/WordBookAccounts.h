#pragma once

#include <QVariantList>

#include <mutex>

/// Whose words are on show. Words saved while nobody is logged in belong to the empty name.
struct WordBookUsers {
    QString current;
    /// The account that was logged in last, or the current one once it has synced.
    QString previous;

    bool loggedIn() const { return !current.isEmpty(); }
    bool needMerge() const { return loggedIn() && !previous.isEmpty() && previous != current; }

    /// The parameters of a statement that picks the visible rows with "USERNAME IN (?1, ?2)": the account's own, or,
    /// logged out, the anonymous ones and those of the previous account. `more` are ?3 and onwards.
    QVariantList visible(const QVariantList& more = {}) const
    {
        return QVariantList{current, loggedIn() ? current : previous} + more;
    }
};

/// The current and the previous account, kept in the user defaults. Usable on any thread.
class WordBookAccounts {
public:
    WordBookAccounts();

    WordBookUsers users() const;

    void logIn(const QString& account);
    void logOut();
    /// The previous account's words have been kept or declined, unless `account` is no longer logged in.
    void settle(const QString& account);

private:
    void save() const;

    mutable std::mutex mutex_;
    WordBookUsers users_;
};
