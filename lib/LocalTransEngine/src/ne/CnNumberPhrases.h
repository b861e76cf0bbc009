#pragma once

#include "engine/ne/CnNumberDictionary.h"

// Chinese amounts that say something else than the sum of their numerals. Read piece by piece they would be falsified:
// 一百多万 is not a hundred and ten thousand, and 九折 is not ninety percent off.
namespace trans::NE {

/// 数千, 几十万, 上万人. `before` is the token in front of them.
std::optional<StepResult> ParseSeveral(Lookahead<CnWordType> tokens, std::string_view before);

/// 一百多万, 二十几, 十来个, 两个亿. `number` is what the tokens start with, if that is an entity by itself.
std::optional<StepResult> ParseRoughNumber(Lookahead<CnWordType> tokens, const StepResult& number);

/// 九折, 八五折, 9.5折, which name the share that is paid. The value is the share that is taken off. What may as well
/// be folded so many times (三折伞) is kept as it is written.
std::optional<StepResult> ParseDiscount(Lookahead<CnWordType> tokens, std::string_view before);

} // namespace trans::NE
