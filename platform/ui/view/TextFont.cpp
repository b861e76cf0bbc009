#include "ui/view/TextFont.h"

#include <algorithm>

QFont fontFor(TextStyle style, const QString& text)
{
    QFont font = style.font();
    const auto isQuote = [](QChar c) { return QStringView(u"‘’“”").contains(c); };
    const auto isChinese = [](QChar c) { return c.script() == QChar::Script_Han; };
    // In the Chinese serif even an apostrophe is as wide as a character. Its Korean twin has the same letters.
    if (style.family == TextStyle::Family::Serif && std::ranges::any_of(text, isQuote) &&
        std::ranges::none_of(text, isChinese))
        font.setFamilies(QStringList("Noto Serif CJK KR") + font.families());
    return font;
}
