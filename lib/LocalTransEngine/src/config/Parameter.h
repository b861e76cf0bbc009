#pragma once

#include <filesystem>
#include <map>
#include <span>
#include <string>
#include <vector>

namespace trans {

/// A pair's configuration as texts: the sections of its .ini file, with the shorthand sections [param] and [dir]
/// expanded and with switches such as "-stack 50" laid over them. Settings gives the values their meaning.
class Parameter {
public:
    using Values = std::vector<std::string>;

    /// Throws PackError when the file is malformed or a switch is unknown.
    explicit Parameter(const std::filesystem::path& configFile, std::span<const std::string> switches = {});

    bool has(std::string_view key) const { return settings_.contains(key); }
    /// No values when the key is absent.
    const Values& getParam(std::string_view key) const;

    /// The list of switches, for a usage text.
    static std::string explain();

private:
    void readConfigFile(const std::filesystem::path& path);
    void expandParamSection();
    void expandDirSection();
    void overwriteParams(std::span<const std::string> switches);

    std::map<std::string, Values, std::less<>> settings_;
};

} // namespace trans
