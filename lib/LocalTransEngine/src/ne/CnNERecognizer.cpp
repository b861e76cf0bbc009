#include "engine/ne/CnNERecognizer.h"

#include "engine/ne/CnNumberDictionary.h"
#include "engine/numbers/CnNumeral.h"
#include "engine/numbers/SpokenNumber.h"
#include "engine/text/Utf8.h"

namespace trans::NE {
namespace {

using enum CnWordType;
using Tokens = Lookahead<CnWordType>;

/// 3 万 5 千, 1.5 亿, 三点五 万
StepResult scaledNumber(Tokens w, Format format)
{
    SpokenNumber number;
    size_t length = 0;
    do {
        number.addNumber(w[length].value);
        for (const char32_t c : DecodeUtf8(w[length + 1].surface)) {
            if (const size_t exponent = CnNumeral::exponentOf(c))
                number.addUnit(exponent);
        }
        length += 2;
        // The same unit again starts another number: 3 万 4 万.
    } while (w[length].is(ArabicInteger, ArabicDecimal) && w[length + 1].is(CnUnit, CnUnitLed) &&
             w[length + 1].value != w[length - 1].value);
    const std::string value = number.toString();
    return {value, value.find('.') == value.npos ? Kind::Integer : Kind::DecimalFraction, format, length};
}

bool isCenturyAndDecade(Tokens w)
{
    return w[1].is(Century) && w[2].is(ArabicInteger, CnInteger) && w[3].is(Decade);
}

/// 二十 世纪 八十 年代 is 1980 and 年代.
StepResult decadeOfCentury(int century, Tokens w)
{
    return {std::to_string(century - 1) + w[2].value, Kind::Sequence, Format::Digits, 3};
}

/// The rules that hold for numbers in digits and in characters alike.
StepResult numberStep(Tokens w, Format format)
{
    const std::string& value = w[0].value;
    if (w[1].is(PercentSign))
        return {value + '%', Kind::Percent, format, 2};
    if (w[1].is(Classifier) && w[2].is(PercentagePoint))
        return {value + '%', Kind::Percent, format, 3};
    if (w[1].is(FractionOf) && w[2].is(CnDigit, CnUnit, CnInteger, ArabicInteger, ArabicDecimal))
        return {w[2].value + '/' + value, Kind::Fraction, format, 3};
    if (w[0].is(ArabicInteger, CnInteger) && value.size() <= 2 && isCenturyAndDecade(w))
        return decadeOfCentury(std::stoi(value), w);
    if (w[0].is(CnUnit, CnUnitLed) && !w[1].is(MeasureWord) && (w[0].is(CnUnit) || w.has(1)))
        return {};
    return {value, w[0].is(ArabicDecimal, CnDecimal) ? Kind::DecimalFraction : Kind::Integer, format};
}

StepResult ArabicNumberStep(Tokens w)
{
    if (w[1].is(CnUnit, CnUnitLed))
        return scaledNumber(w, Format::DigitsAndWords);
    if (w[1].is(Slash) && w[2].is(ArabicInteger, ArabicDecimal))
        return {w[0].value + '/' + w[2].value, Kind::Fraction, Format::Digits, 3};
    return numberStep(w, Format::Digits);
}

StepResult CnNumberStep(Tokens w)
{
    if (w[0].is(CnDecimal) && w[1].is(CnUnit, CnUnitLed))
        return scaledNumber(w, Format::Words);
    // 成 and 折 count tenths.
    if (w[0].is(CnDigit) && w[1].is(Tenths) && w[2].is(CnDigit))
        return {w[0].value + w[2].value + '%', Kind::Percent, Format::Words, 3};
    if ((w[0].is(CnDigit) || w[0].surface == "十") && (w[1].is(Tenths) || (w[1].is(Discount) && w.has(2))) &&
        !w[2].is(CnDigit))
        return {w[0].value + "0%", Kind::Percent, Format::Words, 2};
    return numberStep(w, Format::Words);
}

StepResult PercentOfStep(Tokens w)
{
    if (!w[1].is(CnDigit, CnUnit, CnInteger, CnDecimal, ArabicInteger, ArabicDecimal))
        return {};
    return {w[1].value + '%', Kind::Percent, Format::Words, 2};
}

StepResult OrdinalStep(Tokens w)
{
    if (!w[1].is(CnDigit, CnInteger, ArabicInteger))
        return {};
    return {w[1].value, Kind::Ordinal, w[1].is(ArabicInteger) ? Format::Digits : Format::Words, 2};
}

StepResult RecognizeAt(Tokens w)
{
    switch (w[0].type) {
    case CnDigit:
    case CnUnit:
    case CnInteger:
    case CnUnitLed:
    case CnDecimal: return CnNumberStep(w);
    case ArabicInteger:
    case ArabicDecimal: return ArabicNumberStep(w);
    case ArabicFraction: return {w[0].value, Kind::Fraction, Format::Digits};
    case ArabicSequence:
    case CnDigitRun: return {w[0].value, Kind::Sequence, Format::Digits};
    case OrdinalPrefix: return OrdinalStep(w);
    case PercentOf: return PercentOfStep(w);
    case Previous: return isCenturyAndDecade(w) ? decadeOfCentury(20, w) : StepResult{};
    default: return {};
    }
}

} // namespace

std::string CnNERecognizer::Recognize(std::string_view sentence) const
{
    const std::vector<CnToken> tokens = CnNumberDictionary::Split(sentence);
    std::vector<Word> words;
    for (size_t i = 0; i < tokens.size();) {
        const Tokens rest(tokens, i);
        const StepResult result = RecognizeAt(rest);
        words.push_back(MergeWordRange(rest, result));
        i += result.length;
    }
    FilterSmallNumbers(words);
    return WriteMarkedSentence(words);
}

} // namespace trans::NE
