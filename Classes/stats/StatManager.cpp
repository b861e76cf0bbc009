#include "stats/StatManager.h"

#include "settings/DictSettings.h"
#include "util/AppInfo.h"
#include "util/DeviceInfo.h"

#include <QDir>
#include <QUrl>

namespace {

/// The servers expect this word for a value that is not known.
QString orNull(const QString& value)
{
    return value.isEmpty() ? "(null)" : value;
}

/// Of the reserved characters only those are escaped with which a nickname could end its field and begin another.
QString fragment(std::initializer_list<std::pair<const char*, QString>> fields)
{
    QString text;
    for (const auto& [key, value] : fields)
        text += QString("&") + key + '=' + QUrl::toPercentEncoding(value, "!*'();/?:@$,");
    return text;
}

} // namespace

StatManager& StatManager::sharedInstance()
{
    static auto* const shared = new StatManager;
    return *shared;
}

StatManager::StatManager()
    : deviceID(DeviceInfo::uniqueDeviceIdentifier()), macID(deviceID), sysVersion(DeviceInfo::systemVersion()),
      model(DeviceInfo::platform())
{
}

QString StatManager::commonParam() const
{
    const auto& settings = DictSettings::sharedInstance();
    return fragment({
        {"client", "mobile"},
        {"keyfrom", AppInfo::keyfrom()},
        {"imei", macID},
        {"model", model},
        {"deviceid", deviceID},
        {"mid", sysVersion},
        {"username", orNull(settings.lastLoginUser())},
        {"vendor", AppInfo::kVendor},
        {"abtest", orNull(settings.abTest())},
        {"userid", settings.authUserId()},
        {"idfa", DeviceInfo::IDFA()},
    });
}

QString StatManager::getDictCommonPara() const
{
    const auto& settings = DictSettings::sharedInstance();
    return fragment({
        {"keyfrom", AppInfo::keyfrom()},
        {"imei", macID},
        {"model", model},
        {"deviceid", deviceID},
        {"mid", sysVersion},
        {"username", orNull(settings.isLoggedIn() ? settings.authUserName() : QString())},
        {"vendor", AppInfo::kVendor},
        {"userid", settings.authUserId()},
    });
}

bool StatManager::OCRSupported()
{
    return !QDir("/dev").entryList({"video*"}, QDir::System).isEmpty();
}
