#pragma once

#include <string>
#include <vector>

namespace trans {

/// What each step made of each sentence, for whoever wants to know why a translation came out as it did.
class Trace {
public:
    struct Entry {
        std::string step;
        std::string text;
    };

    explicit Trace(bool isOn = false) : isOn_(isOn) {}

    bool isOn() const { return isOn_; }
    const std::vector<Entry>& entries() const { return entries_; }

    /// Hands the text on, so that it can stand around the step's call.
    std::string AddTrace(std::string_view step, std::string text)
    {
        if (isOn_)
            entries_.push_back({std::string(step), text});
        return text;
    }

private:
    bool isOn_;
    std::vector<Entry> entries_;
};

} // namespace trans
