#include "core/NotificationCenter.h"
#include "core/Reachability.h"
#include "kit/Routes.h"
#include "kit/browser/Links.h"
#include "shell/features/Features.h"
#include "store/coins/KLPayLogViewController.h"
#include "store/parts/ReadersRequests.h"
#include "store/parts/StoreLinks.h"
#include "store/shelf/BSViewController.h"
#include "storecore/download/BSDownloader.h"
#include "storecore/shelf/StoreUpdates.h"
#include "util/Notifications.h"

namespace {

constexpr std::chrono::seconds kLibraryUpdateDelay{8};

class StoreFeature : public Feature {
public:
    using Feature::Feature;

    void launch() override
    {
        tabs().setRoot(Tab::Store, [this] {
            const auto shelf = makeScreen<BSViewController>();
            shelf->setHasNewUpdate(newItems_ > 0);
            return shelf;
        });
        routes().openStoreLink = StoreLinks::open;
        routes().openBookDetails = ReadersRequests::openDetails;
        routes().updateBook = ReadersRequests::update;
        routes().openPurchaseLog = [](ViewController& from) {
            from.navigationController()->push(makeScreen<KLPayLogViewController>());
        };
    }

    void didAppear() override
    {
        NotificationCenter::observe(this, Reachability::kChanged, [] {
            if (Reachability::isWiFi())
                BSDownloader::sharedInstance().resumeAllInteruptedJob();
            else
                BSDownloader::sharedInstance().pauseAllDownloadingJob();
        });
        StoreUpdates::countNewItems(this, [this](int count) { showNewItems(count); });
        MainQueue::after(this, kLibraryUpdateDelay, [this] {
            StoreUpdates::updateLibrary(this, [this](int updatedParts) { showBadge(updatedParts); });
        });
    }

    bool openLink(const IncomingLink& link) override
    {
        if (link.scheme != "kldict")
            return false;
        const QString text = link.scheme + "://" + link.rest;
        if (link.rest == "epay?success=true" || link.rest.startsWith("coin?success=true"))
            NotificationCenter::post(Notifications::kEventRefreshBook);
        else if (Links::leadsToStore(text))
            StoreLinks::open(*tabs().gotoTab(Tab::Store).top(), QUrl(text));
        else
            return false;
        return true;
    }

private:
    KemlinDictTabViewController& tabs() const { return app.tabViewController(); }
    BSViewController* shelf() const { return tabs().existingRoot<BSViewController>(Tab::Store); }

    void showNewItems(int count)
    {
        newItems_ = count;
        if (shelf())
            shelf()->setHasNewUpdate(count > 0);
        showBadge(0);
    }

    void showBadge(int updatedParts)
    {
        // Whoever has been to the shelf has seen its mark for the new items.
        if (tabs().selectedTab() != Tab::Store)
            tabs().setBadge(Tab::Store, updatedParts + (shelf() ? 0 : newItems_));
    }

    int newItems_ = 0;
};

} // namespace

std::unique_ptr<Feature> makeStoreFeature(KemlinDictAppDelegate& app)
{
    return std::make_unique<StoreFeature>(app);
}
