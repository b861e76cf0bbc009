#pragma once

#include "lookup/OfflineDictRecord.h"

#include <QJsonObject>

#include <map>
#include <memory>
#include <mutex>
#include <optional>
#include <vector>

class DictPack;

/// The registry of installed packs, and the way into their entries. Callable from any thread.
///
/// A change holds only once the list is on the disk, answers whether it is, and is announced by kOfflineDictsChanged.
class OfflineDictManager {
public:
    explicit OfflineDictManager(QString folder);
    static OfflineDictManager& sharedManager();

    /// What the installed dictionaries say about `word`, by result-page dictionary id. Those that are switched off,
    /// outdated, damaged or of the other script are left out. Quick enough for the main thread.
    QJsonObject queryWord(const QString& word);
    /// MP3 data; empty unless that voice pack is in use and holds the word.
    QByteArray queryVoice(const QString& productId, const QString& word);

    /// In the order of their installation.
    std::vector<OfflineDictRecord> records() const;
    std::optional<OfflineDictRecord> record(const QString& productId) const;
    /// The records of the translation packs that are installed.
    std::vector<OfflineDictRecord> transDataInfo() const;

    const QString& folder() const { return folder_; }
    QString pathOf(const OfflineDictRecord& record) const { return folder_ + '/' + record.file; }

    /// Registers a pack whose file is in place, instead of its former version.
    bool add(const OfflineDictRecord& record);
    /// Forgets a pack and deletes its file.
    bool remove(const QString& productId);
    bool setState(const QString& productId, OfflineDictRecord::State state);
    bool setOutdated(const QString& productId, bool outdated);

    /// Marks the packs whose files are gone or cut short. Other damage shows when the damaged part is read.
    void checkFiles();

private:
    using Records = std::vector<OfflineDictRecord>;

    QString listPath() const { return folder_ + "/offlinedict.xml"; }
    bool change(const std::function<void(Records&)>& edit);
    std::shared_ptr<const DictPack> packOf(const OfflineDictRecord& record);
    void markDamaged(const OfflineDictRecord& record);
    QByteArray find(const OfflineDictRecord& record, const QString& word);

    const QString folder_;
    /// Held while the list is written, so that lookups need not wait for the disk.
    std::mutex changing_;
    mutable std::mutex mutex_;
    Records records_;
    std::map<QString, std::shared_ptr<const DictPack>> packs_;
};
