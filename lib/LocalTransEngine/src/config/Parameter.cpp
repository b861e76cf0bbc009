#include "engine/config/Parameter.h"

#include "engine/config/Fields.h"
#include "engine/config/PackError.h"
#include "engine/config/TextInput.h"

#include <algorithm>

namespace trans {
namespace {

struct Option {
    std::string_view name;
    std::string_view shortName;
};

constexpr Option kOptions[] = {
    {"beam-width"},
    {"black-patch-file"},
    {"common-dict-folder", "cf"},
    {"distortion-limit"},
    {"headword-file"},
    {"language", "lan"},
    {"lexical-reorder-type", "lrt"},
    {"lmodel-file"},
    {"mapping"},
    {"max-phrase-length"},
    {"max-trans-opt-per-coverage"},
    {"neprocess"},
    {"reorder-constraint"},
    {"smart-punctuation", "sp"},
    {"stack", "s"},
    {"trctable-file"},
    {"ttable-limit"},
    {"use-persistent-cache"},
    {"weight-d", "d"},
    {"weight-l", "lm"},
    {"weight-p", "p"},
    {"weight-t", "tm"},
    {"weight-w", "w"},
};

/// A minus sign before a digit begins a number.
bool isSwitch(std::string_view argument)
{
    return argument.size() > 1 && argument[0] == '-' && (argument[1] < '0' || argument[1] > '9');
}

std::string_view keyOfSwitch(const std::string& argument)
{
    const auto option = std::ranges::find_if(kOptions, [&](const Option& option) {
        return isSwitch(argument) && (argument.substr(1) == option.name || argument.substr(1) == option.shortName);
    });
    if (option == std::end(kOptions))
        throw PackError(" Invalid para: " + argument);
    return option->name;
}

} // namespace

Parameter::Parameter(const std::filesystem::path& configFile, std::span<const std::string> switches)
    : settings_{{"input-factors", {"0"}},
                {"mapping", {"0 T 0"}},
                {"ttable-limit", {"5", "0"}},
                {"use-persistent-cache", {"false"}}}
{
    readConfigFile(configFile);
    expandParamSection();
    expandDirSection();
    overwriteParams(switches);
}

const Parameter::Values& Parameter::getParam(std::string_view key) const
{
    static const Values none;
    const auto found = settings_.find(key);
    return found == settings_.end() ? none : found->second;
}

std::string Parameter::explain()
{
    std::string text;
    for (const Option& option : kOptions) {
        text.append("\t-").append(option.name);
        if (!option.shortName.empty())
            text.append(" (-").append(option.shortName).append(")");
        text += '\n';
    }
    return text;
}

void Parameter::readConfigFile(const std::filesystem::path& path)
{
    TextInput input(path);
    Values* section = &settings_[""];
    for (std::string raw; input.readLine(raw);) {
        const std::string line(fields::trim(std::string_view(raw).substr(0, raw.find('#'))));
        if (line.starts_with('[')) {
            const std::size_t end = line.find(']');
            if (end == line.npos)
                throw PackError("Invalid config file format with line " + line);
            section = &settings_[line.substr(1, end - 1)];
            section->clear();
        } else if (!line.empty()) {
            section->push_back(line);
        }
    }
}

void Parameter::expandParamSection()
{
    const Values values = getParam("param");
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
    const std::string table = "0-0 2 msd-bidirectional-fe 0 " + base;
    settings_["trctable-file"] = {table, table + ".white"};
    settings_["lmodel-file"] = {"3 0 3 " + base};
    settings_["common-dict-folder"] = {dir + "/"};
    settings_["headword-file"] = {base + ".head"};
    settings_["black-patch-file"] = {base + ".black"};
}

void Parameter::overwriteParams(std::span<const std::string> switches)
{
    for (std::size_t i = 0; i < switches.size();) {
        Values& values = settings_[std::string(keyOfSwitch(switches[i++]))];
        for (std::size_t position = 0; i < switches.size() && !isSwitch(switches[i]); ++position) {
            values.resize(std::max(values.size(), position + 1));
            values[position] = switches[i++];
        }
    }
}

} // namespace trans
