#include "core/Percent.h"
#include "core/Reachability.h"
#include "home/IndexContainerViewController.h"
#include "home/PushInfoProcessor.h"
#include "home/ResourceManager.h"
#include "kit/Routes.h"
#include "settings/DictSettings.h"
#include "shell/features/Features.h"

namespace {

constexpr std::chrono::hours kBackgroundFetchInterval{1};

class HomeFeature : public Feature {
public:
    using Feature::Feature;

    void launch() override
    {
        ResourceManager::initHomePageResources();
        app.tabViewController().setRoot(Tab::Dictionary, [] { return makeScreen<IndexContainerViewController>(); });
        routes().lookUp = [this](const QString& word) { gotoHome().queryWord(word); };
        routes().openFeedItem = [this](const QString& id) { PushInfoProcessor::process(gotoHome(), {{"infoId", id}}); };
    }

    void didAppear() override
    {
        if (auto* screen = home())
            screen->preloadLookup();
    }

    void didResignActive() override
    {
        backgroundFetch_.repeat(kBackgroundFetchInterval, [this] {
            if (home() && DictSettings::sharedInstance().needBackgroundFetch() && Reachability::isWiFi())
                home()->updateHomepageBackground();
        });
    }

    void didBecomeActive() override { backgroundFetch_.stop(); }

    bool openLink(const IncomingLink& link) override
    {
        if (link.scheme == "kldictinfoline") {
            routes().openFeedItem(link.rest);
            return true;
        }
        const QString word = Percent::decodeForm(link.rest).value_or(QString()).trimmed();
        if (link.scheme != "dictapi" || word.isEmpty())
            return false;
        routes().lookUp(word);
        return true;
    }

    bool openNotice(const QVariantMap& userInfo) override
    {
        const bool isPush = userInfo.value("type").toString().startsWith("push_");
        if (isPush)
            PushInfoProcessor::process(gotoHome(), QJsonObject::fromVariantMap(userInfo));
        return isPush;
    }

private:
    IndexContainerViewController* home() const
    {
        return app.tabViewController().existingRoot<IndexContainerViewController>(Tab::Dictionary);
    }

    IndexContainerViewController& gotoHome() const
    {
        app.tabViewController().gotoTab(Tab::Dictionary);
        return *home();
    }

    Timer backgroundFetch_;
};

} // namespace

std::unique_ptr<Feature> makeHomeFeature(KemlinDictAppDelegate& app)
{
    return std::make_unique<HomeFeature>(app);
}
