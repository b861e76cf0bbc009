#pragma once

#include <QByteArray>
#include <QList>
#include <QString>

#include <optional>

/// Zip archives, which are taken to come from strangers. These calls block: use them on a worker.
namespace Zip {

enum class Result {
    Done,
    /// Missing, no archive, cut off, encrypted, or a wrong check sum.
    Damaged,
    /// A name that leads out of the folder, or a link.
    Unsafe,
    /// Beyond the limits.
    TooLarge,
    /// Most often a full disk.
    CannotWrite,
};

/// What an archive may unpack to, counted as it is inflated, whatever it declares.
struct Limits {
    qint64 bytes = qint64(2) << 30;
    int entries = 50'000;
    /// Unpacked bytes for each packed one, beyond the first 32 MB.
    int ratio = 200;
};

enum class Mode {
    /// The folder becomes exactly the archive's content.
    Replace,
    /// The archive's files replace those of their names; everything else in the folder stays.
    Merge,
};

/// Unpacks beside `folder` and only then moves the files in: a refused archive leaves the folder as it was.
Result unpack(const QString& archive, const QString& folder, Mode mode = Mode::Replace, const Limits& limits = {});

/// The names of the entries; nothing for a damaged archive.
std::optional<QStringList> names(const QString& archive);

/// One entry's content; nothing when it is missing, damaged or longer than `limit`.
std::optional<QByteArray> read(const QString& archive, const QString& name, qint64 limit = 64 << 20);

struct Entry {
    QString name;
    QByteArray content;
    bool compressed = true;
    /// A symbolic link, whose target is `content`.
    bool link = false;
};

/// The bytes of an archive of these entries, with their names as given; empty on failure.
QByteArray pack(const QList<Entry>& entries);

} // namespace Zip
