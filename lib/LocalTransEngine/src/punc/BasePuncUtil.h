#pragma once

#include "engine/LanguageType.h"

#include <string_view>

namespace trans {

/// Tells which tokens of a source sentence are brackets, quotes or clause breaks. Only Chinese and English have any.
class BasePuncUtil {
public:
    explicit BasePuncUtil(LanguageType source = LanguageType::Unknown);

    /// A quote that opens and closes alike.
    bool IsSymmetricPunc(std::string_view token) const;
    bool IsLeftPunc(std::string_view token) const;
    bool IsRightPunc(std::string_view token) const;
    bool IsPuncPair(std::string_view opening, std::string_view closing) const;
    bool IsBreakPunc(std::string_view token) const;

private:
    std::u32string_view symmetric_;
    std::u32string_view opening_;
    std::u32string_view closing_; ///< in the order of their opening marks
    std::u32string_view breaks_;
};

} // namespace trans
