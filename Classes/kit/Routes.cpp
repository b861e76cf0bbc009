#include "kit/Routes.h"

#include "kit/browser/Links.h"
#include "ui/screens/Toast.h"

#include <QClipboard>
#include <QGuiApplication>

Routes& routes()
{
    static auto* const shared = new Routes;
    return *shared;
}

void shareOrCopy(ViewController& from, const ShareItem& item)
{
    if (routes().share)
        routes().share(from, item);
    else
        copyInsteadOfSharing(item);
}

void copyInsteadOfSharing(const ShareItem& item)
{
    if (!item.copiesWithoutTarget)
        return;
    QStringList lines{item.text.isEmpty() ? item.title : item.text, item.url};
    lines.removeAll(QString());
    if (lines.isEmpty() && !item.image.isNull())
        QGuiApplication::clipboard()->setImage(item.image);
    else
        QGuiApplication::clipboard()->setText(lines.join('\n'));
    Toast::show("已复制，可以粘贴给朋友");
}

void openStoreLink(ViewController& from, const QUrl& link)
{
    if (routes().openStoreLink)
        routes().openStoreLink(from, link);
    else
        Toast::show("云图书还没有开放");
}

bool openOutsideLink(const QString& link)
{
    return Links::openInSafari(link) || (routes().openOwnLink && routes().openOwnLink(link));
}
