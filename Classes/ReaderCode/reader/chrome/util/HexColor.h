#pragma once

#include <QColor>

/// "RRGGBB" or "0xRRGGBB", in any case and with blanks around it. Any other length is clear; a pair that is no number
/// counts 0.
QColor colorWithHexString(const QString& text, double alpha = 1);
