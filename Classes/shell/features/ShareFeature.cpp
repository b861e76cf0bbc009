#include "core/NotificationCenter.h"
#include "core/Reachability.h"
#include "kit/Routes.h"
#include "settings/DictSettings.h"
#include "share/KLShareConfigurator.h"
#include "share/KLShareMenu.h"
#include "share/KLSignControllerForQwoTavu.h"
#include "share/MemvoSDKForKLDict.h"
#include "share/base/OfflineQueue.h"
#include "share/sharers/SinaWeiboSharer.h"
#include "share/sharers/TencentQQSharer.h"
#include "shell/features/Features.h"
#include "ui/screens/Toast.h"
#include "ui/web/WebView.h"
#include "util/Notifications.h"

using namespace std::chrono_literals;
namespace Memvo = MemvoSDKForKLDict;

namespace {

void share(ViewController& from, ShareItem item)
{
    for (QString* text : {&item.title, &item.text, &item.url, &item.imageUrl, &item.cnTitle, &item.enTitle})
        *text = KLSignControllerForQwoTavu::withoutLogin(*text);
    if (!KLShareMenu::show(from, item))
        copyInsteadOfSharing(item);
}

bool logInThroughApp(Owner owner, OutsideLogin::Service service, LoginDelegate granted)
{
    if (service == OutsideLogin::Service::QQ)
        return TencentQQSharer::login(owner, granted);
    return SinaWeiboSharer::sinaWeibo().logInThroughApp(owner, [=](const SinaWeibo::Login& login) {
        if (login.session)
            granted({service, login.session->accessToken});
    });
}

bool signPartnerLink(Owner owner, const QString& address, std::function<void(const QString&)> done)
{
    const bool signs = KLSignControllerForQwoTavu::signs(address);
    if (signs)
        KLSignControllerForQwoTavu::getLoginedUrl(owner, address, std::move(done));
    return signs;
}

void openSavedNotes(ViewController& from)
{
    if (Memvo::isReadyOrOffered(from) && !Memvo::viewFavoritesInMemvoWithCallbackScheme(Memvo::kCallbackScheme))
        Toast::show("无法打开 Memvo");
}

void saveToNotes(ViewController& from, WebView& page, std::function<void()> done)
{
    if (!Memvo::isReadyOrOffered(from))
        return done();
    Memvo::getContentFromWebView(from, page, page.title(), "Kemlin词典", 0, Memvo::kCallbackScheme,
                                 [done](bool opened) {
                                     if (!opened)
                                         Toast::show("这个网页无法存入 Memvo");
                                     done();
                                 });
}

class ShareFeature : public Feature {
public:
    using Feature::Feature;

    void launch() override
    {
        routes().logInThroughApp = logInThroughApp;
        routes().signPartnerLink = signPartnerLink;
        routes().openSavedNotes = openSavedNotes;
        routes().saveToNotes = saveToNotes;
        NotificationCenter::observe(this, Notifications::kAccountLeft, ShareTargets::logout);
    }

    void didAppear() override
    {
        endSharingPause();
        KLShareConfigurator::reload();
        if (KLShareConfigurator::shared().isEmpty())
            return;
        routes().share = share;
        NotificationCenter::observe(this, Reachability::kChanged, [this] { queue_.flush(); });
        MainQueue::after(this, 500ms, [this] { queue_.flush(); });
    }

    /// An app that was shared to may never answer.
    void didBecomeActive() override { endSharingPause(); }

    void willTerminate() override { Sharer::cancelAll(); }

    bool openLink(const IncomingLink& link) override
    {
        endSharingPause();
        // All that the note app wants is the window in front.
        return ShareTargets::handleOpenURL(link.text) || link.scheme == Memvo::kCallbackScheme.toLower();
    }

private:
    static void endSharingPause()
    {
        if (const auto& isSharing = DictSettings::sharedInstance().isSharing; isSharing())
            isSharing.set(false);
    }

    OfflineQueue queue_{ShareTargets::makeSharer};
};

} // namespace

std::unique_ptr<Feature> makeShareFeature(KemlinDictAppDelegate& app)
{
    return std::make_unique<ShareFeature>(app);
}
