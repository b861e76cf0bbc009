/*
 * Lists the style sheets and scripts that book pages load, and finds the packaged copies of them.
 * kPaths serves both directions: full addresses on the reading server are built from it, and a url
 * is recognised by comparing its last component with it. getLocalFilePathForCachedUrl takes the
 * recognised name from bookUrlRelativeToken and then looks for that file in the reader's
 * resources.
 */
#include "readerready/MoreViewUtil.h"

#include "core/Paths.h"
#include "settings/Servers.h"

#include <QDirIterator>

namespace {

constexpr const char* kPaths[] = {
    "/js/parablanks.jse",
    "/css/book/iphone/book-l.css",
    "/css/book/iphone/book-l-iphone5.css",
    "/css/book/iphone/400/book-p.css",
    "/css/book/iphone/400/book-p-iphone5.css",
    "/css/book/iphone/fs-2.css",
    "/css/book/iphone/fs-4.css",
    "/css/book/iphone/fs-5.css",
    "/css/book/iphone/fs-6.css",
    "/css/book/iphone/style-iphone.css",
    "/js/book/KL_notice.jse",
    "/js/book/KL_updateCSS.jse",
    "/css/book/iphone/400/phone-jb.css",
    "/css/book/iphone/400/phone-jb-iphone5.css",
    "/css/book/iphone/fs-jb-2.css",
    "/css/book/iphone/fs-jb-4.css",
    "/css/book/iphone/fs-jb-5.css",
    "/css/book/iphone/fs-jb-6.css",
    "/js/book/KL_JB_updateCSS.jse",
    "/css/book/iphone/400/phone-jb-fontcolor.css",
    "/css/book/iphone/400/phone-jbmag.css",
    "/css/book/iphone/400/phone-jbmag-iphone5.css",
    "/css/book/iphone/400/phone-jbmag-fontcolor.css",
    "/css/book/iphone/fs-jbmag-2.css",
    "/css/book/iphone/fs-jbmag-4.css",
    "/css/book/iphone/fs-jbmag-5.css",
    "/css/book/iphone/fs-jbmag-6.css",
    "/js/book/script.jse",
};

} // namespace

namespace ViewUtil {

QStringList getBookCssJsUrls()
{
    QStringList urls;
    for (const char* path : kPaths)
        urls.append(Servers::address(Server::Reading) + path);
    return urls;
}

QString bookUrlRelativeToken(const QString& url)
{
    const QString name = QUrl(url).fileName();
    // The slash makes the whole file name count: fs-2.css matches, 2.css does not. A url that ends
    // in a slash has no file name, and since no path in the list ends in a slash, the answer is
    // empty.
    const auto isNamedSo = [&](const char* path) { return QLatin1String(path).endsWith('/' + name); };
    return std::ranges::any_of(kPaths, isNamedSo) ? name : QString();
}

QUrl getLocalFilePathForCachedUrl(const QString& url)
{
    const QString name = bookUrlRelativeToken(url);
    if (name.isEmpty())
        return {};
    // The folder in kPaths plays no part here. The first file of that name in any subfolder wins,
    // so names must stay unique among the packaged resources.
    QDirIterator packaged(Paths::resources("reader"), {name}, QDir::Files, QDirIterator::Subdirectories);
    return packaged.hasNext() ? QUrl::fromLocalFile(packaged.next()) : QUrl();
}

} // namespace ViewUtil
