/*
 * Rewrites a stored absolute link in place, putting the present container for the one at its
 * start.
 */
#include "bookslegacy/model/Link.h"

#include "core/Paths.h"

#include <QFileInfo>

const QString& repairHref(Link& link)
{
    const QString home = Paths::container();
    const QString parent = QFileInfo(home).path() + '/';
    // With the container "/c/B", "/c/A/x.html" becomes "/c/B/x.html"; "/c/A" has no further slash
    // and stays.
    if (const qsizetype end = link.href.indexOf('/', parent.size()); link.href.startsWith(parent) && end >= 0)
        link.href.replace(0, end, home);
    return link.href;
}
