/*
 * Reads the record from the clipboard and writes it back beside the person's own content. Setting
 * the clipboard replaces everything on it, so a write starts from a copy of what is there, adds
 * the record and hands over the whole.
 */
#include "share/brelo/BRPasteboard.h"

#include "clipboard/Clipboard.h"

#include <QClipboard>
#include <QGuiApplication>
#include <QMimeData>

namespace {

/// The largest valid message, with room for a thumbnail and for icons.
constexpr qsizetype kLargestRecord = 12 << 20;
constexpr qsizetype kLongestSavedText = 100'000;

const QString kApps = QStringLiteral("dictInfoApp");
const QString kMessage = QStringLiteral("dictInfoData");
const QString kSavedText = QStringLiteral("dictInfoTempPasteStr");

// The caller owns the result. An earlier record is left out, so that a write with neither apps nor
// message removes it.
QMimeData* copyOfClipboard()
{
    auto* copy = new QMimeData;
    const QMimeData* held = Clipboard::content();
    if (!held)
        return copy;
    // A picture is offered in a dozen formats, all of which Qt makes again from the one.
    if (held->hasImage())
        copy->setImageData(held->imageData());
    for (const QString& format : held->formats()) {
        const bool isPicture = held->hasImage() && (format.startsWith("image/") || format == "application/x-qt-image");
        // Only names that look like content are copied: "text/plain" and
        // "x-kde-passwordManagerHint" pass, "UTF8_STRING" does not. The second has to pass,
        // because write() looks for it in the copy.
        const bool isContent = format.contains('/') || format.startsWith("x-");
        if (isContent && !isPicture && format != BRPasteboard::kType)
            copy->setData(format, held->data(format));
    }
    return copy;
}

} // namespace

BRPasteboard BRPasteboard::read()
{
    const QMimeData* held = Clipboard::content();
    const QByteArray bytes = held ? held->data(kType) : QByteArray();
    QCborParserError problem;
    // The size is checked before anything is parsed. An oversized record becomes an empty map
    // without an error and so gives an empty result too.
    const QCborMap map = bytes.size() > kLargestRecord ? QCborMap() : QCborValue::fromCbor(bytes, &problem).toMap();
    if (problem.error != QCborError::NoError)
        return {};
    return {map[kApps].toMap(), map[kMessage].isMap() ? std::optional(map[kMessage].toMap()) : std::nullopt,
            map[kSavedText].toString().left(kLongestSavedText)};
}

void BRPasteboard::write() const
{
    QMimeData* content = copyOfClipboard();
    // The saved text returns only if the clipboard has no text now; anything copied since then
    // wins.
    if (content->text().isEmpty() && !savedText.isEmpty())
        content->setText(savedText);

    QCborMap map;
    if (!apps.isEmpty())
        map[kApps] = apps;
    if (message) {
        map[kMessage] = *message;
        // Text marked as a password stays on the clipboard but is not repeated inside the record.
        const bool isSecret = content->hasFormat("x-kde-passwordManagerHint");
        if (const QString text = content->text(); !text.isEmpty() && text.size() <= kLongestSavedText && !isSecret)
            map[kSavedText] = text;
    }
    if (!map.isEmpty())
        content->setData(kType, map.toCborValue().toCbor());
    // The clipboard takes ownership of the content.
    QGuiApplication::clipboard()->setMimeData(content);
}
