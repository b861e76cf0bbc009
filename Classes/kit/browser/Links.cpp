#include "kit/browser/Links.h"

#include "core/Http.h"

#include <QDesktopServices>

QStringList Links::pageSchemes()
{
    return {"kldict", "kldictinfoline", "dictapi", "login", "rarurudi", "kldcit", "speech", "link", "audio", "app"};
}

bool Links::openInSafari(const QString& address)
{
    const QUrl url(address);
    return Http::isWebAddress(url) && QDesktopServices::openUrl(url);
}
