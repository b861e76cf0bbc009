#include "KLWordBookManager/ReviewSettings.h"

#include "core/UserDefaults.h"

namespace ReviewSettings {

namespace {

const QString kAutoAddKey = QStringLiteral("default_key_kl_auto_add_rem");
const QString kQuotaKey = QStringLiteral("review_begin_words_total_num");
constexpr int kUsualQuota = 30;

} // namespace

bool addsAutomatically()
{
    return UserDefaults::standard().flag(kAutoAddKey);
}

void setAddsAutomatically(bool adds)
{
    UserDefaults::standard().set(kAutoAddKey, adds);
}

int dailyQuota()
{
    if (UserDefaults::standard().integer(kQuotaKey) == 0)
        setDailyQuota(kUsualQuota);
    return int(UserDefaults::standard().integer(kQuotaKey));
}

void setDailyQuota(int words)
{
    UserDefaults::standard().set(kQuotaKey, words);
}

} // namespace ReviewSettings
