#include "core/Http.h"
#include "core/Json.h"
#include "core/WorkQueues.h"
#include "kit/Routes.h"
#include "lookup/BuiltInDictionary.h"
#include "lookup/ClipboardLookup.h"
#include "lookup/DictServer.h"
#include "notices/DesktopNotifier.h"
#include "offline/OfflineDictStore.h"
#include "offline/OfflineDictViewController.h"
#include "settings/DictSettings.h"
#include "shell/features/Features.h"
#include "stats/StatManager.h"

using namespace std::chrono_literals;

namespace {

/// The built-in dictionary, the offline packs and the clipboard lookup.
class LookupFeature : public Feature {
public:
    using Feature::Feature;

    void launch() override
    {
        routes().openOfflineDictionaries = [this] {
            NavigationController& stack = app.tabViewController().gotoTab(Tab::Settings);
            stack.popToRoot(false);
            stack.push(makeScreen<OfflineDictViewController>());
        };
        clipboard_.onFound = [](const KLDictWord& word) {
            DesktopNotifier::show(
                {"clipboard", word.word, word.definitionLines().mid(0, 3).join('\n'), {{"word", word.word}}});
        };
    }

    void didAppear() override
    {
        // Before anybody types: a first letter reads and checks the most pages of the index, and a Chinese word loads
        // the tables of Traditional characters. A misspelt word reads the whole spelling table.
        lowPriorityQueue().post([] {
            for (const QChar first : QString("abcdefghijklmnopqrstuvwxyz词"))
                BuiltInDictionary::shared().suggestions(first);
            BuiltInDictionary::shared().corrections("speling");
        });
        store().checkInstalledFiles();
        store().resumeAll();
        fetchTestGroup();
        MainQueue::after(this, 10s, [] { store().checkForUpdates(); });
    }

    void didResignActive() override { clipboard_.start(); }
    void didBecomeActive() override { clipboard_.stop(); }

    void willTerminate() override
    {
        clipboard_.stop();
        // Nobody would answer a click on it.
        DesktopNotifier::cancel("clipboard");
        store().suspendAll();
    }

    bool openNotice(const QVariantMap& userInfo) override
    {
        if (!userInfo.contains("word") || !routes().lookUp)
            return false;
        StatManager::sharedInstance().onClipboardQueryEvent("kClipboardQueryClick");
        routes().lookUp(userInfo["word"].toString());
        return true;
    }

private:
    static OfflineDictStore& store() { return OfflineDictStore::sharedInstance(); }

    void fetchTestGroup()
    {
        Http::get(this, DictServer::url("/appapi/userconfig"), [](const Http::Response& response) {
            if (const QString group = Json::text(Json::parse(response.body)["abtest"]);
                response.ok() && !group.isEmpty())
                DictSettings::sharedInstance().abTest.set(group);
        });
    }

    ClipboardLookup clipboard_;
};

} // namespace

std::unique_ptr<Feature> makeLookupFeature(KemlinDictAppDelegate& app)
{
    return std::make_unique<LookupFeature>(app);
}
