#pragma once

#include "engine/LanguageType.h"
#include "engine/text/T2SMap.h"

namespace trans {

/// What the decoder appends to a word that it passes through untranslated.
inline constexpr std::string_view kUnknownWordMarker = "|OOV|OOV|OOV";

/// Makes the best of the words that the decoder could not translate.
class UnknownWordProcess {
public:
    /// Reads what the pair needs from the folder: "pinyin.utf8" for Chinese to English, Korean or French,
    /// "t2s.properties" for Japanese to Chinese.
    bool init(const std::filesystem::path& folder, LanguageType source, LanguageType target);

    static std::string remove_unk_tags(std::string_view text);

    /// Writes marked numbers the way the target language does. Other words keep their marker.
    static std::string trans_number(std::string_view text, LanguageType source, LanguageType target);

    /// Removes the markers, and spells a marked word in pinyin if all its characters have a reading.
    std::string to_pinyin(std::string_view text) const;

    /// Removes the markers and converts to Simplified Chinese.
    std::string simple_trans(std::string_view text) const;

private:
    bool loadPinyin(const std::filesystem::path& path);
    std::string spell(const std::string& word) const;

    std::unordered_map<char32_t, std::string> pinyin_;
    T2SMap t2s_;
};

} // namespace trans
