/*
 * Passes messages between this app and Brelo through a shared clipboard record, which holds at
 * most one message and the entries of apps that have introduced themselves. Sending checks the
 * message, writes it beside the sender's entry and then opens the receiver's link; the receiver
 * takes it out in `handleOpenURL` and hands it to a delegate. `registerApp` has to come first,
 * because the stored ID both addresses the app's entry and decides which links are its own. On the
 * receiving side, a cache delegate can take the app entries over from the clipboard.
 */
#include "share/brelo/BRAPIManager.h"

#include "core/Http.h"
#include "share/KLShareConfigurator.h"
#include "share/base/PeerApps.h"
#include "share/base/SharePicture.h"
#include "share/brelo/BRDictionary.h"
#include "share/brelo/BRPasteboard.h"
#include "ui/view/Picture.h"
#include "util/DeviceInfo.h"

#include <QBuffer>
#include <QImageReader>

namespace {

/// Brelo takes icons below 160 pixels; this makes ours 114.
constexpr double kIconScale = 2;
constexpr int kIconSideLimit = 160;

// The reader learns the size before it decodes, so an icon of 160 pixels or more on either side is
// never decoded and comes back as a null image.
BRShareAppInfo infoOf(const QString& appID, const QCborValue& entry)
{
    QByteArray icon = entry[QString("appIcon")].toByteArray();
    QBuffer buffer(&icon);
    QImageReader reader(&buffer, "JPEG");
    const bool isIcon = std::max(reader.size().width(), reader.size().height()) < kIconSideLimit;
    return {appID, entry[QString("appName")].toString(), isIcon ? reader.read() : QImage()};
}

// False for the empty alternative of `BRMessage`, which has no envelope to address, encode or
// decode.
template <class Message>
constexpr bool kTravels = std::is_base_of_v<BREnvelope, Message>;

} // namespace

BRAPIManager& BRAPIManager::sharedManager()
{
    static auto* const shared = new BRAPIManager;
    return *shared;
}

void BRAPIManager::registerApp(const QString& appID)
{
    // Brelo registers with its own ID but listens under the scheme that `urlForBreloShare` opens,
    // so that scheme is what `handleOpenURL` must compare with.
    isBreloApp_ = appID == kBreloOwnID;
    appID_ = isBreloApp_ ? PeerApps::kBreloApi : appID;
}

QString BRAPIManager::urlForOpenBrelo()
{
    return urlForThirdpart(PeerApps::kBrelo);
}

QString BRAPIManager::urlForBreloShare()
{
    return urlForThirdpart(PeerApps::kBreloApi);
}

QCborMap BRAPIManager::getAppRegisterInfoDic() const
{
    return {{"appName", "Kemlin词典"},
            {"appID", appID_},
            {"appIcon", SharePicture::resizeWithImage(Picture::named("Icon").toImage(kIconScale), 1, 1)}};
}

bool BRAPIManager::setMessageToPasteBoard(auto& message)
{
    if (message.fromAppID.isEmpty() || message.toAppID.isEmpty() || !message.isValid())
        return false;
    // Reading the record first keeps the entries of other apps; only this app's entry and the
    // message are replaced.
    BRPasteboard record = BRPasteboard::read();
    if (!isBreloApp_)
        record.apps[appID_] = getAppRegisterInfoDic();
    record.message = message.encodeToNSDict();
    record.write();
    return true;
}

bool BRAPIManager::send(BRMessage message)
{
    return std::visit(
        [this]<class Message>(Message& sent) {
            if constexpr (kTravels<Message>) {
                // A request to share goes to Brelo's API scheme, the answer to a shown message to
                // Brelo's plain scheme, and the rest to the app they are addressed to.
                const QString target = std::is_same_v<Message, SendMessageToBRReq>      ? urlForBreloShare()
                                       : std::is_same_v<Message, ShowMessageFromBRResp> ? urlForOpenBrelo()
                                                                                        : urlForThirdpart(sent.toAppID);
                // The clipboard must be written before the link opens, since the other side reads
                // it on waking. A refused message opens nothing.
                return setMessageToPasteBoard(sent) && PeerApps::openURL(target);
            } else {
                return false;
            }
        },
        message);
}

BRMessage BRAPIManager::getMessageFromPasteBoard()
{
    BRPasteboard record = BRPasteboard::read();
    const auto dictionary = std::exchange(record.message, std::nullopt);
    if (!dictionary)
        return {};
    // Written back without the message before anything is decoded, so a second call finds none,
    // while the app entries stay.
    record.write();

    BRMessage message;
    // An unknown type leaves the message empty; nothing is then decoded and `handleOpenURL`
    // returns false.
    BRDictionary::choose(message, dictionary->value(QString("type")).toInteger());
    std::visit(
        [&]<class Message>(Message& received) {
            if constexpr (kTravels<Message>)
                received.decodeFromNSDict(*dictionary);
        },
        message);
    return message;
}

bool BRAPIManager::handleOpenURL(const QString& link, BRApiDelegate& delegate)
{
    // An empty ID would be a prefix of every link, so an unregistered app handles none.
    if (appID_.isEmpty() || !link.section("://", 0, 0).startsWith(appID_, Qt::CaseInsensitive))
        return false;
    return std::visit(
        [&]<class Message>(const Message& received) {
            if constexpr (std::is_base_of_v<BRBaseReq, Message>)
                delegate.onReceiveRequest(received);
            else if constexpr (std::is_base_of_v<BRBaseResp, Message>)
                delegate.onReceiveResponse(received);
            return kTravels<Message>;
        },
        getMessageFromPasteBoard());
}

void BRAPIManager::log(const QString& text) const
{
    qWarning().noquote() << "sdk error:" << text;
    const QString line = QStringList{"iOS" + DeviceInfo::systemVersion(), "SDK1.1", appID_, text}.join(';');
    const QString host = KLShareConfigurator::shared().host("corvaneBreloHost");
    Http::send(Owner::app(),
               {.url = host + "/sdk/log?log=" + Percent::encode(line).replace("%3B", ";"),
                .cookies = false,
                .repeatable = false},
               {});
}

void BRAPIManager::setCacheDelegate(BRAppCacheDelegate* delegate)
{
    cacheDelegate_ = delegate;
    saveAppInfos();
}

void BRAPIManager::saveAppInfos()
{
    BRPasteboard record = BRPasteboard::read();
    if (!cacheDelegate_ || record.apps.isEmpty())
        return;
    QList<BRShareAppInfo> unknown;
    for (const auto& [id, entry] : std::as_const(record.apps)) {
        if (id.isString() && !cacheDelegate_->appInfoCached(id.toString()))
            unknown.append(infoOf(id.toString(), entry));
    }
    // The entries leave the clipboard only once the delegate reports them saved; otherwise they
    // wait for the next call.
    if (cacheDelegate_->saveAppInfos(unknown)) {
        record.apps.clear();
        record.write();
    }
}

std::optional<BRShareAppInfo> BRAPIManager::infoFromAppID(const QString& appID) const
{
    // This looks at the clipboard and not at the cache, so it finds nothing for an app whose entry
    // has been cleared.
    const QCborValue entry = BRPasteboard::read().apps.value(appID);
    if (!entry.isMap())
        return std::nullopt;
    const BRShareAppInfo info = infoOf(appID, entry);
    if (cacheDelegate_)
        cacheDelegate_->saveAppInfo(info);
    return info;
}
