/*
 * Keeps one table of share targets and works from it: it filters the table for a menu, makes a
 * sharer by name and logs the sharers out. It also names the schemes by which other apps come
 * back, and routes their links. A sharer is made anew for each question, even for isAvailable()
 * and logout(), so a login has to live outside the object. The order of the table is the order on
 * screen.
 */
#include "share/ShareTargets.h"

#include "core/NotificationCenter.h"
#include "share/MemvoSDKForKLDict.h"
#include "share/base/PeerCall.h"
#include "share/sharers/CorvaneBreloSharer.h"
#include "share/sharers/CorvaneWeiboSharer.h"
#include "share/sharers/MemvoSharer.h"
#include "share/sharers/RenRenSharer.h"
#include "share/sharers/SafariSharer.h"
#include "share/sharers/SinaWeiboSharer.h"
#include "share/sharers/TencentQQSharer.h"
#include "share/sharers/TencentWeiboSharer.h"
#include "share/sharers/TencentWeixinSharer.h"
#include "util/Notifications.h"

namespace {

using Menu = ShareItem::Menu;

struct Target {
    KLShareMenuItem item;
    /// Each menu holds what the shorter ones do.
    Menu shortestMenu;
    // A function rather than an object, so the table itself creates no sharer.
    std::shared_ptr<Sharer> (*make)();
};

template <class Kind>
std::shared_ptr<Sharer> make()
{
    return std::make_shared<Kind>();
}

const std::vector<Target>& targets()
{
    using enum ShareItem::Menu;
    // clang-format off
    static const std::vector<Target> all{
        {{"Brelo", "share_menu_icon_br", "CorvaneBreloSharer", "brelo", false}, BootAd, make<CorvaneBreloSharer>},
        {{"Brelo朋友圈", "share_menu_icon_brpy", "CorvaneBreloSharer", "brfriend"}, BootAd, make<CorvaneBreloSharer>},
        {{"微信", "share_menu_icon_wx", "TencentWeixinSharer", "weixin", false}, BootAd, make<TencentWeixinSharer>},
        {{"微信朋友圈", "share_menu_icon_friends", "TencentWeixinSharer", "wxfriend"}, BootAd, make<TencentWeixinSharer>},
        {{"新浪微博", "share_menu_icon_sina", "SinaWeiboSharer", "sinaweibo"}, BootAd, make<SinaWeiboSharer>},
        {{"Corvane微博", "share_menu_icon_qwo_wb", "CorvaneWeiboSharer", "corvaneweibo"}, Plain, make<CorvaneWeiboSharer>},
        {{"腾讯微博", "share_menu_icon_tencent_wb", "TencentWeiboSharer", "tencentweibo"}, Plain, make<TencentWeiboSharer>},
        {{"人人网", "share_menu_icon_renren", "RenRenSharer", "renren"}, Plain, make<RenRenSharer>},
        {{"QQ", "share_menu_icon_qq", "TencentQQSharer", "qq"}, BootAd, make<TencentQQSharer>},
        {{"Memvo", "share_menu_icon_note", "MemvoSharer", "klnote"}, Plain, make<MemvoSharer>},
        {{"Safari", "share_menu_icon_safari", "SafariSharer", "safari"}, WebPage, make<SafariSharer>},
    };
    // clang-format on
    return all;
}

bool hasScheme(const QString& link, const QString& beginning)
{
    return !beginning.isEmpty() && link.section("://", 0, 0).startsWith(beginning, Qt::CaseInsensitive);
}

} // namespace

QList<KLShareMenuItem> ShareTargets::itemsOf(Menu menu)
{
    QList<KLShareMenuItem> items;
    for (const Target& target : targets()) {
        // A web page target only keeps others company: while the list is empty it is left out, so
        // it never makes a menu alone. This relies on its place at the end of the table.
        const bool isAlone = target.shortestMenu == Menu::WebPage && items.isEmpty();
        // A lower Menu value is a longer menu, so a target shows for its shortestMenu and for the
        // values below. The sharer is made last, only for targets that the menu wants.
        if (menu <= target.shortestMenu && !isAlone && target.make()->isAvailable())
            items.append(target.item);
    }
    return items;
}

std::shared_ptr<Sharer> ShareTargets::makeSharer(const QString& name)
{
    // Where two entries share a name the first is found, which does no harm as both make the same
    // class. An unknown name gives null.
    const auto found = std::ranges::find(targets(), name, [](const Target& target) { return target.item.sharerName; });
    return found == targets().end() ? nullptr : found->make();
}

void ShareTargets::logout()
{
    // A share that is renewing its login would store it afterwards.
    Sharer::cancelAll();
    // A sharer with two entries is logged out twice, so logout() must bear being repeated.
    for (const Target& target : targets())
        target.make()->logout();
}

QStringList ShareTargets::returnSchemes()
{
    QStringList schemes{SinaWeiboSharer::sinaWeibo().returnScheme(), WeixinApi::appId(), CorvaneBreloSharer::appId(),
                        QQApi::returnScheme()};
    // They end up in the desktop's files.
    static const QRegularExpression scheme(QRegularExpression::anchoredPattern("[a-z][a-z0-9.+-]*"));
    // The pattern below accepts small letters only, so "wxAB1" must first become "wxab1"; an empty
    // id fails it and drops out. hasScheme() ignores case, so links that come back are still
    // recognised.
    for (QString& each : schemes)
        each = each.toLower();
    // The note app repeats its scheme as it was given, and xdg-open tells capitals apart.
    return schemes.filter(scheme) << MemvoSDKForKLDict::kCallbackScheme;
}

bool ShareTargets::handleOpenURL(const QString& link)
{
    if (hasScheme(link, SinaWeiboSharer::sinaWeibo().returnScheme()) || hasScheme(link, WeixinApi::appId())) {
        PeerCall::handleOpenURL(link);
    } else if (hasScheme(link, CorvaneBreloSharer::appId())) {
        CorvaneBreloSharer::handleOpenURL(link);
    } else if (hasScheme(link, "tencent") || hasScheme(link, "QQ")) {
        // Posted before the link is handled, so listeners hear of the return ahead of its result.
        NotificationCenter::post(Notifications::kSharerQQReturn);
        PeerCall::handleOpenURL(link);
    } else {
        // Tells the caller that the link belongs to none of these apps and is still to be dealt
        // with.
        return false;
    }
    return true;
}
