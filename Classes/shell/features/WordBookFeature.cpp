#include "KLWordBookManager/KLWordBook.h"
#include "core/Percent.h"
#include "review/ReviewCheck.h"
#include "settings/Servers.h"
#include "shell/Feature.h"
#include "shell/KemlinDictAppDelegate.h"
#include "shell/features/Features.h"
#include "stats/StatManager.h"
#include "ui/screens/NavigationController.h"
#include "util/AppInfo.h"
#include "wordbook/KemlinWordBookViewController.h"

namespace {

QUrl syncUrl()
{
    const StatManager& device = StatManager::sharedInstance();
    return Servers::url(Server::Dictionary, "/wordbook/api?" + Percent::query({{"appVer", AppInfo::keyfrom()},
                                                                               {"id", device.macID},
                                                                               {"model", device.model},
                                                                               {"deviceid", device.deviceID},
                                                                               {"mid", device.sysVersion},
                                                                               {"requestNum", "2000"}}));
}

class WordBookFeature : public Feature {
public:
    using Feature::Feature;

    ~WordBookFeature() override { review_->onBadge = {}; }

    void launch() override
    {
        KLWordBook::sharedInstance().configureWithDbFileName("wordbookPro.db", syncUrl);
        KemlinDictTabViewController& tabs = app.tabViewController();
        tabs.setRoot(Tab::WordBook, [review = review_] { return makeScreen<KemlinWordBookViewController>(review); });
        review_->onBadge = [&tabs](int count) {
            if (tabs.selectedTab() != Tab::WordBook)
                tabs.setBadge(Tab::WordBook, count);
        };
    }

    void didAppear() override { review_->rebuildPlan(); }
    void willEnterForeground() override { review_->rebuildPlan(); }
    void dayDidChange() override { review_->rebuildPlan(); }
    void didResignActive() override { review_->startReminding(); }
    void didBecomeActive() override { review_->stopReminding(); }

    bool openNotice(const QVariantMap& userInfo) override
    {
        if (!userInfo.contains(ReviewCheck::kReminder))
            return false;
        ViewController* root = app.tabViewController().gotoTab(Tab::WordBook).root();
        static_cast<KemlinWordBookViewController*>(root)->goToReviewWords();
        return true;
    }

private:
    const std::shared_ptr<ReviewCheck> review_ = std::make_shared<ReviewCheck>();
};

} // namespace

std::unique_ptr<Feature> makeWordBookFeature(KemlinDictAppDelegate& app)
{
    return std::make_unique<WordBookFeature>(app);
}
