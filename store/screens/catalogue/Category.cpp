/*
 * Reads categories from a reply, keeping a missing list (nullopt) apart from an empty one.
 */
#include "store/catalogue/Category.h"

#include "core/Json.h"

std::optional<QList<Category>> Category::listFrom(const QJsonValue& result, qsizetype most)
{
    if (!result["cates"].isArray())
        return std::nullopt;
    QList<Category> categories;
    for (const QJsonValue& each : result["cates"].toArray()) {
        // Entries that are no objects do not use up the limit. Fields that are missing become
        // empty strings.
        if (each.isObject() && categories.size() < most) {
            categories.append({Json::text(each["id"]), each["cate"].toString(), each["description"].toString(),
                               each["imageHrefs"][0].toString(), each["links"][0].toString()});
        }
    }
    return categories;
}
