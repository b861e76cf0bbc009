#pragma once

#include <QString>

/// What the store and its pages are told about the device and the user: a snapshot, taken when it is first asked for.
struct BSDeviceInfo {
    static const BSDeviceInfo& sharedInstance();

    QString deviceID;
    QString sysVersion;
    QString model;
    QString phoneVersion;
    /// IPv4, or "error".
    QString ip;
    QString netstate;
    QString keyFrom;
    QString vendor;
    /// "height*width" in points.
    QString screen;
    /// Percent-escaped.
    QString username;
    QString userID;
    bool isLoginUser = false;
};
