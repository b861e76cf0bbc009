#pragma once

#include <QString>

/// The text with its Traditional characters made Simplified. Usable on any thread.
QString toSimplified(const QString& text);
