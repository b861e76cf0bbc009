/*
 * Looks for pictures under the documents and scripts under the resources, where a failed read
 * becomes empty text.
 */
#include "util/DictUtils.h"

#include "core/Files.h"
#include "core/Paths.h"

QString DictUtils::getImagePath()
{
    return Paths::documents("image_cache");
}

QString DictUtils::getPluginJsWithName(const QString& name)
{
    return QString::fromUtf8(Files::read(Paths::resources(name + ".js")).value_or(QByteArray()));
}
