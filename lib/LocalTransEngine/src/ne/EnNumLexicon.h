#pragma once

#include "engine/ne/Word.h"

namespace trans::NE {

enum class NumberType {
    Plain,
    Article,       ///< "a", worth 1 before a scale or a denominator
    Cardinal,      ///< "zero" to "ninety-nine"
    Scale,         ///< "hundred"; the value is its zeros
    Ordinal,       ///< "first" to "ninety-ninth"
    ScaleOrdinal,  ///< "hundredth"; the value is its zeros
    PluralOrdinal, ///< "thirds"
    Integer,       ///< 1,234
    Decimal,       ///< 3.14
    Sequence,      ///< 1234567, 010-1234-5678
    DigitOrdinal,  ///< 21st
    DigitPercent,  ///< 25%
    DigitFraction, ///< 3/4
    Hyphenated,    ///< may hide a number: "100-year"
    OrdinalSuffix,
    PercentSign,
    Slash,
    And,
    Percent,
    Per,
    Cent,
    Point,
    Over,
    Percentage,
    Of,
    Every,
    In,
    Part,
    Half,
    Quarter,
};

using EnToken = Token<NumberType>;

/// The vocabulary of English numbers, in any letter case, and the scanner that finds it in a tokenised sentence.
class EnNumLexicon {
public:
    static std::vector<EnToken> Tokenize(std::string_view sentence);

    /// "twenty", "thirty" ... "ninety": the words that a word for 1 to 9 can complete.
    static bool isRoundTen(const EnToken& token);

private:
    // These read from the start of what is left of a word.
    static EnToken NextToken(std::string_view word);
    static EnToken ReadNumberToken(std::string_view word);
    static EnToken LookupWord(std::string_view word);
};

} // namespace trans::NE
