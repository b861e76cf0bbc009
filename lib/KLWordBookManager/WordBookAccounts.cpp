/*
 * Keeps the names of the current and the previous account the same in memory and in the settings.
 * The constructor reads both and writes them straight back, which fills in a missing key from its
 * copy. Later changes alter `users_` and save it under one mutex, so the settings are written in
 * the order of the changes.
 */
#include "KLWordBookManager/WordBookAccounts.h"

#include "core/Setting.h"

namespace {

/// A name is kept twice: the copy is what the app's settings read.
struct StoredAccount {
    Setting<QString> own;
    Setting<QString> copy;

    QString read() const { return own.isSet() ? own() : copy(); }
    void write(const QString& account) const
    {
        own.set(account);
        copy.set(account);
    }
};

const StoredAccount currentAccount{Setting<QString>("wb_cur_user_key"), Setting<QString>("default_key_current_user")};
const StoredAccount previousAccount{Setting<QString>("wb_pre_user_key"), Setting<QString>("kLastLoginUser")};

} // namespace

WordBookAccounts::WordBookAccounts() : users_{currentAccount.read(), previousAccount.read()}
{
    save();
}

WordBookUsers WordBookAccounts::users() const
{
    const std::lock_guard lock(mutex_);
    return users_;
}

void WordBookAccounts::logIn(const QString& account)
{
    const std::lock_guard lock(mutex_);
    users_.current = account;
    save();
}

void WordBookAccounts::logOut()
{
    const std::lock_guard lock(mutex_);
    // A second logOut() in a row must leave `previous` alone: after "a" logs out, `current` is
    // empty and would otherwise replace "a".
    if (users_.loggedIn())
        users_ = {.previous = users_.current};
    save();
}

void WordBookAccounts::settle(const QString& account)
{
    const std::lock_guard lock(mutex_);
    if (users_.current == account)
        users_.previous = account;
    save();
}

void WordBookAccounts::save() const
{
    previousAccount.write(users_.previous);
    currentAccount.write(users_.current);
}
