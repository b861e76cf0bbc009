/*
 * Copies three stored switches into public fields and back, through one table that pairs each
 * setting with its field; a changed field is stored only by `saveAds`.
 */
#include "ads/client/PreferenceManager.h"

#include "core/Setting.h"

namespace {

// A new switch needs a row here, or it is neither loaded nor saved.
const std::pair<Setting<bool>, bool PreferenceManager::*> kSwitches[] = {
    {Setting<bool>("homepage_txt_ads", true), &PreferenceManager::hasHomePageTxtAds},
    {Setting<bool>("dict_local_txt_ads", true), &PreferenceManager::hasDictLocalTxtAds},
    {Setting<bool>("dict_net_pic_ads", true), &PreferenceManager::hasDictNetPicAds},
};

} // namespace

PreferenceManager& PreferenceManager::sharedInstance()
{
    static PreferenceManager shared;
    return shared;
}

void PreferenceManager::load()
{
    for (const auto& [setting, field] : kSwitches)
        this->*field = setting();
}

void PreferenceManager::saveAds() const
{
    for (const auto& [setting, field] : kSwitches)
        setting.set(this->*field);
}
