#pragma once

#include "ui/view/Theme.h"

#include <QLibraryInfo>

/// Device pixels to the unit in which Qt has a snapshot's size and a page's scroll position: points, since Qt 6.8.
inline double scaleInQt()
{
    return QLibraryInfo::version() < QVersionNumber(6, 8) ? Metric::scale() : 1;
}
