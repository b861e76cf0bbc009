#pragma once

#include "engine/config/Switches.h"

#include <filesystem>

namespace trans {

/// A pair's configuration as texts: the sections of its .ini file, with the shorthand sections [param] and [dir]
/// expanded and with switches such as "-stack 50" laid over them. Settings gives the values their meaning.
class Parameter {
public:
    using Values = Switches::Values;

    /// Throws PackError when the file is malformed.
    explicit Parameter(const std::filesystem::path& configFile, const Switches& switches = Switches());

    bool has(std::string_view key) const { return settings_.contains(key); }
    /// No values when the key is absent.
    const Values& getParam(std::string_view key) const;

private:
    void readConfigFile(const std::filesystem::path& path);
    void expandParamSection();
    void expandDirSection();

    std::map<std::string, Values, std::less<>> settings_;
};

} // namespace trans
