#pragma once

#include "ui/view/Theme.h"

/// Device pixels to the unit in which Qt has a snapshot's size and a page's scroll position: points, since Qt 6.8.
inline double scaleInQt()
{
    return QT_VERSION < QT_VERSION_CHECK(6, 8, 0) ? Metric::scale() : 1;
}
