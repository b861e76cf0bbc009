#pragma once

#include <QUrl>

namespace DictServer {

/// An address on the dictionary server, with the common request parameters after `pathAndQuery`, which is escaped
/// already. Empty when no server is set.
QUrl url(const QString& pathAndQuery);

QUrl withCommonParameters(QUrl url);

} // namespace DictServer
