/*
 * Builds the key-to-values map of a language pair in layers, each of which may replace what the
 * one before it set. Presets come first, then the sections of the file, then the keys derived from
 * [param] and [dir], and the switches last, so that they win over all the others. Values stay
 * plain strings here; only the shape of the section headers is checked.
 */
#include "engine/config/Parameter.h"

#include "engine/config/Fields.h"
#include "engine/config/PackError.h"
#include "engine/config/TextInput.h"

namespace trans {
Parameter::Parameter(const std::filesystem::path& configFile, const Switches& switches)
    : settings_{{"input-factors", {"0"}},
                {"mapping", {"0 T 0"}},
                {"ttable-limit", {"5", "0"}},
                {"use-persistent-cache", {"false"}}}
{
    readConfigFile(configFile);
    expandParamSection();
    expandDirSection();
    switches.overwriteParams(settings_);
}

const Parameter::Values& Parameter::getParam(std::string_view key) const
{
    static const Values none;
    const auto found = settings_.find(key);
    return found == settings_.end() ? none : found->second;
}

void Parameter::readConfigFile(const std::filesystem::path& path)
{
    TextInput input(path);
    // Lines before the first header go under the empty key. The pointer stays valid while sections
    // are added, because a std::map does not move its elements.
    Values* section = &settings_[""];
    for (std::string raw; input.readLine(raw);) {
        // Without a '#', find gives npos and substr keeps the whole line.
        const std::string line(fields::trim(std::string_view(raw).substr(0, raw.find('#'))));
        if (line.starts_with('[')) {
            const std::size_t end = line.find(']');
            if (end == line.npos)
                throw PackError("Invalid config file format with line " + line);
            section = &settings_[line.substr(1, end - 1)];
            // Drops the preset values, and also those of an earlier section of the same name: the
            // last one counts.
            section->clear();
        } else if (!line.empty()) {
            section->push_back(line);
        }
    }
}

void Parameter::expandParamSection()
{
    const Values values = getParam("param");
    // A list of fewer than nine values is ignored as a whole; values after the ninth are not used.
    if (values.size() < 9)
        return;
    settings_["weight-d"] = {values[0]};
    settings_["weight-w"] = {values[1]};
    settings_["weight-p"] = {values[2]};
    settings_["weight-l"] = {values[3]};
    settings_["weight-t"] = {values[4], values[5]};
    settings_["distortion-limit"] = {values[6]};
    settings_["neprocess"] = {values[7]};
    settings_["reorder-constraint"] = {values[8]};
}

void Parameter::expandDirSection()
{
    if (getParam("dir").empty())
        return;
    const std::string dir = getParam("dir").front();
    const std::string base = dir + "/" + dir;
    // For the folder "ab" this is "0-0 2 msd-bidirectional-fe 0 ab/ab": two translation scores,
    // matching the two weight-t values from [param], and no reordering scores.
    const std::string table = "0-0 2 msd-bidirectional-fe 0 " + base;
    settings_["trctable-file"] = {table, table + ".white"};
    settings_["lmodel-file"] = {"3 0 3 " + base};
    settings_["common-dict-folder"] = {dir + "/"};
    settings_["headword-file"] = {base + ".head"};
    settings_["black-patch-file"] = {base + ".black"};
}

} // namespace trans
