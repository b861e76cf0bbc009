/*
 * Builds the calls for favourites and recommendations on one base that carries the device id, so
 * the server is told the device rather than an account; calls about one item add its id as "book".
 */
#include "storecoreready/FavoriteMethods.h"

#include "storecore/protocol/BSDeviceInfo.h"

namespace BSRequestMethodFactory {
namespace {

BSRequestMethod fromDevice(const QString& name)
{
    return {name, {{"device", BSDeviceInfo::sharedInstance().deviceID}}};
}

} // namespace

BSRequestMethod requestMethodOfMyFavorLibs()
{
    return fromDevice("myfavorlibs");
}

BSRequestMethod requestMethodOfFavorLibWithBookID(const QString& bookId)
{
    return fromDevice("favorlib").addParam("book", bookId);
}

BSRequestMethod requestMethodOfRemoveLibWithBookID(const QString& bookId)
{
    return fromDevice("unfavorlib").addParam("book", bookId);
}

BSRequestMethod requestMethodOfRecommBooks()
{
    return fromDevice("recommForNewUser");
}

} // namespace BSRequestMethodFactory
