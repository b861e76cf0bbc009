#include "KLWordBookManager/WordBookAccounts.h"

#include "core/UserDefaults.h"

namespace {

// Each name is kept twice: the second key is the one that the app's settings read.
const QStringList kCurrentKeys = {"wb_cur_user_key", "default_key_current_user"};
const QStringList kPreviousKeys = {"wb_pre_user_key", "kLastLoginUser"};

QString read(const QStringList& keys)
{
    const UserDefaults& defaults = UserDefaults::standard();
    return defaults.text(keys[0], defaults.text(keys[1]));
}

void write(const QStringList& keys, const QString& account)
{
    for (const QString& key : keys)
        UserDefaults::standard().set(key, account);
}

} // namespace

WordBookAccounts::WordBookAccounts() : users_{read(kCurrentKeys), read(kPreviousKeys)}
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
    write(kPreviousKeys, users_.previous);
    write(kCurrentKeys, users_.current);
}
