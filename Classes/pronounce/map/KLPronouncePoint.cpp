#include "pronounce/map/KLPronouncePoint.h"

namespace {

bool isInChina(const KLPronounceData& data)
{
    return data.countryName.startsWith("中国");
}

} // namespace

std::optional<KLPronouncePoint> KLPronouncePoint::readData(const Recording& data)
{
    static const QRegularExpression pair(R"(^\s*([-+]?(?:\d+\.?\d*|\.\d+))[^,]*,\s*([-+]?(?:\d+\.?\d*|\.\d+)))");
    const QRegularExpressionMatch match = pair.match(data->location);
    const Coordinate place{match.captured(1).toDouble(), match.captured(2).toDouble()};
    // Nobody speaks from 0, 0: it lies in the ocean, and is what stands for "unknown".
    if ((place.latitude == 0 && place.longitude == 0) || std::abs(place.latitude) > 90 ||
        std::abs(place.longitude) > 180)
        return {};
    return KLPronouncePoint{data, place};
}

QList<KLPronouncePoint> KLPronouncePoint::grouped(const QList<KLPronouncePoint>& points,
                                                  const std::function<QPointF(Coordinate)>& pointFor)
{
    QList<KLPronouncePoint> groups;
    std::vector<QPointF> places;
    for (const KLPronouncePoint& point : points) {
        const QPointF place = pointFor(point.coordinate);
        const auto overlapped = std::ranges::find_if(places, [place](QPointF other) {
            return std::abs(other.x() - place.x()) < kPinSize.width() &&
                   std::abs(other.y() - place.y()) < kPinSize.height();
        });
        if (overlapped == places.end()) {
            groups.append(point);
            places.push_back(place);
            continue;
        }
        KLPronouncePoint& head = groups[overlapped - places.begin()];
        ++head.num;
        if (head.data->country != point.data->country && !(isInChina(*head.data) && isInChina(*point.data)))
            head.isMultiCountry = true;
    }
    return groups;
}

QString KLPronouncePoint::imageName() const
{
    static const QHash<QString, QString> pictures{{"United States", "map_us"},    {"United Kingdom", "map_england"},
                                                  {"Australia", "map_australia"}, {"Brazil", "map_brazil"},
                                                  {"Canada", "map_canada"},       {"China", "map_china"},
                                                  {"France", "map_france"},       {"Germany", "map_germany"},
                                                  {"Italy", "map_italy"},         {"Japan", "map_japan"},
                                                  {"Korea", "map_korea"},         {"Netherland", "map_netherland"},
                                                  {"Russia", "map_russia"},       {"Spain", "map_spain"},
                                                  {"Sweden", "map_sweden"}};
    if (isMultiCountry)
        return "map";
    return pictures.value(data->country, isInChina(*data) ? "map_china" : "map");
}
