#pragma once

#include "books/model/Column.h"

#include <QMap>

#include <array>

/// Helpers for talking to the reading service: the device's short id, addresses, and lists of entries.
///
/// Nothing calls them yet: the reader asks that service for nothing.
namespace DEUtil {

// ---- The machine id. The forms without an argument answer an empty text or 0 while there is none.

using Mid = std::array<quint8, 4>;

/// Nothing: the service has given this device none.
std::optional<Mid> getMid();
QString getMidStr(const Mid& mid);
/// Masked with a byte of the device's identity.
QString getXmidStr(Mid mid);
quint32 getMidInDecimal(const Mid& mid);
QString getMidStr();
QString getXmidStr();
quint32 getMidInDecimal();

// ---- Addresses. The service's picture hosts are "pic." and "a1.img." to "c8.img." before its own.

/// Nothing: the note service signs no address.
std::optional<QString> getKemlinNoteAuthedUrl(const QString& url);
/// The address of the picture at the size for its `type`, from 0 to 20; `count` pictures share a row. Without a server
/// it stays as it is.
QString getPicUrl(const QString& url, int type, int count);
inline QString getPicServerUrl(const QString& url, int type)
{
    return getPicUrl(url, type, 1);
}
inline QString getBannerUrl(const QString& url, int type, int count)
{
    return getPicUrl(url, type, count);
}

/// Each "key=value", escaped already, joins the query or replaces the key's value.
QString appendQuery2Url(const QString& url, const QStringList& pairs);
QString appendQuery2Url(const QString& url, const QString& query);
/// Not decoded. Only pieces with exactly one "=" count.
QMap<QString, QString> getUrlParams(const QString& url);
/// Puts the service's host, without a scheme, before an address that has none.
QString appendBase2RelativeUrl(const QString& url);

bool isLocalURL(const QString& url);
QString localURLFromPath(const QString& path);

// ---- Entries

using Columns = std::vector<Column>;

QStringList idsFromColumns(const Columns& columns);
/// The books, and the others.
std::pair<Columns, Columns> selectBookColumns(const Columns& columns);
/// Those of the server, and the local ones.
std::pair<Columns, Columns> selectServerColumns(const Columns& columns);
/// The server's entries fill the gaps of `local` in turn; what is left of them follows, and other gaps close.
Columns insertServerColumns(const Columns& server, const std::vector<std::optional<Column>>& local);

/// Empty for an unknown type.
QString fileExtensionOfColumn(const Column& column);
/// A BookFileType, or 6 and 7 for spreadsheets, which the library does not take; otherwise -1.
int fileTypeForFileName(const QString& fileName);

} // namespace DEUtil
