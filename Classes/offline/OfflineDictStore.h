#pragma once

#include "core/SerialQueue.h"
#include "offline/PackOffer.h"
#include "offline/TransPack.h"

#include <list>

namespace Http {
struct Response;
}

/// The catalogue of offline packs and their downloads, which go on without a screen. Main thread only.
///
/// Every change is announced by kOfflineDictsChanged, as those of the installed packs are.
class OfflineDictStore {
public:
    enum class CatalogueState { NoServer, Loading, Loaded, Failed };

    struct Download {
        enum class State {
            Running,
            Paused,
            /// Paused because the app left the foreground or ended; it goes on by itself.
            Suspended,
            Installing,
            NetworkFailed,
            Damaged,
            DiskFull,
        };
        PackOffer offer;
        State state = State::Running;
        qint64 received = 0;
        Lifetime request;
    };

    /// Posted when nothing but the number of bytes received has changed.
    static inline const QString kProgress = QStringLiteral("kOfflineDictProgress");

    /// Finds the downloads that the last run left unfinished.
    OfflineDictStore();
    static OfflineDictStore& sharedInstance();

    /// Fetches the catalogue, and marks the installed packs that it calls outdated.
    void refreshCatalogue();
    /// The same, unless nothing is installed.
    void checkForUpdates();
    CatalogueState catalogueState() const { return catalogueState_; }
    const std::vector<PackOffer>& catalogue() const { return catalogue_; }
    const PackOffer* offerOf(const QString& productId) const;
    bool hasUpdate(const OfflineDictRecord& installed) const;
    bool hasUpdates() const;

    const std::list<Download>& downloads() const { return downloads_; }
    const Download* downloadOf(const QString& productId) const;
    /// Starts, resumes or retries.
    void download(const QString& productId);
    void pause(const QString& productId);
    void cancel(const QString& productId);
    /// For leaving the foreground and coming back; what a person paused stays paused.
    void suspendAll();
    void resumeAll();

    void uninstall(Owner owner, const OfflineDictRecord& record, std::function<void(bool removed)> done);
    /// Marks the installed packs whose files are gone or cut short.
    void checkInstalledFiles();

private:
    Download* find(const QString& productId);
    void takeCatalogue(const Http::Response& response);
    void start(Download& download);
    void stop(Download& download, Download::State state);
    void install(Download& download);
    void finish(Download& download, InstallResult result);
    void forget(Download& download);
    void changed();

    CatalogueState catalogueState_ = CatalogueState::NoServer;
    std::vector<PackOffer> catalogue_;
    std::list<Download> downloads_;
    SerialQueue worker_{"offline packs"};
    Lifetime catalogueRequest_;
    Lifetime lifetime_;
};
