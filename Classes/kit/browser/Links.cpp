#include "kit/browser/Links.h"

#include "core/Files.h"
#include "core/Http.h"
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

} // namespace

QStringList Links::pageSchemes()
{
    return {"kldict", "kldictinfoline", "dictapi", "login", "rarurudi", "kldcit", "speech", "link", "audio", "app"};
}

bool Links::openInSafari(const QString& address)
{
    const QUrl url(address);
    if (!Http::isWebAddress(url))
        return false;
    if (QDesktopServices::openUrl(url) && hasBrowser())
        return true;
    Toast::show("没有找到浏览器，无法打开网页", Toast::kLasting);
    return false;
}
