#pragma once

#include <QJsonObject>

namespace standin {

/// The answer for a word of a small French, Japanese and Korean vocabulary, or for its Chinese twin; empty for any
/// other. `language` is "fr", "jap" or "ko".
QJsonObject lookUpForeignWord(const QString& language, const QString& word);

/// Replaces the words of that vocabulary and the common marks, and leaves the rest of the text as it is.
QString translateForeignText(const QString& language, const QString& text, bool toChinese);

} // namespace standin
