#include "lesson/Captions.h"

#include "core/Json.h"

using namespace std::chrono_literals;

std::optional<Captions> Captions::fromJson(const QString& json)
{
    static const QRegularExpression form(R"(^(\d\d)\D(\d\d)(?:\D(\d{0,3}))?$)");
    const QJsonValue list = Json::parse(json.toUtf8());
    if (!list.isArray())
        return std::nullopt;
    Captions read;
    for (const QJsonValue entry : list.toArray()) {
        const QRegularExpressionMatch time = form.match(entry["time"].toString());
        bool hasId = false;
        const int id = Json::text(entry["id"]).toInt(&hasId);
        if (!time.hasMatch() || !hasId)
            return std::nullopt;
        const auto part = [&](int index) { return time.captured(index).toInt(); };
        read.captions_.push_back({id, part(1) * 1min + part(2) * 1s + part(3) * 10ms});
    }
    return read;
}

std::optional<Captions::Time> Captions::timeFromTimeID(int id) const
{
    const auto found = std::ranges::find(captions_, id, &Caption::id);
    return found == captions_.end() ? std::nullopt : std::optional(found->time);
}

int Captions::captionFromTime(Time time) const
{
    const auto next = firstAfter(time);
    return next == captions_.begin() ? 0 : std::prev(next)->id;
}

std::optional<Captions::Time> Captions::nextStartAfter(Time time) const
{
    const auto next = firstAfter(time);
    return next == captions_.end() ? std::nullopt : std::optional(next->time);
}

std::vector<Captions::Caption>::const_iterator Captions::firstAfter(Time time) const
{
    return std::ranges::find_if(captions_, [time](const Caption& caption) { return caption.time > time; });
}
