#pragma once

#include <QString>

/// A time as the store sends it, in milliseconds, as "2014-05"; empty for none and for "0".
QString monthText(const QString& milliseconds);
