/*
 * Describes the device to servers; both identifiers rest on one stored UUID, while the network is
 * asked about at each call.
 */
#include "util/DeviceInfo.h"

#include "core/Reachability.h"
#include "core/Setting.h"
#include "util/AppInfo.h"
#include "util/Md5.h"

#include <QSysInfo>
#include <QUuid>

QString DeviceInfo::uniqueDeviceIdentifier()
{
    return Md5::encode(IDFA() + AppInfo::kBundleIdentifier).toLower();
}

QString DeviceInfo::IDFA()
{
    // Worked out once per run. Stored text that is no UUID parses as null and is replaced by a new
    // random one.
    static const auto* const identity = new QString([] {
        const Setting<QString> stored("default_key_device_identity");
        QUuid uuid(stored());
        if (uuid.isNull())
            uuid = QUuid::createUuid();
        const QString text = uuid.toString(QUuid::WithoutBraces).toUpper();
        stored.set(text);
        return text;
    }());
    return *identity;
}

QString DeviceInfo::platform()
{
    return QSysInfo::currentCpuArchitecture();
}

QString DeviceInfo::systemVersion()
{
    return "7.0";
}

QString DeviceInfo::netstate()
{
    // Wi-Fi is asked about first; any other connection counts as "3G".
    return Reachability::isWiFi() ? "WIFI" : Reachability::isConnected() ? "3G" : "NO";
}
