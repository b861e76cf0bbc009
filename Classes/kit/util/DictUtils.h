#pragma once

#include <QString>

/// Places and limits that more than one folder must agree on.
namespace DictUtils {

/// How many books may be downloaded at once.
inline constexpr int kMaxConcurrentJob = 2;

/// The folder of the ads' pictures. It is not created.
QString getImagePath();

/// The text of the packaged script `name`.js; empty when there is none.
QString getPluginJsWithName(const QString& name);

} // namespace DictUtils
