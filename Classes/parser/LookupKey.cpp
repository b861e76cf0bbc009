#include "parser/LookupKey.h"

namespace {

QChar plain(QChar c)
{
    constexpr char16_t kFullWidthShift = u'！' - u'!';
    if (c == u'’' || c == u'‘')
        return u'\'';
    if (c >= u'！' && c <= u'～')
        c = QChar(c.unicode() - kFullWidthShift);
    while (c.unicode() > 0x7f && c.script() == QChar::Script_Latin && c.decompositionTag() == QChar::Canonical)
        c = c.decomposition().front();
    return c.toLower();
}

} // namespace

QString lookupKey(QStringView word)
{
    QString key;
    key.reserve(word.size());
    for (const QChar c : word.trimmed()) {
        if (!c.isSpace())
            key += plain(c);
        else if (key.back() != u' ')
            key += u' ';
    }
    return key;
}
