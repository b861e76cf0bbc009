/*
 * Describes remote calls as a name with a JSON object of parameters, and writes them in the form
 * that BSUtils joins into a list for the URL.
 */
#include "storecore/protocol/BSRequestMethod.h"

#include "core/Json.h"
#include "storecore/protocol/BSDeviceInfo.h"

BSRequestMethod& BSRequestMethod::addParam(const QString& key, const QJsonValue& value)
{
    // A key that is given twice keeps its last value.
    params[key] = value;
    return *this;
}

QString BSRequestMethod::description() const
{
    return Json::write(QJsonArray{methodName, params});
}

namespace BSRequestMethodFactory {

BSRequestMethod requestMethodOfLibrary(const QString& bookId)
{
    return {"library", {{"device", BSDeviceInfo::sharedInstance().deviceID}, {"book", bookId}}};
}

BSRequestMethod requestMethodOfRecommBooksOfBook(const QString& bookId)
{
    return {"simiBook", {{"bookId", bookId}}};
}

} // namespace BSRequestMethodFactory
