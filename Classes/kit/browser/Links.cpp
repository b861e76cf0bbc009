/*
 * Sorts the app's own links and sends web addresses out to the desktop. `follow` goes by how a
 * link begins and passes it to a handler from `routes()` or to the store; its answer tells the
 * caller whether the link was one of these. `openInSafari` leads out of the app and shows a toast
 * when no browser turns up.
 */
#include "kit/browser/Links.h"

#include "core/Files.h"
#include "core/Http.h"
#include "core/Percent.h"
#include "kit/Routes.h"
#include "ui/screens/Toast.h"

#include <QDesktopServices>
#include <QStandardPaths>

namespace {

/// The desktop takes any address, also where nothing can open it.
bool hasBrowser()
{
    if (qEnvironmentVariableIsSet("BROWSER") || !QStandardPaths::findExecutable("x-www-browser").isEmpty())
        return true;
    using Place = QStandardPaths;
    const QStringList lists = Place::locateAll(Place::ApplicationsLocation, "mimeinfo.cache") +
                              Place::locateAll(Place::GenericConfigLocation, "mimeapps.list");
    return std::ranges::any_of(lists, [](const QString& list) {
        return Files::read(list).value_or(QByteArray()).contains("x-scheme-handler/https=");
    });
}

QString wordOf(const QString& link)
{
    QString word = link.section("://", 1);
    if (word.endsWith('/'))
        word.chop(1);
    return Percent::decodeForm(word).value_or(QString()).trimmed();
}

} // namespace

QStringList Links::pageSchemes()
{
    return {"kldict", "kldictinfoline", "dictapi", "login", "rarurudi", "kldcit", "speech", "link", "audio", "app"};
}

bool Links::leadsToStore(const QString& link)
{
    constexpr const char* kWays[] = {"kldict://carvile/", "kldict://book?id=", "kldict://book/?id="};
    return std::ranges::any_of(kWays, [&](const char* way) { return link.startsWith(way); });
}

bool Links::follow(ViewController& from, const QString& link)
{
    const Routes& to = routes();
    if (link.startsWith("dictapi://")) {
        // A link without a word, or without a handler to take it, does nothing but still counts as
        // followed.
        if (const QString word = wordOf(link); !word.isEmpty() && to.openSearch)
            to.openSearch(from, word);
    } else if (link.startsWith("login:")) {
        if (to.logIn)
            to.logIn(from, {});
    } else if (leadsToStore(link)) {
        openStoreLink(from, QUrl(link));
    } else {
        return false;
    }
    return true;
}

bool Links::openInSafari(const QString& address)
{
    const QUrl url(address);
    if (!Http::isWebAddress(url))
        return false;
    // The desktop's yes is not enough: without a browser found as well, the toast appears.
    if (QDesktopServices::openUrl(url) && hasBrowser())
        return true;
    Toast::show("没有找到浏览器，无法打开网页", Toast::kLasting);
    return false;
}
