/*
 * Sorts a flat argument list into switches with their values, and lays them over the settings of a
 * configuration. The constructor groups the arguments under the names they were given by, long or
 * short. Only overwriteParams brings the two forms together, under the long name. One table of
 * options decides what is accepted, what is applied and what the usage text shows.
 */
#include "engine/config/Switches.h"

#include "engine/config/PackError.h"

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
    {"bp"},
    {"common-dict-folder", "cf"},
    {"config", "f"},
    {"dir"},
    {"distortion-limit"},
    {"headword-file"},
    {"language", "lan"},
    {"lexical-reorder-type", "lrt"},
    {"lmodel-file"},
    {"mapping"},
    {"max-lm-cache"},
    {"max-phrase-length"},
    {"max-trans-opt-per-coverage"},
    {"max-transopt-cache"},
    {"n-best-list"},
    {"neprocess"},
    {"param"},
    {"reorder-constraint"},
    {"segment-folder", "sf"},
    {"smart-punctuation", "sp"},
    {"stack", "s"},
    {"trctable-file"},
    {"ttable-file"},
    {"ttable-limit"},
    {"use-persistent-cache"},
    {"verbose", "v"},
    {"weight-d", "d"},
    {"weight-l", "lm"},
    {"weight-p", "p"},
    {"weight-t", "tm"},
    {"weight-u", "u"},
    {"weight-w", "w"},
};

/// A minus sign before a digit begins a number.
bool isSwitch(std::string_view argument)
{
    // "-0.3" is a value and "-d" a switch. A lone "-" is a value too, so a switch's name is not
    // empty.
    return argument.size() > 1 && argument[0] == '-' && (argument[1] < '0' || argument[1] > '9');
}

// An option without a short form has an empty one, which an empty name would match; isSwitch keeps
// such names out.
bool isKnown(std::string_view name)
{
    return std::ranges::any_of(kOptions,
                               [&](const Option& option) { return name == option.name || name == option.shortName; });
}

} // namespace

Switches::Switches(std::span<const std::string> arguments)
{
    // Arguments before the first switch are skipped. "-d 0.3 -0.1 -s 50" gives "d" the values 0.3
    // and -0.1, and "s" the value 50.
    for (auto next = std::ranges::find_if(arguments, isSwitch); next != arguments.end();) {
        const auto current = next;
        next = std::find_if(current + 1, arguments.end(), isSwitch);
        if (!isKnown(current->substr(1)))
            throw PackError(" Invalid para: " + *current);
        // try_emplace leaves an existing entry alone, which is what makes the first of two equal
        // switches count.
        given_.try_emplace(current->substr(1), current + 1, next);
    }
}

std::optional<std::string> Switches::findParam(std::string_view name) const
{
    const auto found = given_.find(name);
    if (found == given_.end())
        return std::nullopt;
    if (found->second.empty())
        throw PackError("Option -" + found->first + " requires a parameter!");
    return found->second.front();
}

void Switches::overwriteParams(std::map<std::string, Values, std::less<>>& settings) const
{
    for (const Option& option : kOptions) {
        for (const std::string_view name : {option.name, option.shortName}) {
            const auto found = given_.find(name);
            if (found == given_.end())
                continue;
            Values& values = settings[std::string(option.name)];
            // The list grows but does not shrink: "-d 0.3" over the values 0.6, 0.1, 0.2 gives
            // 0.3, 0.1, 0.2.
            values.resize(std::max(values.size(), found->second.size()));
            std::ranges::copy(found->second, values.begin());
        }
    }
}

std::string Switches::explain()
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

} // namespace trans
