#include "storecore/download/InterruptedJobs.h"

#include "core/Paths.h"
#include "core/PropertyList.h"

namespace InterruptedJobs {
namespace {

QString path()
{
    return Paths::documents("interuptedJobs");
}

Jobs read()
{
    Jobs jobs;
    for (const QVariant& archive : PropertyList::read(path()).toList()) {
        if (auto job = BSDownloadJob::decode(archive.toMap()))
            jobs.push_back(std::move(job));
    }
    return jobs;
}

void write(const Jobs& jobs)
{
    QVariantList archives;
    for (const auto& job : jobs)
        archives.append(job->encode());
    if (archives.isEmpty())
        Files::remove(path());
    else
        PropertyList::write(path(), archives);
}

bool erase(Jobs& jobs, const QString& filePath)
{
    return std::erase_if(jobs, [&](const auto& job) { return job->filePath() == filePath; }) > 0;
}

} // namespace

void add(const Jobs& jobs)
{
    Jobs waiting = read();
    for (const auto& job : jobs) {
        erase(waiting, job->filePath());
        waiting.push_back(job);
    }
    write(waiting);
}

void forget(const QString& filePath)
{
    if (Jobs waiting = read(); erase(waiting, filePath))
        write(waiting);
}

Jobs takeAll()
{
    Jobs waiting = read();
    write({});
    return waiting;
}

} // namespace InterruptedJobs
