/*
 * Fetches the catalogue of packs and takes each download from the transfer through the
 * installation until it leaves the list. start() begins a transfer, or goes straight to install()
 * if the file is already there; finish() then forgets the download or stops it with a failure that
 * can be retried. Changes of state end in changed(), which saves the list and announces it, and
 * the constructor reads that list back after a restart. Installing, checking and writing the list
 * are left to worker_.
 */
#include "offline/OfflineDictStore.h"

#include "core/Http.h"
#include "core/NotificationCenter.h"
#include "core/PropertyList.h"
#include "lookup/DictServer.h"
#include "lookup/OfflineDictManager.h"
#include "offline/PackInstaller.h"
#include "util/Notifications.h"

#include <QDir>

using State = OfflineDictStore::Download::State;

namespace {

OfflineDictManager& manager()
{
    return OfflineDictManager::sharedManager();
}

QString listPath()
{
    return manager().folder() + "/Downloads/downloads.xml";
}

/// Named by its digest too, so that one version never goes on from the bytes of another.
QString pathOf(const PackOffer& offer)
{
    return manager().folder() + "/Downloads/" + offer.record.file + '.' + offer.sha256.left(16);
}

void discardFiles(const PackOffer& offer)
{
    Http::discardPartial(pathOf(offer));
    Files::remove(pathOf(offer));
}

void announce()
{
    NotificationCenter::post(Notifications::kOfflineDictsChanged);
}

} // namespace

OfflineDictStore::OfflineDictStore()
{
    for (const QVariant& item : PropertyList::read(listPath()).toList()) {
        const QVariantMap fields = item.toMap();
        if (const auto offer = PackOffer::fromMap(fields)) {
            Download& download = downloads_.emplace_back();
            download.offer = *offer;
            // What was running, installing or suspended was saved as not paused and comes back
            // Suspended, for resumeAll() to start. Failed downloads were saved as paused and wait
            // for the user.
            download.state = fields["paused"].toBool() ? State::Paused : State::Suspended;
            download.received = Http::partialSize(pathOf(*offer));
        }
    }
    // A crash or a damaged list may have left files that no download would ever finish or delete.
    for (const QFileInfo& file : QFileInfo(listPath()).dir().entryInfoList(QDir::Files)) {
        // Compared by its beginning, so that a file with a further ending after a download's path
        // is kept as well.
        const auto owns = [&](const Download& download) { return file.filePath().startsWith(pathOf(download.offer)); };
        if (file.filePath() != listPath() && std::ranges::none_of(downloads_, owns))
            Files::remove(file.filePath());
    }
}

OfflineDictStore& OfflineDictStore::sharedInstance()
{
    static auto* const store = new OfflineDictStore;
    return *store;
}

void OfflineDictStore::refreshCatalogue()
{
    catalogueRequest_.renewLifetime();
    const QUrl url = DictServer::url("/appapi/dblist");
    // Without a server the old offers are cleared; while a request is under way they stay
    // available.
    if (url.isEmpty())
        catalogue_.clear();
    else
        Http::get(catalogueRequest_, url, [this](const Http::Response& response) { takeCatalogue(response); });
    catalogueState_ = url.isEmpty() ? CatalogueState::NoServer : CatalogueState::Loading;
    announce();
}

void OfflineDictStore::takeCatalogue(const Http::Response& response)
{
    const auto offers = response.ok() ? PackOffer::parseCatalogue(response.body) : std::nullopt;
    // After a failure the former offers stay, although the state becomes Failed.
    if (offers)
        catalogue_ = *offers;
    for (const OfflineDictRecord& record : manager().records()) {
        const PackOffer* offer = offerOf(record.productId);
        // Works both ways: version 3 is marked when the minimum is 4, and cleared if the minimum
        // falls back to 3. Nothing is written while the mark is right, and packs that the
        // catalogue lacks keep theirs.
        if (offer && record.outdated != (record.version < offer->minVersion))
            manager().setOutdated(record.productId, !record.outdated);
    }
    catalogueState_ = offers ? CatalogueState::Loaded : CatalogueState::Failed;
    announce();
}

void OfflineDictStore::checkForUpdates()
{
    if (!manager().records().empty())
        refreshCatalogue();
}

const PackOffer* OfflineDictStore::offerOf(const QString& productId) const
{
    const auto found =
        std::ranges::find_if(catalogue_, [&](const PackOffer& offer) { return offer.record.productId == productId; });
    // Points into catalogue_, so it must not be kept beyond the next refresh.
    return found == catalogue_.end() ? nullptr : &*found;
}

bool OfflineDictStore::hasUpdate(const OfflineDictRecord& installed) const
{
    const PackOffer* offer = offerOf(installed.productId);
    return offer && offer->record.version > installed.version;
}

bool OfflineDictStore::hasUpdates() const
{
    return std::ranges::any_of(manager().records(), [this](const auto& record) { return hasUpdate(record); });
}

const OfflineDictStore::Download* OfflineDictStore::downloadOf(const QString& productId) const
{
    const auto found = std::ranges::find_if(
        downloads_, [&](const Download& download) { return download.offer.record.productId == productId; });
    return found == downloads_.end() ? nullptr : &*found;
}

