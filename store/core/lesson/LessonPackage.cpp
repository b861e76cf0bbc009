#include "storecore/lesson/LessonPackage.h"

#include "core/Files.h"
#include "core/Percent.h"
#include "storecore/lesson/XMLHandler.h"

QString LessonPackage::resolve(const QString& from, const QString& relative)
{
    const QString joined = from.left(from.lastIndexOf('/') + 1) + relative;
    return !relative.isEmpty() && Files::inside("lesson", joined) ? QDir::cleanPath(joined) : QString();
}

LessonPackage LessonPackage::read(const QString& folder)
{
    const auto exists = [&](const QString& file) { return QFileInfo(folder + '/' + file).isFile(); };
    const QString container = "META-INF/container.xml";
    if (folder.isEmpty() || !exists(container))
        return {folder, Problem::Missing};
    const QString packageFile = resolve({}, XMLHandler().parseXMLFileAt(folder + '/' + container).rootPath);
    if (packageFile.isEmpty())
        return {folder, Problem::Unreadable};
    if (!exists(packageFile))
        return {folder, Problem::NoPackageFile};

    const EpubContent content = XMLHandler().parseXMLFileAt(folder + '/' + packageFile);
    LessonPackage package{folder, content.spine.isEmpty() ? Problem::Unreadable : Problem::None};
    for (const QString& id : content.spine) {
        // An href should be escaped like an address, and often is not.
        const QString href = content.manifest.value(id);
        const QString literal = resolve(packageFile, href);
        package.pages << (exists(literal) ? literal : resolve(packageFile, Percent::decode(href).value_or(href)));
    }
    return package;
}
