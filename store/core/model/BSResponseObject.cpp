/*
 * Gives typed views of the JSON objects in store replies. Each constructor hands its JSON to the
 * base class, which keeps the object, together with the key names that description() prints. The
 * getters look keys up by name, so a key outside that list can be read as well. Nested objects are
 * wrapped anew on each call, so a caller that needs one repeatedly does well to keep it.
 */
#include "storecore/model/BSResponseObject.h"

#include "core/Json.h"
#include "storecore/model/Book.h"

namespace {

constexpr int kCardType = 33;

QString either(const QString& preferred, const QString& other)
{
    return preferred.isEmpty() ? other : preferred;
}

} // namespace

QString BSResponseObject::text(const QString& name) const
{
    return Json::text(propertyForName(name));
}

double BSResponseObject::number(const QString& name) const
{
    return Json::number(propertyForName(name));
}

qint64 BSResponseObject::integer(const QString& name) const
{
    return Json::integer(propertyForName(name));
}

bool BSResponseObject::flag(const QString& name) const
{
    return Json::flag(propertyForName(name));
}

bool BSResponseObject::BOOLPropertyForName(const QString& name) const
{
    return !propertyForName(name).isString() && flag(name);
}

QString BSResponseObject::description() const
{
    QString described;
    for (const QString& name : QString(names_).split(' ')) {
        const QJsonValue value = propertyForName(name);
        described +=
            QString("[%1 = %2]").arg(name, value.isArray() || value.isObject() ? Json::write(value) : text(name));
    }
    return described;
}

BSMsgApiStatus::BSMsgApiStatus(const QJsonValue& json)
    : BSResponseObject(json, "code message execTime debugInfo serverName")
{
}

BSMsgLibMeta::BSMsgLibMeta(const QJsonValue& json)
    : BSResponseObject(json, "title abstract domain update_time version rate create_time provider is_serial")
{
}

QString BSMsgLibMeta::coverHref() const
{
    // The app's own cover wins; the general one stands in when that is missing or empty.
    return either(text("coverHref_asapp"), text("coverHref"));
}

QString BSMsgLibMeta::abstract() const
{
    return either(text("abstractHtml"), text("abstract"));
}

QString BSMsgLibMeta::price() const
{
    // For a type of 33 and an amount of "20" this gives "card20", which Book::isCard() recognises
    // and Book::bookPrice() strips again.
    return (integer("type") == kCardType ? Book::kCardPrefix : QString()) + text("amount");
}

bool BSMsgLibMeta::isVerifiedAccount() const
{
    return text("domain") == Book::kAccountDomain;
}

BSMsgLibStatistic::BSMsgLibStatistic(const QJsonValue& json) : BSResponseObject(json, "size count totaldowns version")
{
}

BSMsgLibInfo::BSMsgLibInfo(const QJsonValue& json)
    : BSResponseObject(json, "id meta statistic recommReason book_entry serial")
{
}

QList<BSMsgLibInfo> BSMsgLibInfo::serial() const
{
    QList<BSMsgLibInfo> parts;
    // The flag decides, not the list: an item that is not marked as a series has no parts, even if
    // a "serial" list came with it.
    if (meta().flag("is_serial")) {
        for (const QJsonValue& part : propertyForName("serial").toArray())
            parts.emplace_back(part);
    }
    return parts;
}

BSMsgEntry::BSMsgEntry(const QJsonValue& json) : BSResponseObject(json, "type lib_info domain") {}

BSMsgDomain::BSMsgDomain(const QJsonValue& json) : BSResponseObject(json, "id name parent children lib_count") {}

void BSMsgDomain::enumWithBlock(const std::function<void(const BSMsgEntry&)>& visit) const
{
    for (const QJsonValue& child : propertyForName("children").toArray())
        visit(BSMsgEntry(child));
}

QList<BSMsgLibInfo> BSMsgDomain::items(qsizetype most) const
{
    QList<BSMsgLibInfo> found;
    enumWithBlock([&](const BSMsgEntry& entry) {
        // The count goes down for every entry, usable or not. With most = 2 and an unusable id in
        // the first entry, only the second can be found; the third is not taken in its place.
        if (most-- > 0 && Book::isUsableId(entry.libInfo().id()))
            found.append(entry.libInfo());
    });
    return found;
}
