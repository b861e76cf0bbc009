/*
 * Replaces the C library's flush calls for the whole process and keeps a model of one folder as
 * the flushes leave it. Each replacement first tells the current Drive, if there is one, and then
 * makes the real system call. The model is kept by inode: content belongs to a file's node, and
 * its name to the node of the folder that lists it, so the two can be flushed separately. After
 * each flush the model is walked from the top, and the result becomes a new step if it differs
 * from the last. A mutex guards the Drive, since flushes may come from several threads.
 */
#include "testsupport/PowerCut.h"

#include <QDir>

#include <fcntl.h>
#include <mutex>
#include <sys/stat.h>
#include <sys/syscall.h>
#include <unistd.h>

namespace {

class Drive {
public:
    // The root is made canonical because the links in /proc that flushed() compares with it are
    // canonical too.
    explicit Drive(const QString& root) : root_(QDir(root).canonicalPath()), top_(inodeOf(root_)) { flushedAll(); }

    ~Drive()
    {
        for (const Node& node : std::as_const(nodes_))
            close(node.pin);
    }

    void flushed(int file)
    {
        // By way of its descriptor, since a new file may have no name yet.
        const QString path = "/proc/self/fd/" + QString::number(file);
        // The added slashes keep out siblings: for the root /a/b, /a/b itself and /a/b/c count,
        // but /a/bc does not.
        if (!(QFile::symLinkTarget(path) + '/').startsWith(root_ + '/'))
            return;
        keep(path, false);
        noteStep();
    }

    void flushedAll()
    {
        keep(root_, true);
        noteStep();
    }

    QList<PowerCut::Remains> steps;

private:
    struct Node {
        /// Held open, so that no later file gets the same inode.
        int pin = -1;
        bool isFolder = false;
        QByteArray content;
        QMap<QString, ino_t> names;
    };

    /// 0 for what has gone meanwhile.
    ino_t inodeOf(const QString& path)
    {
        struct stat facts{};
        const int pin = open(QFile::encodeName(path), O_PATH | O_CLOEXEC);
        if (pin < 0 || fstat(pin, &facts) != 0)
            return 0;
        // The pin from the first visit already holds the inode.
        if (nodes_.contains(facts.st_ino))
            close(pin);
        else
            nodes_.insert(facts.st_ino, {pin, S_ISDIR(facts.st_mode)});
        return facts.st_ino;
    }

    void keep(const QString& path, bool withAllBelow)
    {
        const ino_t inode = inodeOf(path);
        if (QFile file(path); inode && !nodes_[inode].isFolder && file.open(QFile::ReadOnly))
            nodes_[inode].content = file.readAll();
        if (!inode || !nodes_[inode].isFolder)
            return;
        QMap<QString, ino_t> names;
        for (const QString& name : QDir(path).entryList(QDir::AllEntries | QDir::Hidden | QDir::NoDotAndDotDot)) {
            // A child seen for the first time gets a node with empty content: its name is now on
            // the drive, its content not until it is flushed itself.
            if (const ino_t child = inodeOf(path + '/' + name))
                names.insert(name, child);
            if (withAllBelow)
                keep(path + '/' + name, true);
        }
        // A move is one step, even between two folders.
        const QSet<ino_t> here(names.cbegin(), names.cend());
        // When x moves from folder a to b and b is flushed, a loses x in the same step, though a
        // was not flushed.
        for (Node& other : nodes_)
            other.names.removeIf([&](const auto& entry) { return here.contains(entry.value()); });
        nodes_[inode].names = names;
    }

    void noteStep()
    {
        PowerCut::Remains remains;
        collect(top_, {}, remains);
        if (steps.isEmpty() || steps.last() != remains)
            steps.append(remains);
    }

    void collect(ino_t folder, const QString& prefix, PowerCut::Remains& remains)
    {
        // Nodes are reached by name only, so a flushed file stays out until a flush of its folder
        // has listed it.
        for (const auto& [name, inode] : std::as_const(nodes_[folder].names).asKeyValueRange()) {
            const Node& node = nodes_[inode];
            remains.insert(prefix + name, node.isFolder ? std::nullopt : std::optional(node.content));
            if (node.isFolder)
                collect(inode, prefix + name + '/', remains);
        }
    }

    // Has to be declared before top_, whose initialiser already inserts the root's node here.
    QMap<ino_t, Node> nodes_;
    const QString root_;
    const ino_t top_;
};

std::mutex mutex;
Drive* drive = nullptr;

int flush(long call, int file)
{
    if (const std::lock_guard lock(mutex); drive) {
        // syncfs() covers a whole file system, so the folder is read anew with all below it,
        // whichever descriptor was given.
        if (call == SYS_syncfs)
            drive->flushedAll();
        else
            drive->flushed(file);
    }
    // The lock ended with the if above, so a slow flush does not hold up other threads.
    return int(syscall(call, file));
}

} // namespace

// These take the place of the C library's, for SQLite and Qt too.
extern "C" {

int fsync(int file)
{
    return flush(SYS_fsync, file);
}

int fdatasync(int file)
{
    return flush(SYS_fdatasync, file);
}

int syncfs(int file) noexcept
{
    return flush(SYS_syncfs, file);
}
}

PowerCut::PowerCut(const QString& folder)
{
    const std::lock_guard lock(mutex);
    drive = new Drive(folder);
}

PowerCut::~PowerCut()
{
    const std::lock_guard lock(mutex);
    delete std::exchange(drive, nullptr);
}

PowerCut::Remains PowerCut::now() const
{
    // There is a last step from the start, since the Drive's constructor notes the first one.
    return atEveryStep().last();
}

QList<PowerCut::Remains> PowerCut::atEveryStep() const
{
    const std::lock_guard lock(mutex);
    return drive->steps;
}

void PowerCut::restore(const Remains& remains, const QString& folder)
{
    QDir(folder).removeRecursively();
    QDir().mkpath(folder);
    // The map is sorted by path, and "a" comes before "a/b", so a folder is made before what it
    // holds.
    for (const auto& [path, content] : remains.asKeyValueRange()) {
        QFile file(folder + '/' + path);
        if (content ? !file.open(QFile::WriteOnly) || file.write(*content) < 0 : !QDir().mkpath(file.fileName()))
            throw std::runtime_error("cannot restore " + path.toStdString());
    }
}
