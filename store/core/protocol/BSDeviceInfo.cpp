/*
 * Gathers facts about the device, the app and the user from settings and system helpers, once, and
 * hands out the same record from then on. A login, a new nickname or a change of network after the
 * first call does not show in it.
 */
#include "storecore/protocol/BSDeviceInfo.h"

#include "core/Percent.h"
#include "settings/AccountServers.h"
#include "settings/DictSettings.h"
#include "stats/StatManager.h"
#include "util/AppInfo.h"
#include "util/DeviceInfo.h"

#include <QNetworkInterface>

namespace {

QString getIPAddress()
{
    // The first match in Qt's order wins when the device has several addresses.
    for (const QHostAddress& address : QNetworkInterface::allAddresses()) {
        if (address.protocol() == QAbstractSocket::IPv4Protocol && !address.isLoopback())
            return address.toString();
    }
    return "error";
}

BSDeviceInfo snapshot()
{
    const DictSettings& settings = DictSettings::sharedInstance();
    return {.deviceID = DeviceInfo::uniqueDeviceIdentifier(),
            .sysVersion = DeviceInfo::systemVersion(),
            .model = StatManager::sharedInstance().model,
            .phoneVersion = DeviceInfo::platform(),
            .ip = getIPAddress(),
            .netstate = DeviceInfo::netstate(),
            .keyFrom = AppInfo::keyfrom(),
            .vendor = AppInfo::kVendor,
            .screen = "568*320",
            .username = Percent::encodeLoosely(AccountServers::nickname()),
            .userID = DeviceInfo::uniqueDeviceIdentifier(),
            .isLoginUser = settings.isLoggedIn()};
}

} // namespace

const BSDeviceInfo& BSDeviceInfo::sharedInstance()
{
    // A local static is initialised once even if threads race for it. The object is never deleted,
    // so references to it stay valid during shutdown.
    static const auto* const shared = new BSDeviceInfo(snapshot());
    return *shared;
}
