/*
 * Keeps the list of installed packs in memory and on the disk, and answers lookups from the packs'
 * files. Edits go through change(), which alters a copy, writes it and then replaces the list that
 * readers see. Lookups walk a copy of the records, pass over the packs that do not fit and read
 * the rest through packOf(), which keeps opened packs until the next change. A pack found damaged
 * while it is read is marked through the same change(), so even a lookup can write the list and
 * post the notification.
 */
#include "lookup/OfflineDictManager.h"

#include "core/Json.h"
#include "core/NotificationCenter.h"
#include "core/Paths.h"
#include "core/PropertyList.h"
#include "lookup/Simplified.h"
#include "parser/DictPack.h"
#include "util/KLUtils.h"
#include "util/Notifications.h"

#include <algorithm>

using Content = OfflineDictRecord::Content;
using State = OfflineDictRecord::State;

OfflineDictManager::OfflineDictManager(QString folder) : folder_(std::move(folder))
{
    const QVariant list = PropertyList::read(listPath());
    // A missing file means that nothing is installed yet. One that is there but holds no list is
    // put aside, and the registry starts empty.
    if (list.typeId() != QMetaType::QVariantList && QFile::exists(listPath()))
        Files::putAside(listPath(), "离线词典列表");
    for (const QVariant& fields : list.toList()) {
        if (const auto record = OfflineDictRecord::fromMap(fields.toMap()))
            records_.push_back(*record);
    }
}

OfflineDictManager& OfflineDictManager::sharedManager()
{
    // Never destroyed: an installation may still be under way when the process ends.
    static auto* const manager = new OfflineDictManager(Paths::applicationSupport("PurchasedDictionary"));
    return *manager;
}

QJsonObject OfflineDictManager::queryWord(const QString& word)
{
    const QString text = word.trimmed();
    if (text.isEmpty())
        return {};
    // The first character decides: "apple" (0x61) and "été" (0xE9) ask the dictionaries for Latin
    // input, "苹果" (0x82F9) the others.
    const bool latin = text.front().unicode() <= 0x100;
    QJsonObject entries;
    for (const OfflineDictRecord& record : records()) {
        if (!record.isUsing() || record.content != Content::PageModel || record.isEngDict() != latin)
            continue;
        const QString id = KLUtils::dictKeyFromProductID(record.productId);
        const QJsonObject entry = Json::parse(find(record, text)).toObject();
        if (!id.isEmpty() && !entry.isEmpty())
            entries[id] = entry;
    }
    return entries;
}

QByteArray OfflineDictManager::queryVoice(const QString& productId, const QString& word)
{
    const auto pack = record(productId);
    return pack && pack->isUsing() && pack->content == Content::Voice ? find(*pack, word) : QByteArray();
}

std::vector<OfflineDictRecord> OfflineDictManager::records() const
{
    const std::lock_guard lock(mutex_);
    return records_;
}

std::optional<OfflineDictRecord> OfflineDictManager::record(const QString& productId) const
{
    const std::lock_guard lock(mutex_);
    const auto found = std::ranges::find(records_, productId, &OfflineDictRecord::productId);
    return found == records_.end() ? std::nullopt : std::optional(*found);
}

std::vector<OfflineDictRecord> OfflineDictManager::transDataInfo() const
{
    Records packs = records();
    std::erase_if(packs, [](const OfflineDictRecord& pack) { return pack.content != Content::Translation; });
    return packs;
}

bool OfflineDictManager::add(const OfflineDictRecord& added)
{
    const auto former = record(added.productId);
    const bool saved = change([&](Records& records) {
        // A known pack keeps its place in the list; a new one goes to the end.
        const auto found = std::ranges::find(records, added.productId, &OfflineDictRecord::productId);
        (found == records.end() ? records.emplace_back() : *found) = added;
    });
    // Until the new list is saved, the old one still names the former file. If both versions share
    // a file name, that file is already the new pack and must stay.
    if (saved && former && former->file != added.file)
        Files::remove(pathOf(*former));
    return saved;
}

bool OfflineDictManager::remove(const QString& productId)
{
    // The file goes first: on a full disk that makes the room for the new list.
    const auto removed = record(productId);
    return removed && Files::remove(pathOf(*removed)) && change([&](Records& records) {
               std::erase_if(records, [&](const OfflineDictRecord& record) { return record.productId == productId; });
           });
}

bool OfflineDictManager::setState(const QString& productId, State state)
{
    return change([&](Records& records) {
        for (OfflineDictRecord& record : records) {
            if (record.productId == productId)
                record.state = state;
        }
    });
}

bool OfflineDictManager::setOutdated(const QString& productId, bool outdated)
{
    return change([&](Records& records) {
        for (OfflineDictRecord& record : records) {
            if (record.productId == productId)
                record.outdated = outdated;
        }
    });
}

void OfflineDictManager::checkFiles()
{
    for (const OfflineDictRecord& record : records()) {
        // The size of a missing file is 0, so one comparison finds files that are gone as well as
        // those cut short. Packs already marked are skipped, or each check would report them
        // again.
        if (record.state != State::Damaged && QFileInfo(pathOf(record)).size() != record.size)
            markDamaged(record);
    }
}

void OfflineDictManager::markDamaged(const OfflineDictRecord& record)
{
    setState(record.productId, State::Damaged);
    Files::reportDamage(record.name);
}

bool OfflineDictManager::change(const std::function<void(Records&)>& edit)
{
    {
        // Held from the copy to the swap, so that two edits cannot start from the same list and
        // one undo the other.
        const std::lock_guard changing(changing_);
        Records changed = records();
        edit(changed);
        QVariantList list;
        for (const OfflineDictRecord& record : changed)
            list.append(record.toMap());
        if (!PropertyList::write(listPath(), list))
            return false;
        const std::lock_guard lock(mutex_);
        records_ = std::move(changed);
        // A file may have been replaced under the same name, so opened packs are dropped. A lookup
        // under way keeps its own through the shared_ptr.
        packs_.clear();
    }
    // Both locks are free by now, so an observer may read or change the registry without a
    // deadlock.
    NotificationCenter::post(Notifications::kOfflineDictsChanged);
    return true;
}

std::shared_ptr<const DictPack> OfflineDictManager::packOf(const OfflineDictRecord& record)
{
    const std::lock_guard lock(mutex_);
    auto& pack = packs_[record.file];
    // If opening throws, the slot stays null and the next lookup tries again.
    if (!pack)
        pack = std::make_shared<DictPack>(pathOf(record));
    return pack;
}

QByteArray OfflineDictManager::find(const OfflineDictRecord& record, const QString& word)
{
    try {
        const auto pack = packOf(record);
        const QByteArray item = pack->find(word);
        // The word is tried as typed first; after a miss, 蘋果 is looked up again as 苹果.
        return item.isEmpty() ? pack->find(toSimplified(word)) : item;
    } catch (const DamagedFile&) {
        // packOf() has released mutex_ by now, which markDamaged() needs to take again through
        // change().
        markDamaged(record);
        return {};
    }
}
