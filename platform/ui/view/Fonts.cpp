#include "ui/view/Fonts.h"

#include <QFontDatabase>
#include <QHash>

std::future<void> Fonts::readListAhead()
{
    return std::async(std::launch::async, [] { QFontDatabase::families(); });
}

QString Fonts::registerFile(const QString& path)
{
    static QHash<QString, QString> families;
    QString& family = families[path];
    if (family.isEmpty())
        family = QFontDatabase::applicationFontFamilies(QFontDatabase::addApplicationFont(path)).value(0);
    return family;
}
