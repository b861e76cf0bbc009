#include "engine/ne/CnNumberPhrases.h"

#include "engine/text/Characters.h"
#include "engine/text/Utf8.h"

namespace trans::NE {
namespace {

using enum CnWordType;
using Tokens = Lookahead<CnWordType>;

/// With these 数 ends a noun: 人数十分多.
constexpr std::u32string_view kBeforeNumberAsNoun = U"人分次总多少指系函参基岁倍位";
/// Those that the scanner does not count among its measure words.
constexpr std::u32string_view kFurtherMeasures = U"岁分秒米里公名家本张件辆份页万亿";
/// 折叠, 折扣, 折腾: with these 折 begins a word.
constexpr std::u32string_view kAfterFoldInWord = U"叠扣腾磨中断合算射返旧服损回";
/// The ends of 打, 全场, 一律, 享受, 低至 and the beginnings of 优惠, 出售, 促销, 机票: the words of a sale.
constexpr std::u32string_view kBeforeDiscount = U"打场律享受至低按";
constexpr std::u32string_view kAfterDiscount = U"优起出销售卖买促券价购特抢机票商处活";

bool isOneOf(std::string_view token, std::u32string_view characters)
{
    const std::u32string text = DecodeUtf8(token);
    return text.size() == 1 && IsOneOf(text[0], characters);
}

bool isMeasure(const CnToken& token)
{
    return token.is(MeasureWord, Classifier) || isOneOf(token.surface, kFurtherMeasures);
}

bool isUnit(const CnToken& token)
{
    return token.is(CnUnit, CnUnitLed);
}

std::string zerosOf(const CnToken& unit)
{
    return unit.value.substr(1);
}

StepResult approximate(Vagueness vagueness, const std::string& value, Format format, size_t length)
{
    return {static_cast<char>(vagueness) + value, Kind::Approximate, format, length};
}

/// Things are folded two to five times, so those digits need the words of a sale to be a discount.
bool mayBeFolds(Tokens w, std::string_view before)
{
    const char32_t next = At(DecodeUtf8(w[2].surface), 0);
    const bool endsClause = next < U'一' || next > U'龥';
    const bool isOfSale = isOneOf(before, kBeforeDiscount) || isOneOf(w[2].surface, kAfterDiscount) ||
                          (endsClause && !isOneOf(before, U"成叠"));
    return w[0].value.size() == 1 && w[0].value >= "2" && w[0].value <= "5" && !isOfSale;
}

} // namespace

std::optional<StepResult> ParseSeveral(Tokens w, std::string_view before)
{
    if (!isUnit(w[1]))
        return std::nullopt;
    const std::string& word = w[0].surface;
    if (word == "几" || (word == "数" && !isOneOf(before, kBeforeNumberAsNoun)))
        return approximate(Vagueness::Several, w[1].value, Format::Words, 2);
    // Not 早上十点 and not 网上百度.
    if (word == "上" && !w[1].surface.starts_with("十") && isMeasure(w[2]))
        return approximate(Vagueness::MoreThan, w[1].value, Format::Words, 2);
    return std::nullopt;
}

std::optional<StepResult> ParseRoughNumber(Tokens w, const StepResult& number)
{
    const StepResult whole =
        isUnit(w[0]) && number.kind == Kind::None ? StepResult{w[0].value, Kind::Integer, Format::Words} : number;
    if (whole.kind != Kind::Integer || !IsAsciiDigits(whole.value))
        return std::nullopt;
    const Format scaledFormat = whole.format == Format::Words ? Format::Words : Format::DigitsAndWords;
    const Tokens after = w.from(whole.length);

    if (after[0].is(Classifier) && after[1].surface == "亿")
        return StepResult{whole.value + zerosOf(after[1]), Kind::Integer, scaledFormat, whole.length + 2};
    if (after[0].is(Classifier) && after[1].surface == "多" && after[2].surface == "亿")
        return approximate(Vagueness::MoreThan, whole.value + zerosOf(after[2]), scaledFormat, whole.length + 3);

    const bool isMore = isOneOf(after[0].surface, U"多余几") && !isOneOf(after[1].surface, U"少么乎");
    const bool isAbout = after[0].surface == "来" && isMeasure(after[1]);
    if (!whole.value.ends_with('0') || (!isMore && !isAbout))
        return std::nullopt;
    const Vagueness vagueness = isMore ? Vagueness::MoreThan : Vagueness::About;
    if (!isUnit(after[1]))
        return approximate(vagueness, whole.value, whole.format, whole.length + 1);

    // The 十 of 一百几十万 belongs to what is left open: only the 万 multiplies the hundred.
    std::string zeros = zerosOf(after[1]);
    if (after[0].surface == "几")
        zeros.resize(zeros.size() / 4 * 4);
    std::string value = whole.value;
    // Nor does the 万 of 两亿三千多万 multiply the 两亿.
    if (zeros.size() == 4 && value.size() > 8)
        value.erase(value.size() - 8, 4);
    return approximate(vagueness, value + zeros, zeros.empty() ? whole.format : scaledFormat, whole.length + 2);
}

std::optional<StepResult> ParseDiscount(Tokens w, std::string_view before)
{
    const size_t digits = w[0].is(CnDigit) && w[1].is(CnDigit) ? 2 : 1;
    if (!w[0].is(CnDigit, CnDecimal, ArabicInteger, ArabicDecimal) || !w[digits].is(Discount))
        return std::nullopt;
    if (w[0].is(CnDigit) && digits == 1 && before != "打" && isOneOf(w[2].surface, kAfterFoldInWord))
        return std::nullopt;
    if (digits == 1 && mayBeFolds(w, before))
        return StepResult{w[0].surface + w[1].surface, Kind::Sequence, Format::AsWritten, 2};
    std::string paid = w[0].value + (digits == 2 ? w[1].value : "");
    if (At(paid, 1) == '.')
        paid.erase(1, 1);
    if (paid.size() > 2 || paid == "10")
        return std::nullopt;
    paid.resize(2, '0');

    // "10% off" says all of 九折优惠.
    const size_t noun = w[digits + 1].surface == "的" ? digits + 2 : digits + 1;
    const size_t length = w[noun].surface == "优" && w[noun + 1].surface == "惠" ? noun + 2 : digits + 1;
    return StepResult{std::to_string(100 - std::stoi(paid)) + '%', Kind::Percent, Format::Discount, length};
}

} // namespace trans::NE
