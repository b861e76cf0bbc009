/*
 * Brings a downloaded pack into use in three steps: check the file, unpack it if it is a
 * translation pack, then swap it in together with its record. A failed check ends the work before
 * the installed file or the list is touched. Removal goes the other way, with the engine's folders
 * first and the record last.
 */
#include "offline/PackInstaller.h"

#include "core/Files.h"
#include "lookup/OfflineDictManager.h"
#include "parser/DictPack.h"

#include <QCryptographicHash>

#include <unistd.h>

namespace {

bool isTranslation(const OfflineDictRecord& record)
{
    return record.content == OfflineDictRecord::Content::Translation;
}

// The file is named after the code, as in TransPack::archivePath(): "ce.zip" gives "ce".
QString codeOf(const OfflineDictRecord& translation)
{
    return translation.file.left(2);
}

// The comparison is exact, so the expected digest must be in lower case, as PackOffer::fromMap()
// leaves it.
bool hasDigest(const QString& path, const QString& sha256)
{
    QFile file(path);
    QCryptographicHash hash(QCryptographicHash::Sha256);
    return file.open(QFile::ReadOnly) && hash.addData(&file) && hash.result().toHex() == sha256;
}

InstallResult checkDictPack(const QString& path)
{
    try {
        DictPack(path).checkAll();
        return InstallResult::Done;
    } catch (const DamagedFile&) {
        return InstallResult::Damaged;
    }
}

// Two products sharing a file name would overwrite each other. The product's own record is passed
// over, or no update could ever be installed.
bool takesAnothersFile(const OfflineDictRecord& record)
{
    return std::ranges::any_of(OfflineDictManager::sharedManager().records(), [&](const OfflineDictRecord& other) {
        return other.file == record.file && other.productId != record.productId;
    });
}

/// The file and its line in the list, or neither: what no list names could never be deleted, and a new version under
/// the old line would count as damaged.
bool putInPlace(const QString& downloaded, const OfflineDictRecord& record)
{
    OfflineDictManager& manager = OfflineDictManager::sharedManager();
    const QString path = manager.pathOf(record);
    // Must be asked before the swap, after which the path exists in either case.
    const bool isNew = !QFile::exists(path);
    // A second name keeps the former version without taking room, or taking it from its readers.
    const QString spare = downloaded + ".former";
    // link() refuses a name that is taken, so a leftover from an interrupted run has to go first.
    Files::remove(spare);
    // On a first install there is nothing to link, so a failure here is expected and ignored.
    std::ignore = link(QFile::encodeName(path), QFile::encodeName(spare));

    // The list is changed only once the file is in place. If either step fails, a new file is
    // deleted and a former one is moved back.
    const bool done = Files::replace(downloaded, path) && manager.add(record);
    if (!done && isNew)
        Files::remove(path);
    else if (!done)
        Files::replace(spare, path);
    Files::remove(spare);
    return done;
}

} // namespace

InstallResult PackInstaller::install(const PackOffer& offer, const QString& downloaded)
{
    OfflineDictRecord record = offer.record;
    // The digest comes last because it reads the whole file; a wrong size is found without that.
    if (takesAnothersFile(record) || Files::size(downloaded) != record.size || !hasDigest(downloaded, offer.sha256))
        return InstallResult::Damaged;
    const InstallResult checked =
        isTranslation(record) ? TransPack::unpack(downloaded, codeOf(record)) : checkDictPack(downloaded);
    if (checked != InstallResult::Done)
        return checked;

    // A pack that was switched off stays off after an update. Any other former state, such as
    // Damaged, gives way to the Enabled of the offer.
    const auto former = OfflineDictManager::sharedManager().record(record.productId);
    if (former && former->state == OfflineDictRecord::State::Disabled)
        record.state = former->state;
    if (putInPlace(downloaded, record))
        return InstallResult::Done;
    // The engine's folders were already filled by unpack(), and without a record nothing would
    // lead to their removal.
    if (!former && isTranslation(record))
        TransPack::remove(codeOf(record));
    return InstallResult::CannotWrite;
}

bool PackInstaller::uninstall(const OfflineDictRecord& record)
{
    // The second of two quick presses.
    if (!OfflineDictManager::sharedManager().record(record.productId))
        return true;
    // The record goes last: if the folders cannot be deleted, the pack stays listed and can be
    // deleted again.
    return (!isTranslation(record) || TransPack::remove(codeOf(record))) &&
           OfflineDictManager::sharedManager().remove(record.productId);
}
