#pragma once

#include <QString>

#include <chrono>
#include <optional>
#include <vector>

/// When each sentence of a sound begins.
class Captions {
public:
    using Time = std::chrono::milliseconds;

    /// From [{"id": 0, "time": "MM:SS.cc"}, …] in ascending time. Nothing when any of it has another form.
    static std::optional<Captions> fromJson(const QString& json);

    int count() const { return int(captions_.size()); }
    std::optional<Time> timeFromTimeID(int id) const;
    /// The id of the last one that has begun; 0 when none has.
    int captionFromTime(Time time) const;
    std::optional<Time> nextStartAfter(Time time) const;

private:
    struct Caption {
        int id;
        Time time;
    };

    std::vector<Caption>::const_iterator firstAfter(Time time) const;

    std::vector<Caption> captions_;
};
