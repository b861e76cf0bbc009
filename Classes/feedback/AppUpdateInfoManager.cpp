/*
 * Fetches update information from the site, keeps it in memory and writes it to a property list
 * with the time of the last answer. checkAppUpdatePeriod compares that time with the clock before
 * it lets checkAppUpdate send a request, and isAppUpdated clears the stored information once it
 * names nothing newer.
 */
#include "feedback/AppUpdateInfoManager.h"

#include "core/Clock.h"
#include "core/Paths.h"
#include "core/PropertyList.h"
#include "core/WorkQueues.h"
#include "feedback/MobileSite.h"

namespace {

constexpr qint64 kPeriodSeconds = 86400;
constexpr auto kDateKey = "checkUpdateInfoDate";

QString filePath()
{
    return Paths::documents("appUpdateInfo.plist");
}

} // namespace

AppUpdateInfoManager& AppUpdateInfoManager::sharedInstance()
{
    static auto* const shared = new AppUpdateInfoManager;
    return *shared;
}

AppUpdateInfoManager::AppUpdateInfoManager()
{
    const QVariantMap stored = PropertyList::read(filePath()).toMap();
    info_ = AppUpdateInfo::fromMap(stored);
    checkUpdateInfoDate_ = stored[kDateKey].toDateTime();
    // Without a stored date the last check is set exactly one period back, so the first
    // needCheckAppUpdate is already true.
    if (!checkUpdateInfoDate_.isValid()) {
        checkUpdateInfoDate_ = Clock::now().addSecs(-kPeriodSeconds);
        save();
    }
}

void AppUpdateInfoManager::save() const
{
    QVariantMap stored = info_.toMap();
    stored.insert(kDateKey, checkUpdateInfoDate_);
    // The map is captured by value, so later changes to info_ do not affect a write that is still
    // waiting.
    lowPriorityQueue().post([stored] { PropertyList::write(filePath(), stored); });
}

void AppUpdateInfoManager::checkAppUpdate(Owner owner, Done done)
{
    // toMap leaves out empty fields, so at least three of the four must be filled for info_ to be
    // replaced. A shorter answer still renews the date; a failed check does not, so the next
    // periodic call asks again.
    const auto keep = [this, done](const std::optional<AppUpdateInfo>& answer) {
        if (answer) {
            // A fragment does not displace a whole answer.
            if (answer->toMap().size() > 2)
                info_ = *answer;
            checkUpdateInfoDate_ = Clock::now();
            save();
        }
        done(answer);
    };
    MobileSite::send(owner, MobileSite::AppUpdateInfoEvent(), Owner(lifetime_).guard(keep));
}

bool AppUpdateInfoManager::needCheckAppUpdate() const
{
    return checkUpdateInfoDate_.secsTo(Clock::now()) >= kPeriodSeconds;
}

void AppUpdateInfoManager::checkAppUpdatePeriod(Owner owner, Done done)
{
    if (needCheckAppUpdate())
        checkAppUpdate(owner, std::move(done));
}

bool AppUpdateInfoManager::isAppUpdated()
{
    // An equal version is not newer either, so the stored answer is dropped as soon as the app has
    // reached it.
    if (info_.isNewer())
        return false;
    info_ = {};
    save();
    return true;
}
