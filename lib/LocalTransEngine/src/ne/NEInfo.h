#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <span>
#include <string>
#include <string_view>

namespace trans::NE {

/// What an entity is. The numbers are written into marks.
enum class Kind : uint16_t { None, Integer, Fraction, DecimalFraction, Ordinal, Percent, Approximate, Sequence };

/// How an entity was written in the source, which its translation follows. The numbers are written into marks.
/// `AsWritten` is for what could be read in several ways: its value is its text, which stays untranslated.
enum class Format { None, Digits, DigitsAndWords, Words, Discount, AsWritten };

/// How an approximate amount stands to its number. The sign leads its value: ">20", "~20", "*1000".
enum class Vagueness : char { MoreThan = '>', About = '~', Several = '*' };

/// A number or number-like expression that is translated by rule while the decoder sees only its tag.
struct NEInfo {
    std::string value; ///< in digits: "25", "-1.5", "2/3", "25%"
    Kind type = Kind::None;
    Format format = Format::None;
    int position = 0; ///< of its tag among the tokens that the decoder reads

    bool operator==(const NEInfo&) const = default;
};

constexpr Kind KindOfNumber(std::string_view value)
{
    return value.find('.') == value.npos ? Kind::Integer : Kind::DecimalFraction;
}

/// Whether the phrase table translates these tokens as a whole. The numerals of an idiom are no entity.
using PhraseTest = std::function<bool(std::span<const std::string_view> tokens)>;

/// All kinds that have a tag, in the order in which a spare tag is looked for.
inline constexpr std::array NETagList = {Kind::Integer, Kind::Sequence, Kind::Fraction,   Kind::DecimalFraction,
                                         Kind::Percent, Kind::Ordinal,  Kind::Approximate};

/// The token that stands for every entity of a kind in the phrase table and the language model.
constexpr std::string_view NETagName(Kind kind)
{
    switch (kind) {
    case Kind::Integer: return "@integer";
    case Kind::Fraction: return "@fraction";
    case Kind::DecimalFraction: return "@decimal_fraction";
    case Kind::Ordinal: return "@ordinal";
    case Kind::Percent: return "@percent";
    case Kind::Approximate: return "@approximate";
    case Kind::Sequence: return "@sequence";
    default: return "@none";
    }
}

} // namespace trans::NE
