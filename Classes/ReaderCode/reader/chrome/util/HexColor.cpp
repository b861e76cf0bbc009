/*
 * Turns a hex string into a colour, pair by pair, with the opacity held between 0 and 1.
 * "0xFF8000" gives 255, 128, 0.
 */
#include "readerchrome/util/HexColor.h"

#include "ui/view/Theme.h"

namespace {

/// Reads as far as the digits go.
int scanPair(QStringView pair)
{
    bool whole = false;
    const int number = int(pair.toUInt(&whole, 16));
    // A pair that fails as a whole counts by its first digit alone: "4g" is 4, not 64.
    return whole ? number : int(pair.first(1).toUInt(nullptr, 16));
}

} // namespace

QColor colorWithHexString(const QString& text, double alpha)
{
    QStringView digits = QStringView(text).trimmed();
    if (digits.startsWith(u"0x", Qt::CaseInsensitive))
        digits = digits.sliced(2);
    if (digits.size() != 6)
        return Color::clear;
    const QColor color(scanPair(digits.first(2)), scanPair(digits.sliced(2, 2)), scanPair(digits.last(2)));
    return Color::withOpacity(color, std::clamp(alpha, 0.0, 1.0));
}
