#pragma once

#include "ui/view/Theme.h"

/// The font in which `text` is set, since its language decides how wide the quotes are.
QFont fontFor(TextStyle style, const QString& text);
