#include "kit/Routes.h"

#include "ui/Toast.h"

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
        return routes().share(from, item);
    QStringList lines{item.text.isEmpty() ? item.title : item.text, item.url};
    lines.removeAll(QString());
    QGuiApplication::clipboard()->setText(lines.join('\n'));
    Toast::show("已复制，可以粘贴给朋友");
}
