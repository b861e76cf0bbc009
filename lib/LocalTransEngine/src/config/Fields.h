#pragma once

#include <charconv>
#include <optional>
#include <string_view>
#include <vector>

/// Cutting the lines of configurations and text tables. The results point into the text that was given.
namespace trans::fields {

std::string_view trim(std::string_view text);

/// The pieces between the occurrences of the separator, empty ones included.
std::vector<std::string_view> split(std::string_view text, std::string_view separator);

/// The number that the whole text spells, whatever the locale.
template <typename Number>
std::optional<Number> number(std::string_view text)
{
    if (text.starts_with('+'))
        text.remove_prefix(1);
    Number value{};
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    if (error != std::errc() || end != text.data() + text.size())
        return std::nullopt;
    return value;
}

} // namespace trans::fields
