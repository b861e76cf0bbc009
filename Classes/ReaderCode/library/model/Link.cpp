/*
 * Moves a path from a sibling of the container folder into the container: with home /a/new,
 * /a/old/x becomes /a/new/x.
 */
#include "books/model/Link.h"

#include "core/Paths.h"

#include <QFileInfo>

const QString& Link::repairHref()
{
    const QString home = Paths::container();
    const QString parent = QFileInfo(home).path() + '/';
    if (const qsizetype end = href.indexOf('/', parent.size()); href.startsWith(parent) && end >= 0)
        href.replace(0, end, home);
    return href;
}
