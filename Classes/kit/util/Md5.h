#pragma once

#include <QString>

/// MD5 digests as 32 hexadecimal digits, for names and checks that need no secrecy. Empty when there is no input.
namespace Md5 {

/// Upper case, of the text's UTF-8 up to its first NUL.
QString encode(const QString& text);

/// Lower case, of the whole file.
QString md5OfFile(const QString& path);

/// Lower case, of eleven samples from the first 4 KB of the file: files that begin alike get the same digest.
QString md5OfFileAcceleration(const QString& path);

} // namespace Md5
