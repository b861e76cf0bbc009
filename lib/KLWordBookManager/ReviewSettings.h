#pragma once

/// What a learner chooses about the review plan. Usable on any thread.
namespace ReviewSettings {

/// Whether every added word joins the plan.
bool addsAutomatically();
void setAddsAutomatically(bool adds);

/// How many words may join the plan in one day; the rest wait.
int dailyQuota();
void setDailyQuota(int words);

} // namespace ReviewSettings
