/*
 * Condenses samples into a median and adds up the memory of a process and its descendants from
 * what Linux shows under /proc.
 */
#include "benchsupport/Figures.h"

#include "core/Files.h"

#include <QDir>

double median(QList<double> values)
{
    std::ranges::sort(values);
    // An even count gives the upper of the two middle values: 1, 2, 3, 4 gives 3. The list must
    // not be empty.
    return values[values.size() / 2];
}

double memoryInMegabytes(qint64 process, MappedFiles files)
{
    const QString folder = QString("/proc/%1/").arg(process);
    const QString sizes = Files::read(folder + "smaps_rollup").value_or(QByteArray());
    const QString field = files == MappedFiles::Counted ? "\nPss:" : "\nPss_Anon:";
    // The line break in the field ties it to the start of a line. The first word after it is a
    // number in kB, so 20480 gives 20 MB. A file that cannot be read counts as 0.
    double total = sizes.section(field, 1, 1).simplified().section(' ', 0, 0).toDouble() / 1024;
    // Linux lists children under the thread that started them, so every thread has to be asked.
    for (const QString& thread : QDir(folder + "task").entryList(QDir::Dirs | QDir::NoDotAndDotDot)) {
        const QString children = Files::read(folder + "task/" + thread + "/children").value_or(QByteArray());
        for (const QString& child : children.split(' ', Qt::SkipEmptyParts))
            total += memoryInMegabytes(child.toLongLong(), files);
    }
    return total;
}
