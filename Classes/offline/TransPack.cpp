/*
 * Keeps the engine's data folder in step with the translation packs, each of which fills two
 * folders, one per direction. An archive is unpacked and checked beside the data folder before its
 * pairs are moved in. One mutex covers checking, swapping and deleting, so no caller sees a swap
 * halfway.
 */
#include "offline/TransPack.h"

#include "core/Files.h"
#include "core/Paths.h"
#include "core/Zip.h"
#include "engine/PackCheck.h"
#include "lookup/OfflineDictManager.h"

#include <QScopeGuard>

#include <array>

namespace {

/// The translation tab and the store of packs may both be at it.
std::mutex changing;

std::array<QString, 2> pairsOf(const QString& code)
{
    return {code.left(1) + '2' + code.right(1), code.right(1) + '2' + code.left(1)};
}

// Takes no lock itself: unpack() calls it while holding the mutex, which one thread cannot lock
// twice.
bool holdsBothPairs(const QString& folder, const QString& code)
{
    return std::ranges::all_of(pairsOf(code), [&](const QString& pair) {
        return trans::checkPairData(pair.toStdString(), QFile::encodeName(folder).toStdString());
    });
}

} // namespace

QString TransPack::dataDir()
{
    return Paths::caches("transdata");
}

QString TransPack::archivePath(const QString& code)
{
    return OfflineDictManager::sharedManager().folder() + '/' + code + ".zip";
}

bool TransPack::isUnpacked(const QString& code)
{
    const std::lock_guard lock(changing);
    return holdsBothPairs(dataDir(), code);
}

InstallResult TransPack::unpack(const QString& archive, const QString& code)
{
    const std::lock_guard lock(changing);
    const QString aside = dataDir() + ".unpacking";
    // Declared after the lock, so it runs before the lock is released, and the next caller finds
    // the folder gone.
    const auto cleanUp = qScopeGuard([&] { Files::remove(aside); });

    const Zip::Result unpacked = Zip::unpack(archive, aside);
    if (unpacked == Zip::Result::CannotWrite)
        return InstallResult::CannotWrite;
    // Any failure to unpack other than one of writing is put down to the archive.
    if (unpacked != Zip::Result::Done || !holdsBothPairs(aside, code))
        return InstallResult::Damaged;
    for (const QString& pair : pairsOf(code)) {
        if (!Files::replace(aside + '/' + pair, dataDir() + '/' + pair))
            return InstallResult::CannotWrite;
    }
    return InstallResult::Done;
}

bool TransPack::remove(const QString& code)
{
    const std::lock_guard lock(changing);
    // Stops at the first pair that cannot be deleted.
    return std::ranges::all_of(pairsOf(code),
                               [](const QString& pair) { return Files::remove(dataDir() + '/' + pair); });
}
