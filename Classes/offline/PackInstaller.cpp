#include "offline/PackInstaller.h"

#include "core/Files.h"
#include "lookup/OfflineDictManager.h"
#include "parser/DictPack.h"

#include <QCryptographicHash>

namespace {

bool isTranslation(const OfflineDictRecord& record)
{
    return record.content == OfflineDictRecord::Content::Translation;
}

QString codeOf(const OfflineDictRecord& translation)
{
    return translation.file.left(2);
}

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

bool takesAnothersFile(const OfflineDictRecord& record)
{
    return std::ranges::any_of(OfflineDictManager::sharedManager().records(), [&](const OfflineDictRecord& other) {
        return other.file == record.file && other.productId != record.productId;
    });
}

} // namespace

InstallResult PackInstaller::install(const PackOffer& offer, const QString& downloaded)
{
    OfflineDictRecord record = offer.record;
    if (takesAnothersFile(record) || Files::size(downloaded) != record.size || !hasDigest(downloaded, offer.sha256))
        return InstallResult::Damaged;
    const InstallResult checked =
        isTranslation(record) ? TransPack::unpack(downloaded, codeOf(record)) : checkDictPack(downloaded);
    if (checked != InstallResult::Done)
        return checked;

    OfflineDictManager& manager = OfflineDictManager::sharedManager();
    const auto former = manager.record(record.productId);
    if (former && former->state == OfflineDictRecord::State::Disabled)
        record.state = former->state;
    if (Files::replace(downloaded, manager.pathOf(record)) && manager.add(record))
        return InstallResult::Done;
    // What no list names could never be deleted.
    if (!former) {
        Files::remove(manager.pathOf(record));
        if (isTranslation(record))
            TransPack::remove(codeOf(record));
    }
    return InstallResult::CannotWrite;
}

bool PackInstaller::uninstall(const OfflineDictRecord& record)
{
    return (!isTranslation(record) || TransPack::remove(codeOf(record))) &&
           OfflineDictManager::sharedManager().remove(record.productId);
}
