#include "kit/Links.h"

#include <QDesktopServices>

QStringList Links::pageSchemes()
{
    return {"kldict", "kldictinfoline", "dictapi", "login", "rarurudi", "kemlinbs", "link", "audio", "app"};
}

bool Links::isWeb(const QUrl& url)
{
    return url.isValid() && !url.host().isEmpty() && (url.scheme() == "http" || url.scheme() == "https");
}

bool Links::openInSafari(const QString& address)
{
    const QUrl url(address);
    return isWeb(url) && QDesktopServices::openUrl(url);
}
