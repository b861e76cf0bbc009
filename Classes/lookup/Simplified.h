#pragma once

#include <QString>

// Usable on any thread.

/// The text with its Traditional characters made Simplified.
QString toSimplified(const QString& text);
/// The same by the standard of Taiwan, where 著 stands for 着 too.
QString toSimplifiedFromTaiwan(const QString& text);
