/*
 * Checks the messages exchanged with a peer app: which ones are refused, how they are encoded, and
 * how they travel as a clipboard record plus a link that wakes the other side. The fixture is
 * itself the delegate and notes what it is told as plain numbers. BRApi and BRAPIManager keep
 * their state between calls, so the fixture registers its id anew for each test, and the last test
 * changes that id to play both sides in one process.
 */
#include "ShareTest.h"

#include "share/base/SharePicture.h"
#include "share/brelo/BRApi.h"
#include "share/brelo/BRPasteboard.h"

#include <QClipboard>
#include <QGuiApplication>
#include <QMimeData>

namespace {

const QString kAppId = standin::SharingService::kBreloAppId;
// The app's id doubles as the URL scheme by which the peer calls it back.
const QString kReturnLink = kAppId + "://product=brelo";

class Brelo : public ShareTest, public BRApiDelegate {
protected:
    Brelo() { BRApi::registerApp(kAppId); }

    void onReceiveRequest(const BRBaseReq& request) override { heard.append(request.type); }
    // A response adds two numbers and a request one, so 3, -2, 3, -1 reads as two responses of
    // type 3.
    void onReceiveResponse(const BRBaseResp& response) override { heard << response.type << response.code; }

    static void putOnClipboard(const QByteArray& record)
    {
        auto* content = new QMimeData;
        content->setData(BRPasteboard::kType, record);
        // The clipboard takes ownership of the data, so it is not deleted here.
        QGuiApplication::clipboard()->setMimeData(content);
    }

    // Wraps a message in the envelope that the reader expects. It takes any CBOR value, so that a
    // test can also put in something that is no message.
    static QByteArray recordOf(const QCborValue& message)
    {
        return QCborMap{{"dictInfoData", message}}.toCborValue().toCbor();
    }

