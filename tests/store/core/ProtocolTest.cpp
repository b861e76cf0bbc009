/*
 * Checks the store protocol from the addresses that are built, through the requests and the ways
 * they fail, to the models read from the replies. Addresses come from global settings, so the
 * order in which a test sets servers and switches is part of what it checks. Tests that need real
 * traffic create a TestServer, which records requests and can be told to fail or to answer with a
 * given body. The model tests parse JSON directly and need no network.
 */
#include "core/Json.h"
#include "settings/DictSettings.h"
#include "settings/Servers.h"
#include "stats/StatManager.h"
#include "storecore/model/BSComment.h"
#include "storecore/model/BSPublish.h"
#include "storecore/model/Book.h"
#include "storecore/protocol/BSDeviceInfo.h"
#include "storecore/protocol/StoreClient.h"
#include "storecoreready/FavoriteMethods.h"
#include "storecoreready/LibReplies.h"
#include "testsupport/TestServer.h"

using namespace BSRequestMethodFactory;
using standin::Fault;
using testing::HasSubstr;
using testing::StartsWith;
using Failure = StoreReply::Failure;

namespace {

// Uses the encoded form, so that a comparison sees the percent escapes that go over the wire.
std::string text(const QUrl& url)
{
    return url.toEncoded().toStdString();
}

// StoreClient reports through a callback; answerOf hands it one and returns the reply that arrives
// there, so tests can be written as plain sequences.
StoreReply call(const BSRequestMethod& method)
{
    return answerOf<StoreReply>([&](auto done) { StoreClient::call(Owner::app(), method, done); });
}

TEST(StoreAddresses, FollowTheConfiguredServerAndTheDebugSwitch)
{
    // Has to come before the first setAddress: without a server the address is empty and a call
    // fails with NoServer.
    EXPECT_TRUE(BSUtils::bsUpdateNumberURL().isEmpty());
    EXPECT_EQ(call(requestMethodOfLibrary("1")).failure, Failure::NoServer);

    Servers::setAddress(Server::Dictionary, "dict.example.org");
    // Unescaped, m is [["a",{}], ["b",{"n":1}]]. A method without parameters still carries an
    // empty object.
    EXPECT_THAT(text(BSUtils::apiRequestURLwithMethods({{"a"}, {"b", {{"n", 1}}}})),
                StartsWith("https://dict.example.org/carvile/api?t=json&m="
                           "%5B%5B%22a%22%2C%7B%7D%5D%2C%20%5B%22b%22%2C%7B%22n%22%3A1%7D%5D%5D&"));
    // The suffix @test is cut from the id and turns into mode=try, while the second argument
    // becomes sv.
    EXPECT_THAT(text(BSUtils::buildDownloadLibURLwithLibID("12@test", 3)),
                testing::MatchesRegex(R"(.*/downloadlib\?book=12&mode=try&contact=&device=[0-9a-f]{32}&sv=3)"));
    // An ampersand inside an id is escaped, so the id cannot add a parameter of its own.
    EXPECT_THAT(text(BSUtils::buildDownloadLibURLwithLibID("12&mode=try", 3)),
                HasSubstr("book=12%26mode%3Dtry&contact"));

    DictSettings::sharedInstance().debugMode.set(true);
    // The debug switch alone changes nothing here: as long as no test server is set, payment stays
    // with the dictionary server. Once it is set, the update number and payment move there, but
    // the regular host does not.
    EXPECT_EQ(BSUtils::basePayServerURL(), "https://dict.example.org/chongzhi");
    Servers::setAddress(Server::StoreTest, "test.example.org");
    EXPECT_EQ(text(BSUtils::bsUpdateNumberURL()), "https://test.example.org/updateNum");
    EXPECT_EQ(BSUtils::basePayServerURL(), "https://test.example.org/coin");
    EXPECT_EQ(BSUtils::baseServerURL(BSUtils::Host::Regular), "https://dict.example.org/carvile");
}

TEST(StoreAddresses, ValuesArriveAsTheyWereGiven)
{
    TestServer server;
    // Each part breaks a different mistake: & would start a new parameter, # a fragment, + could
    // turn into a space, and %41 would become A if it were decoded once too often.
    const QString awkward = "a&mode=x+y #1 100% %41 \"好\"";
    // Sends back what the server understood, so the comparison covers encoding and decoding
    // together. The mode must be "add", not the one inside the awkward text.
    server.route("/carvile/act?m=comment", [](const standin::Request& request) {
        return standin::Reply::json(QJsonArray{request.query("content"), request.query("mode")});
    });
    const QUrl url = BSUtils::commentRequestUrlWithParams({{"content", awkward}, {"mode", "add"}});
    EXPECT_EQ(answerOf<StoreReply>([&](auto done) { StoreClient::getJson(Owner::app(), url, done); }).value,
              QJsonValue(QJsonArray{awkward, "add"}));

    call(requestMethodOfLibrary(awkward));
    // The parameter m is a list of [name, parameters] pairs, so [0][1] is the parameters of the
    // first method.
    EXPECT_EQ(Json::parse(server.requests("/carvile/api").last().query("m").toUtf8())[0][1]["book"], awkward);
}

TEST(StoreClient, AnswersEveryRequestOnceAndSaysWhatWentWrong)
{
    TestServer server;
    EXPECT_EQ(BSMsgLibInfo(call(requestMethodOfLibrary("2003")).value).meta().text("title"), "李白诗选");
    EXPECT_EQ(call(requestMethodOfLibrary("none")).failure, Failure::Refused);
    // The calls take effect in the order given: 2003 and 2004 are added and 2003 is removed, so
    // 2004 alone is left. The unknown id among them does not stop the later calls.
    const auto several = answerOf<StoreReply>([](auto done) {
        StoreClient::callAll(Owner::app(),
                             {requestMethodOfFavorLibWithBookID("2003"), requestMethodOfFavorLibWithBookID("2004"),
                              requestMethodOfLibrary("none"), requestMethodOfRemoveLibWithBookID("2003"),
                              requestMethodOfMyFavorLibs()},
                             done);
    });
    // An assertion that ends the test, because first() must not be called on an empty list.
    ASSERT_EQ(BSMsgDomain(several.value[3]).items(10).size(), 1);
    EXPECT_EQ(BSMsgDomain(several.value[3]).items(10).first().id(), "2004");

    for (const auto& [fault, failure] :
         {std::pair(Fault::Empty, Failure::Unreadable), std::pair(Fault::Nonsense, Failure::Unreadable),
          std::pair(Fault::Broken, Failure::Network), std::pair(Fault::ServerError, Failure::Network)}) {
        server.fail("/carvile/api", fault);
        EXPECT_EQ(call(requestMethodOfRecommBooksOfBook("2003")).failure, failure) << int(fault);
    }
    // Lifts the last fault, so that the bodies below are what the client gets to see.
    server.heal();
    // A usable reply holds a pair for the method: [] has none and [[{}]] only half of one, but two
    // empty objects are enough. A code of "1" in the first object means refusal. The last body is
    // well formed, yet its 5 MiB string makes it fail as a network error.
    for (const auto& [body, failure] :
         {std::pair(QByteArray("[]"), Failure::Unreadable), std::pair(QByteArray("[[{}]]"), Failure::Unreadable),
          std::pair(QByteArray("[[{},{}]]"), Failure::None),
          std::pair(QByteArray(R"([[{"code":"1"},{}]])"), Failure::Refused),
          std::pair("[[{},\"" + QByteArray(5 << 20, 'x') + "\"]]", Failure::Network)}) {
        server.route("/carvile/api", [body](const standin::Request&) { return standin::Reply{.body = body}; });
        EXPECT_EQ(call(requestMethodOfRecommBooks()).failure, failure) << body.left(20).toStdString();
    }
}

TEST(StoreModels, AnItemIsReadLeniently)
{
    // Mixes types and gaps on purpose: a number as id, 1 for true, numbers in strings, and empty
    // texts beside filled ones.
    const BSMsgLibInfo info(Json::parse(R"({"id": 77, "bought": 1,
        "meta": {"title": "T", "abstract": "plain", "abstractHtml": "", "coverHref": "c", "coverHref_asapp": "",
                 "type": "33", "amount": 12.5, "originAmount": 0.004, "previewHrefs": ["p"]},
        "statistic": {"version": 9, "vesion": "2", "checksum": "X", "size": 1.5, "avgrate": "4.5"}})"));
    const Book book = Book::bookFromBSMsgLibInfo(info);
    // The empty abstractHtml and coverHref_asapp give way to the plain fields. The version comes
    // from the key "vesion", hence 2 and not 9, and an original price of 0.004 counts as no price.
    EXPECT_EQ(std::tie(book.bookID, book.abstract, book.coverFileURL, book.version, book.orgPrice),
              std::tuple("77", "plain", "c", 2, ""));
    EXPECT_TRUE(book.isCard() && book.isBought);
    EXPECT_EQ(book.bookPrice(), 12.5);
    // The size is given in MiB: 1.5 * 1048576 = 1572864 = 3 << 19.
    EXPECT_EQ(book.bytes(), 3 << 19);
    EXPECT_EQ(Book::trialBookFromBook(book).md5, "X@test");
    EXPECT_EQ(info.statistic().description(), "[size = 1.5][count = ][totaldowns = ][version = 9]");

    Book stored;
    stored.copyExterndInfoFrom(book);
    EXPECT_EQ(std::tie(stored.previewImages, stored.avgRate), std::tuple(QStringList{"p"}, 4.5));
}

TEST(StoreModels, BriefsAndEntriesDescribeTheirOwnKeysAndKeepTheOthers)
{
    // Keys that are absent show up as empty, and title is left out because a brief does not list
    // it.
    const QJsonValue json = Json::parse(R"({"id": 7, "name": "N", "title": "T", "size": 1.5, "provider": ["p"]})");
    EXPECT_EQ(BSMsgLibBrief(json).description(), "[id = 7][name = N][domain = ][size = 1.5][count = ][totaldowns = ]"
                                                 R"([update_time = ][rate = ][create_time = ][provider = ["p"]])");
    const BSMsgLibEntry entry(json);
    EXPECT_EQ(entry.description(), "[title = T][id = 7][href = ]");
    // A key that the description leaves out can still be read.
    EXPECT_EQ(entry.text("name"), "N");
    EXPECT_EQ(BSUtils::dumpClassName(typeid(entry)), "BSMsgLibEntry");
}

TEST(StoreModels, TheAddressFormatGivesTheAddressOfACall)
{
    EXPECT_EQ(BSUtils::baseURLStringFormat(), "");
    // Never used by name, but the address format is empty until a server exists.
    const TestServer server;
    const auto method = BSRequestMethod::createMethod("top").addParam("len", "a b");
    // Both values go into one arg call. In a chained call the second would also replace the %2 of
    // an escape such as %2C in the first.
    EXPECT_EQ(QUrl(BSUtils::baseURLStringFormat().arg(Percent::encode('[' + method.description() + ']'),
                                                      StatManager::sharedInstance().commonParam())),
              BSUtils::apiRequestURLwithMethod(method));
}

TEST(StoreModels, CommentsHideWhoWroteThem)
{
    // The part from the @ on is dropped and the middle masked. Two asterisks stand for two letters
    // in the first name and for twenty in the last, so they do not tell the length.
    for (const auto& [name, shown] : std::initializer_list<std::pair<const char*, const char*>>{
             {"abcdef@mail", "abc**f"},
             {"ab@mail", "ab"},
             {"", ""},
             {"0123456789abcdefghijklmnopqrstuvwxy", "0123456789**uvwxy"}})
        EXPECT_EQ(BSComment::parseDictionary(QJsonObject{{"from", QJsonObject{{"name", name}}}}).userName, shown);
    // A sender that is not an object gives an empty id instead of an error.
    EXPECT_EQ(BSComment::parseDictionary(QJsonObject{{"from", "somebody"}}).fromId, "");
    EXPECT_EQ(BSPublish::parseDictionary(QJsonObject{{"time", "1500"}}).date.toMSecsSinceEpoch(), 1500);
}

TEST(StoreModels, TheDeviceIsDescribedOnce)
{
    const DictSettings& settings = DictSettings::sharedInstance();
    // Set before the instance is asked for, because it keeps what it read when it was made. That
    // is why clearing the token afterwards does not log the user out.
    settings.authServerPC.set("token");
    settings.authUserName.set("a b");
    EXPECT_EQ(BSDeviceInfo::sharedInstance().username, "a%20b");
    settings.authServerPC.clear();
    EXPECT_TRUE(BSDeviceInfo::sharedInstance().isLoginUser);
}

} // namespace
