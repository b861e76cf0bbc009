#pragma once

#include <string_view>

namespace trans {

enum class LanguageType { Chinese, English, Japanese, Korean, French, Unknown };

/// The two sides of a pair code such as "c2e". Every pair has Chinese on one side; any other code is Unknown on both.
LanguageType SourceLanguageOfPair(std::string_view pair);
LanguageType TargetLanguageOfPair(std::string_view pair);

/// "cn", "en", "jp", "kr", "fr" or "unknown".
std::string_view LanguageName(LanguageType language);

} // namespace trans
