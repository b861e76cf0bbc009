#include "books/markup/TextEncoding.h"

#include <QBuffer>
#include <QRegularExpression>
#include <QStringDecoder>

namespace {

constexpr qint64 kProbeSize = 64 << 10;
constexpr qint64 kLineProbeSize = 1 << 10;
/// Other encodings fail as UTF-8 in most of their characters.
constexpr int kGoodCharactersForEachBad = 10;
constexpr const char* kUtf8 = "UTF-8";
constexpr const char* kFallback = "GB18030";

bool readsAsUtf8(QIODevice& text)
{
    QStringDecoder decoder(QStringDecoder::Utf8);
    qint64 good = 0;
    qint64 bad = 0;
    for (QByteArray block; !(block = text.read(kProbeSize)).isEmpty();) {
        const QString decoded = decoder(block);
        for (const QChar character : decoded) {
            if (character.unicode() >= 0x80)
                ++(character == QChar::ReplacementCharacter ? bad : good);
        }
    }
    return good >= bad * kGoodCharactersForEachBad;
}

/// By the byte order mark. UTF-16 without one shows in its line ends: no other text has a NUL beside them.
std::optional<QStringConverter::Encoding> markedEncoding(const QByteArray& start)
{
    if (const auto marked = QStringConverter::encodingForData(start))
        return marked;
    for (qsizetype at = 0; at + 1 < start.size(); at += 2) {
        if (start[at] == '\n' && start[at + 1] == '\0')
            return QStringConverter::Utf16LE;
        if (start[at] == '\0' && start[at + 1] == '\n')
            return QStringConverter::Utf16BE;
    }
    return std::nullopt;
}

QByteArray declaredEncoding(const QByteArray& markup)
{
    static const QRegularExpression declaration(R"(<(?:\?xml[^>]*encoding|meta[^>]*charset)\s*=\s*["']?([\w-]+))",
                                                QRegularExpression::CaseInsensitiveOption);
    const QByteArray name = declaration.match(QString::fromLatin1(markup.left(2048))).captured(1).toLatin1().toUpper();
    // Pages that say Latin-1, GB 2312 or GBK use the characters of their successors freely.
    if (name == "ISO-8859-1")
        return "windows-1252";
    const bool usable = !name.isEmpty() && !name.startsWith("GB") && !name.startsWith("UTF");
    return usable && QStringDecoder(name).isValid() ? name : QByteArray(kFallback);
}

} // namespace

QByteArray TextEncoding::detect(QIODevice& text)
{
    const auto marked = markedEncoding(text.peek(kLineProbeSize));
    const QByteArray name = marked ? QStringConverter::nameForEncoding(*marked) : readsAsUtf8(text) ? kUtf8 : kFallback;
    text.seek(0);
    return name;
}

QByteArray TextEncoding::markupToUtf8(const QByteArray& markup)
{
    QByteArray utf8;
    if (markup.isValidUtf8()) {
        utf8 = markup.startsWith("\xef\xbb\xbf") ? markup.sliced(3) : markup;
    } else {
        QBuffer buffer;
        buffer.setData(markup);
        buffer.open(QIODevice::ReadOnly);
        const QByteArray detected = detect(buffer);
        utf8 = QString(QStringDecoder(detected == kFallback ? declaredEncoding(markup) : detected)(markup)).toUtf8();
    }
    // The parsers take a NUL for the end.
    return utf8.contains('\0') ? utf8.replace('\0', "") : utf8;
}
