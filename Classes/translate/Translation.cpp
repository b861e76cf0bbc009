#include "translate/Translation.h"

#include <algorithm>

namespace {

qsizetype chineseCharactersIn(const QString& text)
{
    return std::ranges::count(text, QChar::Script_Han, [](QChar unit) { return unit.script(); });
}

qsizetype latinWordsIn(const QString& text)
{
    qsizetype words = 0;
    bool inWord = false;
    for (const QChar unit : text) {
        const bool latin = unit.script() == QChar::Script_Latin;
        words += latin && !inWord;
        inWord = latin;
    }
    return words;
}

} // namespace

QString Translation::audioLanguage() const
{
    // Automatic detection takes Chinese to English and everything else to Chinese. Either side may keep a name or an
    // unknown word of the other.
    const bool english =
        pair.code == "auto" && chineseCharactersIn(source) > 0 && latinWordsIn(text) > chineseCharactersIn(text);
    return english ? QStringLiteral("eng") : pair.audioLanguage;
}
