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
constexpr const char* kChinese = "GB18030";
constexpr const char* kLatin = "windows-1252";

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

/// In Latin text the bytes that are not ASCII stand alone, as accents, quotation marks and dashes do. Those of Chinese
/// characters come in pairs or longer runs.
bool readsAsLatin(QIODevice& text)
{
    qint64 alone = 0;
    qint64 runs = 0;
    qint64 length = 0;
    for (QByteArray block; !(block = text.read(kProbeSize)).isEmpty();) {
        for (const char byte : block) {
            if (byte & 0x80) {
                ++length;
                continue;
            }
            alone += length == 1;
            runs += length > 1;
            length = 0;
        }
    }
    return alone > runs;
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

/// Empty when the markup names none, or one that it does not use.
QByteArray declaredEncoding(const QByteArray& markup)
{
    static const QRegularExpression declaration(R"(<(?:\?xml[^>]*encoding|meta[^>]*charset)\s*=\s*["']?([\w-]+))",
                                                QRegularExpression::CaseInsensitiveOption);
    const QByteArray name = declaration.match(QString::fromLatin1(markup.left(2048))).captured(1).toLatin1().toUpper();
    // Pages that say Latin-1, GB 2312 or GBK use the characters of their successors freely.
    if (name == "ISO-8859-1")
        return kLatin;
    if (name.startsWith("GB"))
        return kChinese;
    const bool usable = !name.isEmpty() && !name.startsWith("UTF") && QStringDecoder(name).isValid();
    return usable ? name : QByteArray();
}

} // namespace

QByteArray TextEncoding::detect(QIODevice& text)
{
    if (const auto marked = markedEncoding(text.peek(kLineProbeSize)))
        return QStringConverter::nameForEncoding(*marked);
    const auto reads = [&](bool (*as)(QIODevice&)) {
        const bool does = as(text);
        text.seek(0);
        return does;
    };
    return reads(readsAsUtf8) ? kUtf8 : reads(readsAsLatin) ? kLatin : kChinese;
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
        QByteArray encoding = detect(buffer);
        const bool isGuess = encoding == kChinese || encoding == kLatin;
        if (const QByteArray declared = isGuess ? declaredEncoding(markup) : QByteArray(); !declared.isEmpty())
            encoding = declared;
        utf8 = QString(QStringDecoder(encoding)(markup)).toUtf8();
    }
    // The parsers take a NUL for the end.
    return utf8.contains('\0') ? utf8.replace('\0', "") : utf8;
}
