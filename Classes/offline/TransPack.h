#pragma once

#include <QString>

enum class InstallResult {
    Done,
    /// Not what the catalogue promised, unsafe, or incomplete.
    Damaged,
    /// Most often a full disk.
    CannotWrite,
};

/// The translation packs in the engine's data folder. A pack's code is its two languages: "ce" holds the pairs "c2e"
/// and "e2c". These calls block: use them on a worker.
namespace TransPack {

/// The engine's data folder.
QString dataDir();
/// Where the downloaded archive is kept, so that a pack can be unpacked again when the caches have been emptied.
QString archivePath(const QString& code);

/// Whether both pairs pass the engine's check.
bool isUnpacked(const QString& code);

/// Unpacks the archive aside, checks both pairs there, and only then swaps their two folders in. Other pairs, and on
/// failure the former pack, stay as they are.
InstallResult unpack(const QString& archive, const QString& code);

/// Deletes the two pairs.
bool remove(const QString& code);

} // namespace TransPack
