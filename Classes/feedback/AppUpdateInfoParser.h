#pragma once

#include <QVariantMap>

/// What the server says of the newest version. A field that it left out is empty.
struct AppUpdateInfo {
    QString latestversion;
    QString downloadurl;
    /// Under its heading, one line a change.
    QString release_note;
    QString event_count_to_rate;

    /// By the names of the fields, without the empty ones.
    QVariantMap toMap() const;
    static AppUpdateInfo fromMap(const QVariantMap& map);

    /// Than the version that is running.
    bool isNewer() const;
};

namespace AppUpdateInfoParser {

/// Nothing when the answer is not well-formed XML.
std::optional<AppUpdateInfo> parse(const QByteArray& xml);

} // namespace AppUpdateInfoParser
