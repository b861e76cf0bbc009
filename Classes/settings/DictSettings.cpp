/*
 * Builds the shared settings on first use and never destroys them, so code that runs during exit
 * can still read them.
 */
#include "settings/DictSettings.h"

DictSettings& DictSettings::sharedInstance()
{
    static auto* const shared = new DictSettings;
    return *shared;
}

bool DictSettings::saveSettings() const
{
    return UserDefaults::standard().synchronize();
}

QString DictSettings::lastLoginUser() const
{
    return lastLoginUser_.isSet() ? lastLoginUser_() : authUserName();
}

void DictSettings::setLastLoginUser(const QString& user) const
{
    lastLoginUser_.set(user);
}
