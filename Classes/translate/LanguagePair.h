#pragma once

#include <QString>

#include <span>

/// One row of the translation tab's list. Settings and the history store a pair by its place in the list.
struct LanguagePair {
    int index;
    /// "auto", or the engine's code such as "e2c".
    QString code;
    QString label;
    /// What the translation server calls it.
    QString serverType;
    /// The language that it translates into, as the voice service calls it. Automatic detection may also give English.
    QString audioLanguage;

    static std::span<const LanguagePair> all();
    /// Automatic detection for a number that is none of the list.
    static const LanguagePair& at(int index);
    /// The one that is chosen in the settings.
    static const LanguagePair& chosen();

    /// Only these have an offline pack and a built-in dictionary.
    bool isChineseEnglish() const { return code == "auto" || code == "e2c" || code == "c2e"; }
};
