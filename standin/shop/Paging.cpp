/*
 * Cuts a page out of a list in one pass, starting after a given id.
 */
#include "standin/shop/Paging.h"

standin::Reply standin::pageOf(const QJsonArray& entries, const Request& request)
{
    const QString startId = request.query("startId");
    bool begun = startId.isEmpty();
    QJsonArray page;
    for (const QJsonValue& entry : entries) {
        if (begun && page.size() < request.query("len").toInt())
            page.append(entry);
        // Set after the append to leave out the named entry itself: of a, b, c, startId=a and
        // len=1 give b.
        begun = begun || entry["id"] == startId;
    }
    return Reply::json(page);
}
