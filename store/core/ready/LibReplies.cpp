/*
 * Supplies the documented keys of two kinds of list entry; the base class does the reading.
 */
#include "storecoreready/LibReplies.h"

BSMsgLibBrief::BSMsgLibBrief(const QJsonValue& json)
    : BSResponseObject(json, "id name domain size count totaldowns update_time rate create_time provider")
{
}

BSMsgLibEntry::BSMsgLibEntry(const QJsonValue& json) : BSResponseObject(json, "title id href") {}
