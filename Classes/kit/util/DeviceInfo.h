#pragma once

#include <QString>

/// The device as the servers know it. Its identity is one random value, made on first use and stored.
namespace DeviceInfo {

/// 32 lower-case hexadecimal digits.
QString uniqueDeviceIdentifier();
/// The advertising identifier, a UUID.
QString IDFA();
/// The hardware model.
QString platform();
/// The level of the platform layer, by which servers choose their layouts.
QString systemVersion();
/// The kind of network as the statistics name it: "WIFI", "3G" or "NO".
QString netstate();

} // namespace DeviceInfo
