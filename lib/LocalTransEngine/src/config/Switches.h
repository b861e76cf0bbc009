#pragma once

#include <map>
#include <optional>
#include <span>
#include <string>
#include <vector>

namespace trans {

/// Arguments in the form of a command line, such as "-stack 50 -d 0.3", which replace values of a configuration.
class Switches {
public:
    using Values = std::vector<std::string>;

    /// Throws PackError when a switch is unknown. Of one that is given twice, the first counts.
    explicit Switches(std::span<const std::string> arguments = {});

    /// The first value of a switch, by the name that it was given under. Throws PackError when it came without one.
    std::optional<std::string> findParam(std::string_view name) const;

    /// Replaces the settings' values position by position. A switch's short form is applied after its long one.
    void overwriteParams(std::map<std::string, Values, std::less<>>& settings) const;

    /// The list of switches, for a usage text.
    static std::string explain();

private:
    std::map<std::string, Values, std::less<>> given_;
};

} // namespace trans
