/*
 * Speaks to the note app by opening links under its schemes, and learns whether it is there by
 * asking if such a link could be opened. getContentFromWebView() takes the article out of the page
 * by script and sends it inside a link. It does not look for the app first, so isReadyOrOffered()
 * belongs before it. The results tell only whether a link was opened, not what the app did with
 * it.
 */
#include "share/MemvoSDKForKLDict.h"

#include "kit/browser/Links.h"
#include "share/KLShareConfigurator.h"
#include "share/base/PeerApps.h"
#include "ui/screens/Alert.h"
#include "ui/web/WebView.h"

namespace Memvo = MemvoSDKForKLDict;

namespace {

/// Works on a copy: setting a source anew would make the page load it again.
constexpr auto kTakeArticle = R"((() => {
    const article = document.getElementById('article') || document.body;
    const copy = document.implementation.createHTMLDocument().importNode(article, true);
    for (const name of ['href', 'src']) {
        for (const element of copy.querySelectorAll(`[${name}]`)) {
            try {
                element.setAttribute(name, new URL(element.getAttribute(name), document.baseURI).href);
            } catch {
            }
        }
    }
    return copy.innerHTML;
})())";

QString storeAddress()
{
    return KLShareConfigurator::shared().text("MemvoAppStoreUrl");
}

} // namespace

bool Memvo::isMemvoInstalled()
{
    return PeerApps::canOpen(PeerApps::kMemvo);
}

bool Memvo::isMemvoVersionSupportFavoriteFromKLDict()
{
    return PeerApps::canOpen(PeerApps::kMemvoFavorites);
}

bool Memvo::viewMemvoInAppStore()
{
    return Links::openInSafari(storeAddress());
}

bool Memvo::isReadyOrOffered(Owner owner)
{
    const bool installed = isMemvoInstalled();
    if (installed && isMemvoVersionSupportFavoriteFromKLDict())
        return true;
    QList<Choice> choices;
    // Without a store address the alert still explains, but gets no button that would lead
    // nowhere.
    if (!storeAddress().isEmpty())
        choices = {{"取消", Choice::Role::Cancel},
                   {installed ? "去更新" : "去安装", Choice::Role::Default, viewMemvoInAppStore}};
    Alert::show(owner, installed ? "Memvo 的版本太旧了" : "还没有安装 Memvo", "收藏的网页保存在 Memvo 笔记里。",
                choices);
    return false;
}

void Memvo::getContentFromWebView(Owner owner, WebView& page, const QString& title, const QString& category, int style,
                                  const QString& callbackScheme, std::function<void(bool)> done)
{
    page.evaluate(owner, kTakeArticle, [=](const QJsonValue& content) {
        // One arg() call fills in all six at once, so a "%" in a value is not taken for a
        // placeholder. Base64 keeps markup, "&" and "#" in the texts from breaking up the link.
        const QString link = QString("%1://favorite.kldict/%2?content=%3&title=%4&style=%5&scheme=%6")
                                 .arg(PeerApps::kMemvoFavorites, base64EncodingForString(category),
                                      base64EncodingForString(content.toString()), base64EncodingForString(title),
                                      QString::number(style), callbackScheme);
        // Anything but a string means that the script brought no article, and then no link is
        // opened.
        done(content.isString() && PeerApps::openURL(link));
    });
}

bool Memvo::viewFavoritesInMemvoWithCallbackScheme(const QString& callbackScheme)
{
    return PeerApps::openURL(PeerApps::kMemvoFavorites + ("://view_favorite.kldict?scheme=" + callbackScheme));
}

QString Memvo::base64EncodingForString(const QString& text)
{
    // Encodes the UTF-8 bytes, so Chinese survives: "词" is E8 AF 8D and gives "6K+N".
    return text.toUtf8().toBase64();
}
