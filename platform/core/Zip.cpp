#include "core/Zip.h"

#include "core/Files.h"

#include <QDirIterator>
#include <QStringDecoder>
#include <QTemporaryDir>
#include <QTemporaryFile>

#include <functional>
#include <sys/stat.h>
#include <unzip.h>
#include <zip.h>

using Zip::Result;

namespace {

constexpr qint64 kAlwaysAllowedBytes = 32 << 20;
constexpr int kMadeOnUnix = 3 << 8;
constexpr int kUtf8Names = 1 << 11;
constexpr int kEncrypted = 1;

/// Archives made on Chinese systems have their names in the local encoding, and nothing says so.
QString decodeName(QByteArrayView name)
{
    return name.isValidUtf8() ? QString::fromUtf8(name) : QStringDecoder("GB18030")(name);
}

/// An open archive that stands at one of its entries.
class Reader {
public:
    explicit Reader(const QString& archive) : file_(unzOpen64(QFile::encodeName(archive).constData()), unzClose) {}

    /// Stands at each entry in turn, until `visit` answers something other than Done.
    Result forEach(const std::function<Result()>& visit)
    {
        if (!file_)
            return Result::Damaged;
        int status = unzGoToFirstFile(file_.get());
        for (; status == UNZ_OK; status = unzGoToNextFile(file_.get())) {
            if (!readHeader())
                return Result::Damaged;
            if (const Result result = visit(); result != Result::Done)
                return result;
        }
        return status == UNZ_END_OF_LIST_OF_FILE ? Result::Done : Result::Damaged;
    }

    const QString& name() const { return name_; }
    bool isFolder() const { return name_.endsWith('/'); }
    bool isLink() const { return S_ISLNK(info_.external_fa >> 16); }

    /// Inflates the entry into `sink`, taking its size off `budget`.
    Result copy(qint64& budget, const std::function<bool(QByteArrayView)>& sink)
    {
        if ((info_.flag & kEncrypted) || unzOpenCurrentFile(file_.get()) != UNZ_OK)
            return Result::Damaged;
        char block[64 << 10];
        quint64 total = 0;
        while (const int count = unzReadCurrentFile(file_.get(), block, sizeof block)) {
            if (count < 0)
                return Result::Damaged;
            if ((budget -= count) < 0)
                return Result::TooLarge;
            if (!sink({block, count}))
                return Result::CannotWrite;
            total += count;
        }
        const bool whole = unzCloseCurrentFile(file_.get()) == UNZ_OK && total == info_.uncompressed_size;
        return whole ? Result::Done : Result::Damaged;
    }

private:
    bool readHeader()
    {
        char name[4096];
        if (unzGetCurrentFileInfo64(file_.get(), &info_, name, sizeof name, nullptr, 0, nullptr, 0) != UNZ_OK ||
            info_.size_filename >= sizeof name)
            return false;
        name_ = decodeName({name, qsizetype(info_.size_filename)}).replace('\\', '/');
        return true;
    }

    std::unique_ptr<void, decltype(&unzClose)> file_;
    unz_file_info64 info_{};
    QString name_;
};

Result extractEntry(Reader& reader, const QString& folder, qint64& budget)
{
    if (QDir::cleanPath(reader.name()) == ".")
        return Result::Done;
    const auto path = Files::inside(folder, reader.name());
    if (!path || reader.isLink())
        return Result::Unsafe;
    if (!QDir().mkpath(reader.isFolder() ? *path : QFileInfo(*path).path()))
        return Result::CannotWrite;
    if (reader.isFolder())
        return Result::Done;

    QFile file(*path);
    if (!file.open(QFile::WriteOnly | QFile::Unbuffered))
        return Result::CannotWrite;
    return reader.copy(budget,
                       [&](QByteArrayView block) { return file.write(block.data(), block.size()) == block.size(); });
}

bool merge(const QString& source, const QString& folder)
{
    QStringList files;
    for (QDirIterator all(source, QDir::Files | QDir::Hidden, QDirIterator::Subdirectories); all.hasNext();)
        files.append(all.next().sliced(source.size()));
    // A file must not take the place of somebody's folder.
    return std::ranges::none_of(files, [&](const QString& file) { return QFileInfo(folder + file).isDir(); }) &&
           std::ranges::all_of(files,
                               [&](const QString& file) { return Files::replace(source + file, folder + file); });
}

bool addEntry(zipFile file, const Zip::Entry& entry)
{
    zip_fileinfo info{};
    info.tmz_date = {.tm_mday = 1, .tm_year = 1980};
    info.external_fa = uLong(entry.link                 ? S_IFLNK | 0777
                             : entry.name.endsWith('/') ? S_IFDIR | 0755
                                                        : S_IFREG | 0644)
                       << 16;
    return zipOpenNewFileInZip4(file, entry.name.toUtf8(), &info, nullptr, 0, nullptr, 0, nullptr,
                                entry.compressed ? Z_DEFLATED : 0, entry.compressed ? Z_DEFAULT_COMPRESSION : 0, 0,
                                -MAX_WBITS, DEF_MEM_LEVEL, Z_DEFAULT_STRATEGY, nullptr, 0, kMadeOnUnix,
                                kUtf8Names) == ZIP_OK &&
           zipWriteInFileInZip(file, entry.content.constData(), unsigned(entry.content.size())) == ZIP_OK &&
           zipCloseFileInZip(file) == ZIP_OK;
}

} // namespace

Result Zip::unpack(const QString& archive, const QString& folder, Mode mode, const Limits& limits)
{
    const QFileInfo target(QDir::cleanPath(folder));
    if (folder.isEmpty() || !Files::makeFolder(target.absolutePath()))
        return Result::CannotWrite;
    const QTemporaryDir staging(target.absolutePath() + "/.unpacking-XXXXXX");
    if (!staging.isValid())
        return Result::CannotWrite;

    qint64 budget = std::min(limits.bytes, kAlwaysAllowedBytes + QFileInfo(archive).size() * limits.ratio);
    int entries = 0;
    Reader reader(archive);
    const Result result = reader.forEach(
        [&] { return ++entries > limits.entries ? Result::TooLarge : extractEntry(reader, staging.path(), budget); });
    if (result != Result::Done)
        return result;

    const auto moveIn = mode == Mode::Replace ? Files::replace : merge;
    return moveIn(staging.path(), target.absoluteFilePath()) ? Result::Done : Result::CannotWrite;
}

std::optional<QStringList> Zip::names(const QString& archive)
{
    QStringList names;
    Reader reader(archive);
    const Result result = reader.forEach([&] {
        names.append(reader.name());
        return Result::Done;
    });
    return result == Result::Done ? std::optional(names) : std::nullopt;
}

std::optional<QByteArray> Zip::read(const QString& archive, const QString& name, qint64 limit)
{
    std::optional<QByteArray> content;
    Reader reader(archive);
    const Result result = reader.forEach([&] {
        if (content || reader.name() != name)
            return Result::Done;
        content.emplace();
        return reader.copy(limit, [&](QByteArrayView block) {
            content->append(block);
            return true;
        });
    });
    return result == Result::Done ? content : std::nullopt;
}

QByteArray Zip::pack(const QList<Entry>& entries)
{
    QTemporaryFile scratch;
    zipFile file = scratch.open() ? zipOpen(QFile::encodeName(scratch.fileName()), APPEND_STATUS_CREATE) : nullptr;
    if (!file)
        return {};
    const bool added = std::ranges::all_of(entries, [&](const Entry& entry) { return addEntry(file, entry); });
    return zipClose(file, nullptr) == ZIP_OK && added ? scratch.readAll() : QByteArray();
}
