#pragma once

#include <QList>
#include <QString>

#include <optional>

/// The percent-escapings that the servers expect, all over UTF-8.
namespace Percent {

using Fields = QList<std::pair<QString, QString>>;

/// For one value: escapes everything but A–Z a–z 0–9 - . _ ~
QString encode(const QString& text);

/// For a whole address: leaves the characters that give it structure (& = + / ? : ; , @ $ ! * ' ( )) too.
QString encodeLoosely(const QString& text);

/// As an HTML form does: leaves A–Z a–z 0–9 - _ . ! ~ * ' ( ) and writes a blank as "+".
QString encodeForm(const QString& text);

/// Nothing when an escape is incomplete or the bytes are not UTF-8.
std::optional<QString> decode(const QString& text);

/// The same after turning every "+" into a blank.
std::optional<QString> decodeForm(const QString& text);

/// "name=value&name=value" with both escaped by encode(): a query, or the body of a form.
QString query(const Fields& fields);

/// Reads such a text, as decodeForm() does; a field that cannot be decoded is left out.
Fields parseQuery(const QString& query);

} // namespace Percent
