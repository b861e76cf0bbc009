#include "stats/StatManager.h"

#include "core/Paths.h"
#include "settings/AccountServers.h"
#include "settings/DictSettings.h"
#include "settings/Servers.h"
#include "util/AppInfo.h"
#include "util/DeviceInfo.h"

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
      phoneVersion(DeviceInfo::platform()), model(version2platform(phoneVersion))
{
}

QString StatManager::version2platform(const QString& phoneVersion)
{
    // A star stands for any ending.
    static constexpr std::pair<QStringView, const char*> kModels[] = {
        {u"iPhone1,1", "iPhone1G"}, {u"iPhone1,2", "iPhone3G"}, {u"iPhone2*", "iPhone3GS"}, {u"iPhone3*", "iPhone4"},
        {u"iPhone4*", "iPhone4S"},  {u"iPhone5*", "iPhone5"},   {u"iPod1*", "iPodTouch1G"}, {u"iPod2*", "iPodTouch2G"},
        {u"iPod3*", "iPodTouch3G"}, {u"iPod4*", "iPodTouch4G"}, {u"iPad1*", "iPad"},        {u"iPad2*", "iPad2"},
        {u"iPad3*", "iPad3"},
    };
    for (const auto& [pattern, name] : kModels) {
        if (pattern.endsWith(u'*') ? phoneVersion.startsWith(pattern.chopped(1)) : phoneVersion == pattern)
            return name;
    }
    return phoneVersion;
}

bool StatManager::isFitForOCR(const QString& sysVersion, const QString& model)
{
    const QStringList unfit{"iPhone1G",    "iPhone3G",    "iPodTouch1G", "iPodTouch2G",
                            "iPodTouch3G", "iPodTouch4G", "iPad2",       "iPad3"};
    return sysVersion.section('.', 0, 0).toInt() >= 4 && !unfit.contains(model);
}

QString StatManager::statsFilePath()
{
    return Paths::documents("stats.plist");
}

QString StatManager::commonParam() const
{
    return fragment({
        {"client", "mobile"},
        {"keyfrom", AppInfo::keyfrom()},
        {"imei", macID},
        {"model", model},
        {"deviceid", deviceID},
        {"mid", sysVersion},
        {"username", orNull(AccountServers::lastLoginUser())},
        {"vendor", AppInfo::kVendor},
        {"abtest", orNull(DictSettings::sharedInstance().abTest())},
        {"userid", AccountServers::userId()},
        {"idfa", DeviceInfo::IDFA()},
    });
}

QString StatManager::getDictCommonPara() const
{
    return fragment({
        {"keyfrom", AppInfo::keyfrom()},
        {"imei", macID},
        {"model", model},
        {"deviceid", deviceID},
        {"mid", sysVersion},
        {"username", orNull(AccountServers::nickname())},
        {"vendor", AppInfo::kVendor},
        {"userid", AccountServers::userId()},
    });
}

QString StatManager::adClientFields() const
{
    return fragment({{"req", AppInfo::keyfrom()}, {"uid", macID}, {"syndid", "55"}}).sliced(1);
}

QString StatManager::adListRequest(const QString& slot, QSizeF screen) const
{
    const QString pixels = QString("&width=%1&height=%2").arg(2 * int(screen.width())).arg(2 * int(screen.height()));
    return "/imp/request.s?" + adClientFields() + '&' + slot + pixels + commonParam();
}

QString StatManager::adLogRequest() const
{
    return "/imp/request.s?op=ms&" + adClientFields() + commonParam();
}

QUrl StatManager::getBootAdsUrlString(QSizeF screen) const
{
    return Servers::url(Server::Ads, adListRequest("memberid=420", screen));
}
