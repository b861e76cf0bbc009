/*
 * Reads the packaged dictionary table once, on first use, and answers questions of order, title
 * and folding from it. The table itself stays unchanged; a learner's fold choice goes to a setting
 * with one key per dictionary id, and the table supplies the default.
 */
#include "result/DictCategory.h"

#include "core/Files.h"
#include "core/Json.h"
#include "core/Paths.h"
#include "core/Setting.h"

#include <algorithm>

namespace {

QString foldKey(const QString& id)
{
    return "dict_fold_perf_" + id;
}

} // namespace

const DictCategory& DictCategory::shared()
{
    static const DictCategory table;
    return table;
}

DictCategory::DictCategory()
{
    const QByteArray text = Files::read(Paths::resources("DictCategory")).value_or(QByteArray());
    // An entry without a boolean "expand" counts as expanded.
    for (const QJsonValue entry : Json::parse(text).toArray())
        categorys_.push_back({entry["id"].toString(), entry["name"].toString(), entry["expand"].toBool(true)});
}

QStringList DictCategory::ordered(const QStringList& ids) const
{
    QStringList listed;
    // Walks the table, not the argument, which gives the table's order and drops unknown ids: with
    // a table of a, b, c, the ids c, x, a come back as a, c.
    for (const Category& category : categorys_) {
        if (ids.contains(category.id))
            listed.append(category.id);
    }
    return listed;
}

QString DictCategory::getCategoryDisplayNameWithId(const QString& id) const
{
    const Category* category = find(id);
    return category ? category->name : QString();
}

bool DictCategory::foldStatus(const QString& id) const
{
    const Category* category = find(id);
    // An id that the table lacks counts as open. The default is inverted because the table stores
    // "expand" while the setting stores "folded".
    return category && !isMainCell(id) && Setting<bool>(foldKey(id), !category->expand)();
}

void DictCategory::saveFoldStatus(const QString& id, bool folded)
{
    if (!isMainCell(id))
        Setting<bool>(foldKey(id)).set(folded);
}

bool DictCategory::isMainCell(const QString& id)
{
    static const QStringList mainIds{"ec", "ce", "cf", "fc", "cj", "jc", "ck", "kc"};
    return mainIds.contains(id);
}

const DictCategory::Category* DictCategory::find(const QString& id) const
{
    const auto found = std::ranges::find(categorys_, id, &Category::id);
    return found == categorys_.end() ? nullptr : &*found;
}
