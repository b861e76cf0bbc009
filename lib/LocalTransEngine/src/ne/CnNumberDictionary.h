#pragma once

#include "engine/ne/Word.h"

#include <optional>

namespace trans::NE {

enum class CnWordType {
    Plain,
    CnDigit,         ///< 三
    CnUnit,          ///< 百
    CnInteger,       ///< 三百五十
    CnUnitLed,       ///< 百万: units only, which is often no number but a figure of speech
    CnDigitRun,      ///< 一九九八
    CnDecimal,       ///< 三点一四
    ArabicInteger,   ///< 1,234
    ArabicDecimal,   ///< 3.14
    ArabicFraction,  ///< 3/4
    ArabicSequence,  ///< 2014-01-01
    PercentSign,     ///< %
    Slash,           ///< /
    FractionOf,      ///< 分之
    OrdinalPrefix,   ///< 第
    Tenths,          ///< 成
    PercentOf,       ///< 百分之
    PercentagePoint, ///< 百分点
    Classifier,      ///< 个
    Discount,        ///< 折
    MeasureWord,     ///< 元
    Century,         ///< 世纪
    Decade,          ///< 年代
    Previous,        ///< 上
};

using CnToken = Token<CnWordType>;

/// The vocabulary of Chinese numbers, and the scanner that finds it in a tokenised sentence. The tokeniser puts
/// blanks between all characters, so numbers and words are read across blanks; their surfaces keep them.
class CnNumberDictionary {
public:
    static std::vector<CnToken> Split(std::string_view sentence);

private:
    explicit CnNumberDictionary(std::string_view sentence);

    CnToken NextWord();
    CnToken ScanArabicNumber();
    CnToken scanDigitGroups();
    std::optional<CnToken> scanVocabulary();
    std::optional<CnToken> scanChineseNumber();
    CnToken take(size_t end, CnWordType type = CnWordType::Plain, std::string value = {});

    std::u32string ahead(size_t count) const;
    size_t after(size_t count) const;
    size_t tokenEnd(size_t position) const;

    std::u32string text_; ///< with single blanks
    size_t position_ = 0;
};

} // namespace trans::NE
