#include "parser/LookupKey.h"

#include <utility>

namespace {

/// Says where a line may break or how letters join, or is an accent that stands beside its letter.
bool isInvisible(QChar c)
{
    return c.unicode() >= 0x80 && (c.category() == QChar::Other_Format || (c >= u'\u0300' && c <= u'\u036f'));
}

QChar plain(QChar c)
{
    constexpr char16_t kFullWidthShift = u'！' - u'!';
    if (c.unicode() < 0x80)
        return c >= u'A' && c <= u'Z' ? QChar(c.unicode() - u'A' + u'a') : c;
    if (QStringView(u"’‘ʼ′´").contains(c))
        return u'\'';
    if (c == u'\u2010' || c == u'\u2011')
        return u'-';
    if (c >= u'！' && c <= u'～')
        c = QChar(c.unicode() - kFullWidthShift);
    while (c.unicode() >= 0x80 && c.script() == QChar::Script_Latin && c.decompositionTag() == QChar::Canonical)
        c = c.decomposition().front();
    return c.toLower();
}

} // namespace

QString lookupKey(QStringView word)
{
    QString key;
    key.reserve(word.size() + 1);
    bool parted = false;
    for (const QChar c : word) {
        if (c.isSpace()) {
            parted = !key.isEmpty();
        } else if (!isInvisible(c)) {
            if (std::exchange(parted, false))
                key += u' ';
            if (c >= u'ﬀ' && c <= u'ﬆ') {
                for (const QChar letter : c.decomposition())
                    key += plain(letter);
            } else {
                key += plain(c);
            }
        }
    }
    // "be fond of..."
    if (key.endsWith(u"...")) {
        while (key.endsWith(u'.') || key.endsWith(u' '))
            key.chop(1);
    }
    return key;
}