    QList<int> heard;
};

SendMessageToBRReq textOf(qsizetype bytes)
{
    SendMessageToBRReq request;
    request.bText = true;
    // The letter is one byte in UTF-8, so the length in characters is also the length in bytes
    // that the limit counts.
    request.text = QString(bytes, 'a');
    return request;
}

SendMessageToBRReq requestOf(BRMediaMessage message)
{
    SendMessageToBRReq request;
    request.message = std::move(message);
    return request;
}

TEST_F(Brelo, RefusesWhatIsBeyondItsLimitsAndSaysWhy)
{
    start();
    // One more than the limit of 10240.
    const QString tooLong(10'241, 'u');
    const BRImageObject image{.imageData = "x"};
    const BRImageObject remote{.imageUrl = "https://example.org/p"};
    // Noise cropped to 100 by 300, which is tall enough but too narrow for the 200 by 200 that a
    // remote image asks of its thumbnail. The 200 by 200 case further down just passes.
    const QByteArray narrow = SharePicture::resizeWithImage(noise(300).copy(0, 0, 100, 300), 1, 0.1);
    const auto with = [](BRMediaObject object) { return requestOf({.thumbData = "x", .mediaObject = object}); };
    // An empty reason means that the message must be accepted. Limits count UTF-8 bytes: 171
    // characters of three bytes make 513, one over 512. The reasons are compared letter by letter
    // with what is logged, so their spelling has to stay as it is. An empty but present fileData
    // passes, while a missing one is refused.
    const std::pair<SendMessageToBRReq, QString> cases[] = {
        {textOf(10'240), {}},
        {textOf(10'241), "text;10241 > 10240"},
        {textOf(0), "text;0 > 10240"},
        {requestOf({.title = QString(171, u'海'), .mediaObject = image}), "message;image title 513 > 512"},
        {requestOf({.description = QString(1025, 'd')}), "message; description 1025 > 1024"},
        {requestOf({.thumbData = QByteArray(65'536, 0), .mediaObject = image}), {}},
        {requestOf({.thumbData = QByteArray(65'537, 0), .mediaObject = image}),
         "message;image thumbData 65537 > 65536"},
        {requestOf({.mediaObject = image}), "message;image thumbData nil"},
        {requestOf({.thumbData = narrow, .mediaObject = remote}), "message;image thumbImage size < 200*200"},
        {requestOf({.thumbData = SharePicture::resizeWithImage(noise(200), 1, 0.1), .mediaObject = remote}), {}},
        {with(BRImageObject{}), "image;thumbData & imageData nil"},
        {with(BRImageObject{"x", tooLong}), "image;imagUrl 10241 > 10240"},
        {with(BRMusicObject{.musicUrl = tooLong, .musicDataUrl = "u"}), {}},
        {with(BRMusicObject{.musicUrl = tooLong}), "music;musicLowBandDataUrl nil!"},
        {with(BRVideoObject{.videoLowBandUrl = tooLong}), "videl;videoLowBandUrl 10241 > 10240"},
        {with(BRWebpageObject{}), "webpage;webpageUrl nil!"},
        {with(BRAppExtendObject{.fileData = ""}), {}},
        {with(BRAppExtendObject{.extInfo = QString(2049, 'e')}), "appExtend;fileData nil!"},
    };
    for (const auto& [request, reason] : cases) {
        // Clears the log of earlier cases, so that request 0 below belongs to this one.
        server.forgetRequests();
        EXPECT_EQ(BRApi::sendReq(request), reason.isEmpty()) << reason.toStdString();
        if (!reason.isEmpty()) {
            // The report is sent over the network and may come after sendReq() has returned, so it
            // has to be awaited before it is read.
            ASSERT_TRUE(server.waitForRequests("/sdk/log"));
            EXPECT_EQ(server.requests("/sdk/log")[0].query("log"), "iOS7.0;SDK1.1;" + kAppId + ';' + reason);
        }
    }
    // With neither text nor message there is nothing to send.
    EXPECT_FALSE(BRApi::sendReq(SendMessageToBRReq()));
}

TEST_F(Brelo, EveryKindOfMediaSurvivesTheJourneyAndATextDropsIt)
{
    // The monostate stands for a message without media, which has to survive as well.
    const BRMediaObject objects[] = {std::monostate(),
                                     BRImageObject{"bytes", "u"},
                                     BRMusicObject{"a", "b", "c", "d"},
                                     BRAppExtendObject{"u", "info", "bytes"},
                                     BRWebpageObject{"u"},
                                     BRVideoObject{"a", "b"}};
    for (const BRMediaObject& object : objects) {
        SendMessageToBRReq sent = requestOf({"title", "description", "thumb", object});
        // Differs from the default of 0, as seen in the map at the end of this test, so a scene
        // lost on the way would show.
        sent.scene = 1;
        SendMessageToBRReq received;
        received.decodeFromNSDict(sent.encodeToNSDict());
        EXPECT_TRUE(received.message->mediaObject == object);
        // Encoding the decoded request again also covers the title, description, thumbnail and
        // scene without comparing them one by one.
        EXPECT_EQ(received.encodeToNSDict(), sent.encodeToNSDict());
    }
    // Has both a text and a message. The text wins: the request is valid, and the encoded map has
    // no trace of the message.
    SendMessageToBRReq both = textOf(1);
    both.message.emplace();
    EXPECT_TRUE(both.isValid());
    EXPECT_EQ(both.encodeToNSDict(), (QCborMap{{"type", 1},
                                               {"fromAppID", kAppId},
                                               {"toAppID", "breloopenapi"},
                                               {"bText", true},
                                               {"text", "a"},
                                               {"scene", 0}}));
}

TEST_F(Brelo, AMessageIsDeliveredOnceAndARecordFromAnybodyIsOnlyData)
{
    putOnClipboard(recordOf(QCborMap{{"type", 3}, {"code", -2}}));
    // A refused link leaves the record where it is: the next call still finds and delivers it.
    // After that the record is used up, so the third call returns false.
    EXPECT_FALSE(BRApi::handleOpenURL("other://product=brelo", *this));
    EXPECT_TRUE(BRApi::handleOpenURL(kAppId + "x://product=brelo", *this));
    EXPECT_FALSE(BRApi::handleOpenURL(kReturnLink, *this));
    // A code that is not a number still counts as an answer and is heard as -1.
    putOnClipboard(recordOf(QCborMap{{"type", 3}, {"code", "fine"}}));
    EXPECT_TRUE(BRApi::handleOpenURL(kReturnLink, *this));
    EXPECT_THAT(heard, testing::ElementsAre(3, -2, 3, -1));

    const QByteArray whole = recordOf(QCborMap{{"type", 3}});
    // Among these are an unknown type, a message that is no map, a record cut short by one byte,
    // and one padded with 13 << 20, that is 13,631,488 bytes.
    for (const QByteArray& record : {recordOf(QCborMap{{"type", 7}}), recordOf("text"), whole.chopped(1),
                                     QByteArray(100'000, '\x81'), QByteArray("\x5b\x7f\xff\xff\xff\xff\xff\xff\xff"),
                                     recordOf(QCborMap{{"type", 3}, {"x", QByteArray(13 << 20, 0)}})}) {
        putOnClipboard(record);
        EXPECT_FALSE(BRApi::handleOpenURL(kReturnLink, *this));
        EXPECT_FALSE(BRPasteboard::read().message);
        // A bad record must not get in the way of the next share, which writes its own record and
        // can read it back.
        EXPECT_TRUE(BRApi::sendReq(textOf(1)));
        EXPECT_TRUE(BRPasteboard::read().message);
    }
}

TEST_F(Brelo, TheOtherSideLearnsWhoHasWrittenAndAnswers)
{
    struct Cache : BRAppCacheDelegate {
        // Says that no app is known yet, so the manager has a reason to offer what it has learnt.
        bool appInfoCached(const QString&) override { return false; }
        // Keeps the list and reports success unless it is empty.
        bool saveAppInfos(const QList<BRShareAppInfo>& infos) override { return !(saved = infos).isEmpty(); }
        QList<BRShareAppInfo> saved;
    } cache;
    ASSERT_TRUE(BRApi::sendReq(textOf(1)));

    auto& manager = BRAPIManager::sharedManager();
    // From here on the process plays the peer: it takes that id and opens the link which the share
    // has just produced.
    BRApi::registerApp(BRAPIManager::kBreloOwnID);
    // Taking the link out of the list leaves the return link as the sole entry for the check at
    // the end.
    EXPECT_TRUE(BRApi::handleOpenURL(desktop.opened.takeLast(), *this));
    EXPECT_THAT(heard, testing::ElementsAre(1));
    EXPECT_EQ(manager.infoFromAppID(kAppId)->appName, "Kemlin词典");
    manager.setCacheDelegate(&cache);
    ASSERT_EQ(cache.saved.size(), 1);
    EXPECT_EQ(cache.saved[0].appIcon.size(), QSize(114, 114));
    // Once the delegate has saved the entry, the manager no longer holds it itself.
    EXPECT_FALSE(manager.infoFromAppID(kAppId));
    // The manager is shared and outlives this test, while the cache lives on its stack, so the
    // pointer has to be withdrawn.
    manager.setCacheDelegate(nullptr);

    desktop.schemes.append(kAppId);
    SendMessageToBRResp response;
    // The scheme is already installed at this point, so what is missing is the recipient. With
    // toAppID set, the same response goes out.
    EXPECT_FALSE(BRApi::sendResp(response));
    response.toAppID = kAppId;
    EXPECT_TRUE(BRApi::sendResp(response));
    EXPECT_THAT(desktop.opened, testing::ElementsAre(kReturnLink));
}

} // namespace
