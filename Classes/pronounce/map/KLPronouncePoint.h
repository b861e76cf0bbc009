#pragma once

#include "pronounce/world/KLPronounceData.h"
#include "ui/controls/MapView.h"

/// A recording at its place on the map, and the others that its pin stands for.
struct KLPronouncePoint {
    /// Pins closer than this in both directions would overlap.
    static constexpr QSizeF kPinSize{32, 47};

    /// Nothing when the recording has no place, or one that is not on the Earth.
    static std::optional<KLPronouncePoint> readData(const Recording& data);

    /// Merges each point into the first before it whose pin its own would overlap.
    static QList<KLPronouncePoint> grouped(const QList<KLPronouncePoint>& points,
                                           const std::function<QPointF(Coordinate)>& pointFor);

    /// The picture of the country's pin, or the plain one for any other country and for a group from several.
    QString imageName() const;

    Recording data;
    Coordinate coordinate;
    /// How many others are merged into it.
    int num = 0;
    bool isMultiCountry = false;
};
