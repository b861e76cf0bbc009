#pragma once

#include <string>
#include <string_view>

// What the truecasers of English and French have in common.
namespace trans {

/// The text with the capitals of the French alphabet, A to Z among them, lowered.
std::string LowerCaseFrench(std::string_view text);

/// Makes the first letter a capital if it is one of the French alphabet.
void CapitalizeFrench(std::string& word);

/// Puts a word in capitals if it looks like an acronym: "bbc", "u.s.a.", "mcs".
void ApplyAcronymRule(std::string& word);

/// Whether a word gets a capital for starting a sentence. A word on its own and a web or mail address get none.
bool StartsSentence(std::string_view prev, std::string_view word, std::string_view next);

} // namespace trans
