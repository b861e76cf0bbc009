#include "storecore/protocol/BSRequestMethod.h"

#include "core/Json.h"
#include "storecore/protocol/BSDeviceInfo.h"

namespace {

BSRequestMethod fromDevice(const QString& name)
{
    return {name, {{"device", BSDeviceInfo::sharedInstance().deviceID}}};
}

} // namespace

BSRequestMethod& BSRequestMethod::addParam(const QString& key, const QJsonValue& value)
{
    params[key] = value;
    return *this;
}

QString BSRequestMethod::description() const
{
    return Json::write(QJsonArray{methodName, params});
}

namespace BSRequestMethodFactory {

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

BSRequestMethod requestMethodOfLibrary(const QString& bookId)
{
    return fromDevice("library").addParam("book", bookId);
}

BSRequestMethod requestMethodOfRecommBooks()
{
    return fromDevice("recommForNewUser");
}

BSRequestMethod requestMethodOfRecommBooksOfBook(const QString& bookId)
{
    return {"simiBook", {{"bookId", bookId}}};
}

} // namespace BSRequestMethodFactory