OfflineDictStore::Download* OfflineDictStore::find(const QString& productId)
{
    return const_cast<Download*>(downloadOf(productId));
}

void OfflineDictStore::download(const QString& productId)
{
    const PackOffer* offer = offerOf(productId);
    Download* download = find(productId);
    // A new download needs an offer. A stopped one can go on without the catalogue, by the offer
    // saved with it.
    if (download ? download->state == State::Running || download->state == State::Installing : !offer)
        return;
    // When the digest has changed, the bytes of the former version are useless. They must go
    // before the offer is replaced, since their path is made from the old one.
    if (!download)
        download = &downloads_.emplace_back();
    else if (offer && offer->sha256 != download->offer.sha256)
        discardFiles(download->offer);
    if (offer)
        download->offer = *offer;
    start(*download);
}

void OfflineDictStore::pause(const QString& productId)
{
    if (Download* download = find(productId); download && download->state == State::Running)
        stop(*download, State::Paused);
}

void OfflineDictStore::cancel(const QString& productId)
{
    // During an installation the worker is using the file that forget() would delete.
    if (Download* download = find(productId); download && download->state != State::Installing)
        forget(*download);
}

void OfflineDictStore::suspendAll()
{
    for (Download& download : downloads_) {
        // Installations go on, and downloads that the user paused keep that state, so that
        // resumeAll() leaves them alone.
        if (download.state == State::Running)
            stop(download, State::Suspended);
    }
}

void OfflineDictStore::resumeAll()
{
    for (Download& download : downloads_) {
        if (download.state == State::Suspended)
            start(download);
    }
}

void OfflineDictStore::uninstall(Owner owner, const OfflineDictRecord& record, std::function<void(bool)> done)
{
    worker_.run(owner, [record] { return PackInstaller::uninstall(record); }, std::move(done));
}

void OfflineDictStore::checkInstalledFiles()
{
    worker_.post([] { manager().checkFiles(); });
}

void OfflineDictStore::start(Download& download)
{
    const QString path = pathOf(download.offer);
    // The transfer was completed earlier, for instance when the disk was then too full to install
    // the pack.
    if (QFile::exists(path))
        return install(download);

    // The reference stays good because the elements of a list do not move, and forget() ends the
    // request before it removes one.
    const auto progress = [this, &download](qint64 received, qint64) {
        download.received = received;
        // A server that never ends must not fill the disk.
        if (received > download.offer.record.size)
            return finish(download, InstallResult::Damaged);
        // Progress has a notification of its own, so the list is not written again for each piece
        // that arrives.
        NotificationCenter::post(kProgress);
    };
    const auto done = [this, &download](const Http::Response& response) {
        if (response.ok())
            return install(download);
        stop(download, response.error == Http::Error::CannotWrite ? State::DiskFull : State::NetworkFailed);
    };
    download.state = State::Running;
    download.received = Http::partialSize(path);
    Http::download(download.request, {.url = download.offer.url}, path, progress, done);
    changed();
}

void OfflineDictStore::stop(Download& download, State state)
{
    download.request.renewLifetime();
    download.state = state;
    changed();
}

void OfflineDictStore::install(Download& download)
{
    download.state = State::Installing;
    // Shows a full bar even if start() found the file complete and no progress was reported.
    download.received = download.offer.record.size;
    // The worker gets a copy of the offer, so it does not read a download that may change
    // meanwhile.
    worker_.run(
        download.request, [offer = download.offer] { return PackInstaller::install(offer, pathOf(offer)); },
        [this, &download](InstallResult result) { finish(download, result); });
    changed();
}

void OfflineDictStore::finish(Download& download, InstallResult result)
{
    // The file is kept, so that the next attempt can install it without a new transfer.
    if (result == InstallResult::CannotWrite)
        return stop(download, State::DiskFull);
    if (result == InstallResult::Damaged) {
        download.received = 0;
        // The transfer may still be running if too many bytes came, so it is stopped before its
        // files are deleted.
        stop(download, State::Damaged);
        return discardFiles(download.offer);
    }
    const OfflineDictRecord& record = download.offer.record;
    const Percent::Fields fields{{"id", record.productId}, {"version", QString::number(record.version)}};
    // Sent under lifetime_, since forget() ends the download's own request right after. The answer
    // is not used, so a failed report does not hold up anything.
    Http::send(lifetime_, {.url = DictServer::url("/appapi/dbrec?" + Percent::query(fields)), .repeatable = false}, {});
    forget(download);
}

void OfflineDictStore::forget(Download& download)
{
    download.request.endLifetime();
    discardFiles(download.offer);
    // `download` no longer exists after this, so callers must not touch it once forget() returns.
    downloads_.remove_if([&](const Download& other) { return &other == &download; });
    changed();
}

void OfflineDictStore::changed()
{
    QVariantList list;
    for (const Download& download : downloads_) {
        QVariantMap fields = download.offer.toMap();
        // The three failures count as paused, so that they do not start again by themselves after
        // a restart.
        fields["paused"] = download.state != State::Running && download.state != State::Suspended &&
                           download.state != State::Installing;
        list.append(fields);
    }
    // The task owns its copy of the list, so downloads_ may change before it is written.
    worker_.post([list] { PropertyList::write(listPath(), list); });
    announce();
}
