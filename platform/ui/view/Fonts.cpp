#include "ui/view/Fonts.h"

#include <QFontDatabase>
#include <QHash>
#include <private/qfontengine_ft_p.h>

#include FT_MODULE_H

namespace {

/// The font database's numbers, by path.
QHash<QString, int>& registered()
{
    static QHash<QString, int> numbers;
    return numbers;
}

void setPlainStems(FT_Bool plain)
{
    FT_Property_Set(qt_getFreetype(), "cff", "no-stem-darkening", &plain);
}

} // namespace

std::future<void> Fonts::readListAhead()
{
    return std::async(std::launch::async, [] { QFontDatabase::families(); });
}

QString Fonts::registerFile(const QString& path)
{
    const int number = registered().contains(path) ? registered()[path] : QFontDatabase::addApplicationFont(path);
    if (number >= 0)
        registered()[path] = number;
    return QFontDatabase::applicationFontFamilies(number).value(0);
}

bool Fonts::unregisterFile(const QString& path)
{
    return registered().contains(path) && QFontDatabase::removeApplicationFont(registered().take(path));
}

Fonts::PlainStems::PlainStems()
{
    setPlainStems(true);
}

Fonts::PlainStems::~PlainStems()
{
    setPlainStems(false);
}
