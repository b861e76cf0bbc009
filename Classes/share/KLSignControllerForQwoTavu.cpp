/*
 * Adds the account, the device, the nickname and a keyed MD5 signature to the partner's addresses,
 * and strips those four fields from texts meant for others. getLoginedUrl() takes an address
 * through signs(), then a session check, then signedAddress(); one that fails either of the first
 * two comes back as it was. The field names stand both in signedAddress() and in the patterns of
 * withoutLogin(), so they must be changed together.
 */
#include "share/KLSignControllerForQwoTavu.h"

#include "auth/AuthServer.h"
#include "core/Files.h"
#include "core/Paths.h"
#include "settings/DictSettings.h"
#include "share/KLShareConfigurator.h"
#include "stats/DictStatistics.h"
#include "util/DeviceInfo.h"

#include <QCryptographicHash>

namespace Signer = KLSignControllerForQwoTavu;

namespace {

QString signingKey()
{
    return KLShareConfigurator::shared().text("partnerSigningKey");
}

QUrl partnerPages()
{
    return KLShareConfigurator::shared().host("partnerHost");
}

QString signedAddress(const QString& address)
{
    const auto& settings = DictSettings::sharedInstance();
    const QString deviceId = DeviceInfo::uniqueDeviceIdentifier();
    const bool isBoundDevice = Signer::checkDeviceId(deviceId);
    // A device other than the recorded one still gets all four fields, but with the word "error"
    // as its signature. An empty signature means that an id is missing, and then the address stays
    // as it is.
    const QString signature = isBoundDevice ? Signer::signedStringByDeviceId(deviceId, settings.authUserId()) : "error";
    if (signature.isEmpty())
        return address;
    DictStatistics::logBasicEventWithType(EventType::Action, isBoundDevice ? "movie_click" : "got_a_cheater");

    QUrl url(address);
    // Kept in its escaped form and put first: "?a=1" becomes "?a=1&accountId=…".
    const QString own = url.query(QUrl::FullyEncoded);
    url.setQuery((own.isEmpty() ? own : own + '&') + Percent::query({{"accountId", settings.authUserId()},
                                                                     {"deviceId", deviceId},
                                                                     {"nickName", settings.authUserName()},
                                                                     {"sign", signature}}));
    return url.toString(QUrl::FullyEncoded);
}

} // namespace

bool Signer::signs(const QString& address)
{
    const QUrl url(address);
    const QUrl partner = partnerPages();
    // The host must not be empty, or an address without one would match a partner that is not
    // configured. A port left out equals 443. The slash added to both paths lets "/shop" cover
    // "/shop/1" but not "/shopping".
    const bool isPartners = url.scheme() == "https" && !url.host().isEmpty() && url.host() == partner.host() &&
                            url.port(443) == partner.port(443) && (url.path() + '/').startsWith(partner.path() + '/');
    return isPartners && !signingKey().isEmpty() && DictSettings::sharedInstance().isLoggedIn();
}

void Signer::getLoginedUrl(Owner owner, const QString& address, std::function<void(const QString&)> done)
{
    if (!signs(address))
        return MainQueue::post(owner, [=] { done(address); });
    AuthServer::sharedInstance().autoLogin(owner, [=](bool valid) { done(valid ? signedAddress(address) : address); });
}

QString Signer::withoutLogin(const QString& text)
{
    // Up to a blank, a quotation mark, an angle bracket, or Chinese.
    static const QRegularExpression address("https?://[!#-&(-;=?-~]+", QRegularExpression::CaseInsensitiveOption);
    // Takes the "&" after a field but leaves the mark before it, so "?a=1&sign=x&b=2" becomes
    // "?a=1&b=2". From "?sign=x" a bare "?" remains, which emptyEnd removes.
    static const QRegularExpression login("(?<=[?&])(accountId|deviceId|nickName|sign)=[^&#]*&?");
    static const QRegularExpression emptyEnd("[?&](?=#|$)");
    // The same in an address that is a field of another, as on a page that asks for a login first.
    static const QRegularExpression innerLogin(
        "(%3F|%26)(?:(?:accountId|deviceId|nickName|sign)%3D(?:(?!%26|%23)[^&#])*(?:%26)?)+",
        QRegularExpression::CaseInsensitiveOption);
    static const QRegularExpression emptyInnerEnd("(%3F|%26)(?=%23|[&#]|$)", QRegularExpression::CaseInsensitiveOption);
    QString cleaned;
    qsizetype end = 0;
    for (const auto& found : address.globalMatch(text)) {
        QString link = found.captured();
        // A redirect may have taken the login to another host.
        const bool mayHoldLogin =
            QUrl(link).host() == partnerPages().host() || link.contains(DeviceInfo::uniqueDeviceIdentifier());
        // The test comes first because emptyEnd would also trim a "?" from an address that never
        // held a login.
        if (mayHoldLogin && link.contains(login))
            link.remove(login).remove(emptyEnd);
        // The mark before the fields is matched and put back, and a run of fields goes in one
        // match, since each takes the mark that the next would need. "%3Fsign%3Dx%26a%3D1" becomes
        // "%3Fa%3D1".
        if (mayHoldLogin && link.contains(innerLogin))
            link.replace(innerLogin, "\\1").remove(emptyInnerEnd);
        // Copies what stood between two addresses untouched. Positions refer to the original text,
        // as the cleaned one may be shorter.
        cleaned += text.sliced(end, found.capturedStart() - end) + link;
        end = found.capturedEnd();
    }
    return cleaned + text.sliced(end);
}

bool Signer::checkDeviceId(const QString& deviceId)
{
    const QString path = Paths::applicationSupport("partner-device");
    const QByteArray first = Files::read(path).value_or(QByteArray());
    if (first.isEmpty())
        Files::write(path, deviceId.toUtf8(), Files::Access::OwnerOnly);
    return first.isEmpty() || first == deviceId.toUtf8();
}

QString Signer::signedStringByDeviceId(const QString& deviceId, const QString& accountId)
{
    if (deviceId.isEmpty() || accountId.isEmpty())
        return {};
    const QString joined = accountId + deviceId + signingKey();
    // Turns the joined text by a number taken from both first characters, which is why neither id
    // may be empty. With account "a1", device "b7" and key "KEY", (98 + 97) % 7 = 6 turns
    // "a1b7KEY" into "Ya1b7KE".
    const qsizetype shift = (deviceId[0].unicode() + accountId[0].unicode()) % joined.size();
    const QString rotated = joined.sliced(shift) + joined.first(shift);
    return QCryptographicHash::hash(rotated.toUtf8(), QCryptographicHash::Md5).toHex();
}
