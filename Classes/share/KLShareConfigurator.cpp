/*
 * Reads the JSON object of sharing keys into memory and answers lookups from there. The file is
 * read at first use and on reload(), so an edit to it goes unnoticed until then. No file, or one
 * without an object, leaves values_ empty.
 */
#include "share/KLShareConfigurator.h"

#include "core/Files.h"
#include "core/Http.h"
#include "core/Json.h"
#include "core/Paths.h"

KLShareConfigurator::KLShareConfigurator()
{
    const auto file = Files::read(path());
    // Having no file is an ordinary state and passes silently; only wrong content is worth a
    // warning.
    if (!file)
        return;
    const QJsonValue content = Json::parse(*file);
    if (!content.isObject())
        qWarning() << "Nothing can be shared:" << path() << "holds no JSON object";
    values_ = content.toObject();
}

KLShareConfigurator& KLShareConfigurator::instance()
{
    static auto* const shared = new KLShareConfigurator;
    return *shared;
}

const KLShareConfigurator& KLShareConfigurator::shared()
{
    return instance();
}

void KLShareConfigurator::reload()
{
    // The empty braces run the constructor, which reads the file again. Assigning in place keeps
    // references from shared() valid.
    instance() = {};
}

QString KLShareConfigurator::path()
{
    return qEnvironmentVariable("KEMLIN_SHARE_CONFIG", Paths::preferences("share.json"));
}

QString KLShareConfigurator::text(const QString& key) const
{
    return Json::text(values_[key]);
}

bool KLShareConfigurator::flag(const QString& key) const
{
    return Json::flag(values_[key]);
}

QString KLShareConfigurator::host(const QString& key) const
{
    const QUrl url("https://" + text(key).trimmed().section("://", -1), QUrl::StrictMode);
    if (!Http::isWebAddress(url))
        return {};
    QString address = url.toString(QUrl::FullyEncoded | QUrl::RemoveQuery | QUrl::RemoveFragment);
    while (address.endsWith('/'))
        address.chop(1);
    return address;
}

ShareService KLShareConfigurator::service(const QString& prefix) const
{
    return {host(prefix + "Host"), text(prefix + "ConsumerKey"), text(prefix + "ConsumerSecret"),
            text(prefix + "CallbackUrl")};
}

QStringList KLShareConfigurator::defaultFavoriteSharers()
{
    return {"CorvaneWeiboSharer",  "SinaWeiboSharer", "TencentWeiboSharer", "DoubanSharer",      "RenRenSharer",
            "TencentWeixinSharer", "MemvoSharer",     "TencentQQSharer",    "CorvaneBreloSharer"};
}
