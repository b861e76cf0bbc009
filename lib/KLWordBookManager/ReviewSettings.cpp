/*
 * Keeps the learner's choices about the review plan in settings under fixed keys.
 */
#include "KLWordBookManager/ReviewSettings.h"

#include "core/Setting.h"

namespace ReviewSettings {

namespace {

const Setting<bool> autoAdd{"default_key_kl_auto_add_rem"};
const Setting<int> quota{"review_begin_words_total_num"};
constexpr int kUsualQuota = 30;

} // namespace

bool addsAutomatically()
{
    return autoAdd();
}

void setAddsAutomatically(bool adds)
{
    autoAdd.set(adds);
}

int dailyQuota()
{
    // A quota of 0 stands for not chosen: it is replaced by 30 and stored, so setDailyQuota(0)
    // brings back the usual quota.
    if (quota() == 0)
        setDailyQuota(kUsualQuota);
    return quota();
}

void setDailyQuota(int words)
{
    quota.set(words);
}

} // namespace ReviewSettings
