/*
 * Hashes texts and files with MD5; a file that cannot be opened gives an empty text instead of a
 * digest.
 */
#include "util/Md5.h"

#include <QCryptographicHash>
#include <QFile>

QString Md5::encode(const QString& text)
{
    if (text.isEmpty())
        return {};
    // A text that begins with NUL passes the check above and gives the digest of no bytes.
    const QByteArray bytes = text.section(QChar::Null, 0, 0).toUtf8();
    return QCryptographicHash::hash(bytes, QCryptographicHash::Md5).toHex().toUpper();
}

QString Md5::md5OfFile(const QString& path)
{
    QFile file(path);
    QCryptographicHash hash(QCryptographicHash::Md5);
    return file.open(QFile::ReadOnly) && hash.addData(&file) ? hash.result().toHex() : QByteArray();
}

QString Md5::md5OfFileAcceleration(const QString& path)
{
    constexpr int kSamples = 11;
    constexpr int kSampleSize = 128;
    constexpr int kStride = 384;

    QFile file(path);
    if (!file.open(QFile::ReadOnly))
        return {};
    QCryptographicHash hash(QCryptographicHash::Md5);
    // Samples begin at 0, 384 and so on to 3840, and the last ends at 3968. Those past the end of
    // a short file add nothing.
    for (int sample = 0; sample < kSamples && file.seek(sample * kStride); ++sample)
        hash.addData(file.read(kSampleSize));
    return hash.result().toHex();
}
