#pragma once

#include <QByteArray>

class QIODevice;

/// Finds out how a text is encoded. The answers are names that QStringDecoder knows.
namespace TextEncoding {

/// By its byte order mark or its wide line ends; else UTF-8 if it reads as that, apart from a stray byte or two; else
/// Windows-1252 or GB 18030. Reads the device to its end, a block at a time, and rewinds it.
QByteArray detect(QIODevice& text);

/// A page or a package document as UTF-8. What it declares counts only when it does not read as UTF-8, since
/// converters often leave an old declaration behind.
QByteArray markupToUtf8(const QByteArray& markup);

} // namespace TextEncoding
