#include "ShareTest.h"

#include "auth/AuthServer.h"
#include "core/Clock.h"
#include "core/CookieJar.h"
#include "core/Http.h"
#include "core/Paths.h"
#include "core/Reachability.h"
#include "core/UserDefaults.h"
#include "share/clients/ComposeSheet.h"
#include "share/sharers/MemvoSharer.h"
#include "share/sharers/SinaWeiboSharer.h"
#include "share/sharers/TencentOAuthView.h"
#include "share/sharers/TencentSignedRequest.h"
#include "standin/protocols/LoginService.h"
#include "ui/controls/Button.h"
#include "ui/web/WebView.h"

using namespace person;
using namespace std::chrono_literals;
using standin::Fault;
using standin::LoginService;
using standin::Reply;
using standin::SharingService;
using testing::HasSubstr;
using testing::Not;

namespace {

class WebServices : public ShareTest {
protected:
    WebServices()
    {
        desktop.schemes.clear();
        Clock::set(QDateTime({2024, 3, 9}, {12, 0}));
    }

    /// Leaves the app authorised.
    void shareOnce(const QString& sharer)
    {
        shareTo(sharer, textItem("first"));
        consent();
        tap("发送");
        ASSERT_EQ(outcome(), Outcome::Finished);
    }

    /// Leaves it to go out when the network is back.
    void shareOffline(const QString& sharer, const ShareItem& item)
    {
        Reachability::force(Reachability::Status::None);
        shareTo(sharer, item);
        tap("发送");
        EXPECT_EQ(outcome(), Outcome::Queued);
    }

    /// To the app itself.
    void logIn(const QString& name)
    {
        server.with<LoginService>([&](auto& service) { service.addAccount(name, "password"); });
        EXPECT_FALSE(answerOf<std::optional<LoginError>>(
            [&](auto done) { AuthServer::sharedInstance().loginWithUserName(Owner::app(), name, "password", done); }));
    }

    void revokeTokens()
    {
        server.with<SharingService>([](SharingService& service) {
            for (auto* gate : {&service.corvane, &service.tencent, &service.memvo})
                gate->revokeTokens();
            service.sina.revokeTokens();
            service.renren.revokeTokens();
        });
    }

    static bool canSend() { return static_cast<Button*>(waitFor("发送"))->isEnabled(); }
};

/// In what arrives, HOST stands for the stand-in's address.
struct Service {
    const char* sharer;
    const char* postPath;
    const char* text;
    const char* link;
    const char* picture;
};

void PrintTo(const Service& service, std::ostream* out)
{
    *out << service.sharer;
}

class EachService : public WebServices, public testing::WithParamInterface<Service> {};

INSTANTIATE_TEST_SUITE_P(All, EachService,
                         testing::Values(Service{"SinaWeiboSharer", "/sina/statuses/update.json", "hello & 你好 + 100%",
                                                 "#文章# A page HOST/s/0 @Kemlin词典", "@Kemlin词典"},
                                         Service{"CorvaneWeiboSharer", "/corvane/statuses/update.json",
                                                 "hello & 你好 + 100%", "#文章# A page HOST/s/0 @Kemlin词典",
                                                 "#每日1句# Sea 海 @Kemlin词典 HOST/shared/pictures/0"},
                                         Service{"TencentWeiboSharer", "/tencent/api/t/add", "hello & 你好 + 100%",
                                                 "#文章# A page HOST/s/0 @Kemlin词典", "#每日1句# Sea 海 @Kemlin词典"},
                                         Service{"RenRenSharer", "/renren/api", "#Kemlin翻译#hello & 你好 + 100%",
                                                 "HOST/a b", "#每日1句#Sea 海"},
                                         Service{"MemvoSharer", "/memvo/notes/open/note/create.json",
                                                 "Kemlin翻译 2024-03-09\nhello & 你好 + 100%",
                                                 "文章 2024-03-09\n<p>one</p><p>二</p>",
                                                 "每日1句 2024-03-09\n<img src=\"HOST/shared/pictures/0\"/> Sea 海"}),
                         [](const auto& info) { return info.param.sharer; });

TEST_P(EachService, AuthorisesOnceAndTakesTextLinkAndPictureWithoutLoggingThem)
{
    const Service& service = GetParam();
    server.route("/a b",
                 [](const auto&) { return Reply::html("<p>one</p><SCRIPT src=x>\nsecret()</Script><p>二</p>"); });
    testing::internal::CaptureStderr();
    start();
    shareTo(service.sharer, textItem());
    consent();
    tap("发送");
    EXPECT_EQ(outcome(), Outcome::Finished);

    shareTo(service.sharer, linkItem(server.secureAddress() + "/a%20b"));
    if (service.sharer != QString("MemvoSharer"))
        tap("发送");
    EXPECT_EQ(outcome(), Outcome::Finished);

    shareTo(service.sharer, pictureItem());
    tap("发送");
    EXPECT_EQ(outcome(), Outcome::Finished);
    const std::string log = testing::internal::GetCapturedStderr();

    const auto expected = [&](QString text) { return text.replace("HOST", server.secureAddress()); };
    ASSERT_EQ(arrivals().size(), 3);
    EXPECT_EQ(arrivals()[0].text, expected(service.text));
    EXPECT_EQ(arrivals()[1].text, expected(service.link));
    EXPECT_EQ(arrivals()[2].text, expected(service.picture));
    EXPECT_EQ(QImage::fromData(arrivals()[2].picture).size(), QSize(320, 320));
    for (const char* secret : {"token", "signature", "hello", "Sea"})
        EXPECT_THAT(log, Not(HasSubstr(secret)));
    UserDefaults::standard().synchronize();
    EXPECT_FALSE(QFile::permissions(Paths::preferences("defaults.plist")) & (QFile::ReadGroup | QFile::ReadOther));
}

TEST_P(EachService, ABrokenServiceOrASpentTokenKeepsTheTypedText)
{
    const Service& service = GetParam();
    start();
    shareOnce(service.sharer);

    shareTo(service.sharer, textItem());
    rewriteForm("my own words");
    server.fail(service.postPath, Fault::Unanswered);
    tap("发送");
    waitForPart("可能已经发出");
    EXPECT_EQ(arrivals().size(), 2);
    takePicture("share-failed");
    server.fail(service.postPath, Fault::Nonsense);
    tap("发送");
    waitUntilGone("正在发送");
    waitForPart("分享失败");

    server.heal();
    revokeTokens();
    tap("发送");
    waitUntilGone("正在发送");
    waitForPart("分享失败");
    EXPECT_EQ(formText(), "my own words");
    EXPECT_TRUE(outcomes.isEmpty());

    tap("发送");
    consent();
    EXPECT_EQ(outcome(), Outcome::Finished);
    ASSERT_EQ(arrivals().size(), 3);
    EXPECT_TRUE(arrivals()[2].text.endsWith("my own words"));
}

TEST_P(EachService, DecliningCancelsAndGivingUpAfterAFailureFails)
{
    const Service& service = GetParam();
    start();
    shareTo(service.sharer, textItem());
    consent(false);
    EXPECT_EQ(outcome(), Outcome::Cancelled);

    shareTo(service.sharer, textItem());
    tap("取消");
    EXPECT_EQ(outcome(), Outcome::Cancelled);

    server.fail(service.postPath, Fault::ServerError);
    shareTo(service.sharer, textItem());
    consent();
    tap("发送");
    waitForPart("分享失败");
    press(Qt::Key_Escape);
    EXPECT_EQ(outcome(), Outcome::Failed);
    EXPECT_TRUE(arrivals().isEmpty());
}

TEST_F(WebServices, NobodyPostsInTheNameOfWhoWasLoggedInBefore)
{
    const QStringList sharers{"SinaWeiboSharer", "CorvaneWeiboSharer", "TencentWeiboSharer", "RenRenSharer",
                              "MemvoSharer"};
    // As a service's page keeps it, to know the person by.
    server.route("/page", [](const auto&) { return Reply{.headers = {{"Set-Cookie", "person=anna; Max-Age=1000"}}}; });
    const auto openPage = [this] {
        answerOf<Http::Response>([this](auto done) { Http::get(Owner::app(), server.url("/page"), done); });
    };
    const auto isKnownToPages = [] {
        return std::ranges::any_of(CookieJar::shared().all(), [](const auto& each) { return each.name() == "person"; });
    };
    start();
    for (const bool logsOut : {true, false}) {
        logIn("anna@example.org");
        for (const QString& sharer : sharers)
            shareOnce(sharer);
        openPage();
        EXPECT_TRUE(isKnownToPages());

        if (logsOut)
            AuthServer::sharedInstance().logout();
        else
            logIn("bo@example.org");
        EXPECT_FALSE(isKnownToPages());
        for (const QString& sharer : sharers) {
            shareTo(sharer, textItem());
            consent(false);
            EXPECT_EQ(outcome(), Outcome::Cancelled) << sharer;
        }
    }
    openPage();
    const standin::Request request = server.requests("/page").last();
    EXPECT_EQ(server.with<LoginService>([&](auto& service) { return service.accountOf(request); }), "bo@example.org");
}

TEST_F(WebServices, AWrongSecretIsRefusedAndNothingTravelsOverHttp)
{
    configuration["MemvoConsumerSecret"] = "wrong";
    configuration["MemvoHost"] = configuration["MemvoHost"].toString().replace("https:", "http:");
    start();
    shareTo("MemvoSharer", textItem());
    waitFor("分享失败：对方拒绝了请求");
    EXPECT_EQ(outcome(), Outcome::Failed);
    EXPECT_TRUE(server.requests("/memvo/").first().secure());
}

TEST_F(WebServices, TokensThatRunOutAreRenewedWithoutAsking)
{
    server.with<SharingService>([](auto& service) { service.memvo.tokenSeconds = 3600; });
    start();
    for (const char* sharer : {"MemvoSharer", "SinaWeiboSharer"}) {
        shareOnce(sharer);
        Clock::advance(2h);
        shareTo(sharer, textItem());
        tap("发送");
        EXPECT_EQ(outcome(), Outcome::Finished);
    }
}

TEST_F(WebServices, ATokenThatIsRenewedUnderTheFormSendsNobodyToSinasApp)
{
    start();
    shareOnce("SinaWeiboSharer");
    desktop.schemes = {"sinaweibo"};
    shareTo("SinaWeiboSharer", textItem());
    waitFor("分享内容");
    Clock::advance(2h);
    server.fail("/sina/oauth2/access_token", Fault::Held);
    tap("发送");
    ASSERT_TRUE(server.waitForRequests("/sina/oauth2/access_token", 2));
    EXPECT_TRUE(sees("正在发送"));
    server.release();
    EXPECT_EQ(outcome(), Outcome::Finished);
}

TEST_F(WebServices, APictureIsFinishedOnlyByItsPost)
{
    start();
    shareOnce("CorvaneWeiboSharer");
    server.fail("/corvane/statuses/update.json", Fault::Dropping);
    shareTo("CorvaneWeiboSharer", pictureItem());
    tap("发送");
    waitForPart("可能已经发出");
    EXPECT_TRUE(outcomes.isEmpty());

    server.heal();
    server.fail("/corvane/statuses/upload.json", Fault::Nonsense);
    tap("发送");
    waitFor("图片上传失败");
    tap("继续");
    EXPECT_EQ(outcome(), Outcome::Finished);
    EXPECT_EQ(arrivals().last().text, "#每日1句# Sea 海 @Kemlin词典");
}

TEST_F(WebServices, AnItemMayOnlyLogInOrReplaceTheProfilePicture)
{
    start();
    shareTo("CorvaneWeiboSharer", {.kind = ShareItem::Kind::UserInfo});
    consent();
    EXPECT_EQ(outcome(), Outcome::Finished);
    EXPECT_TRUE(arrivals().isEmpty());

    ShareItem portrait = pictureItem();
    portrait.profileUpdate = true;
    shareTo("CorvaneWeiboSharer", portrait);
    tap("发送");
    EXPECT_EQ(outcome(), Outcome::Finished);
    ASSERT_EQ(arrivals().size(), 2);
    EXPECT_FALSE(arrivals()[0].picture.isEmpty());
    EXPECT_TRUE(server.requests("/corvane/statuses/upload.json").isEmpty());
}

TEST_F(WebServices, ALinkStaysLongWhenShorteningFailsAndAPageThatCannotBeFetchedFails)
{
    start();
    shareOnce("TencentWeiboSharer");
    for (const Fault fault : {Fault::ServerError, Fault::Empty, Fault::Nonsense}) {
        server.fail("/shorten", fault);
        shareTo("TencentWeiboSharer", linkItem());
        EXPECT_EQ(formText(), "#文章# A page https://example.org/a%20b?c=d&e=f @Kemlin词典");
        tap("取消");
        EXPECT_EQ(outcome(), Outcome::Cancelled);
    }
    EXPECT_EQ(server.requests("/shorten").last().query("q"), linkItem().url);

    shareTo("MemvoSharer", linkItem(server.address() + "/no-such-page"));
    waitFor("分享失败：无法读取这个网页");
    EXPECT_EQ(outcome(), Outcome::Failed);
}

TEST_F(WebServices, TheFormCountsAsItsServiceDoes)
{
    start();
    const std::tuple<const char*, QString, QString> longestAndTooLong[] = {
        {"SinaWeiboSharer", QString(280, 'a'), QString(141, u'海')},
        {"TencentWeiboSharer", QString(140, 'a'), QString(141, 'a')},
        // The topic "#Kemlin翻译#" counts too.
        {"RenRenSharer", QString(140, 'a'), QString(131, 'a')},
    };
    for (const auto& [sharer, longest, tooLong] : longestAndTooLong) {
        shareTo(sharer, textItem(tooLong));
        consent();
        waitFor("超出 1 字");
        EXPECT_FALSE(canSend());
        rewriteForm(longest);
        waitFor("还可输入 0 字");
        tap("发送");
        EXPECT_EQ(outcome(), Outcome::Finished);
    }
    const TextLimit truncating{160, TextLimit::Count::HalvesTruncated};
    EXPECT_TRUE(truncating.allows(QString(321, 'a')));
    EXPECT_FALSE(truncating.allows(QString(322, 'a')));
}

TEST_F(WebServices, CorvaneCanLogInByPasswordAndFollowTheMaker)
{
    configuration["corvaneWeiboUseXAuth"] = 1;
    configuration["corvaneWeiboUserID"] = "42";
    start();
    shareTo("CorvaneWeiboSharer", textItem());
    tap("用户名");
    type(standin::LoginService::kDemoAccount);
    tap("密码");
    type("de");
    takePicture("share-credentials");
    press(Qt::Key_Return);
    waitFor("Invalid user name or password");
    type("mo");
    press(Qt::Key_Return);
    tap("发送");
    EXPECT_EQ(outcome(), Outcome::Finished);
    ASSERT_EQ(arrivals().size(), 2);
    EXPECT_EQ(arrivals()[0].text, "关注 42");
}

TEST_F(WebServices, WhatIsSentOfflineGoesOutOnceWhenTheNetworkIsBack)
{
    start();
    shareOnce("MemvoSharer");
    shareOnce("SinaWeiboSharer");
    shareOffline("MemvoSharer", pictureItem());
    Clock::advance(1s);
    shareOffline("SinaWeiboSharer", linkItem());
    quit();

    server.with<SharingService>([](auto& service) { service.sina.revokeTokens(); });
    Reachability::force(Reachability::Status::WiFi);
    launch();
    waitFor("没能发送到新浪微博");
    ASSERT_EQ(arrivals().size(), 3);
    EXPECT_FALSE(arrivals()[2].picture.isEmpty());
    waitForRest();
    takePicture("share-refused-later");
    press(Qt::Key_Escape);
    waitUntilGone("没能发送到新浪微博");
    Reachability::force(Reachability::Status::None);
    Reachability::force(Reachability::Status::WiFi);
    tap("重新发送");
    tap("发送");
    consent();
    waitFor("分享成功");
    EXPECT_EQ(arrivals().last().text, "A page https://example.org/a b?c=d&e=f");
    EXPECT_TRUE(QDir(Paths::applicationSupport("OfflineShares")).isEmpty());
}

TEST_F(WebServices, WhatWasSentOfflineGoesOutInNobodyElsesName)
{
    start();
    logIn("anna@example.org");
    shareOnce("MemvoSharer");
    shareOffline("MemvoSharer", textItem());
    AuthServer::sharedInstance().logout();
    Reachability::force(Reachability::Status::WiFi);
    tap("以后再说");
    waitForRest();
    shareOnce("MemvoSharer");
    Reachability::force(Reachability::Status::None);
    Reachability::force(Reachability::Status::WiFi);
    waitFor("还没有发送到Memvo");
    EXPECT_EQ(arrivals().size(), 2);
}

TEST_F(WebServices, WhatWasGoingOutWhenTheAppEndedIsNotSentAgainUnasked)
{
    start();
    shareOnce("MemvoSharer");
    shareOffline("MemvoSharer", textItem());
    server.fail("/memvo/notes/open/note/create.json", Fault::Held);
    Reachability::force(Reachability::Status::WiFi);
    ASSERT_TRUE(server.waitForRequests("/memvo/notes/open/note/create.json", 2));
    quit();

    server.release();
    launch();
    waitFor("可能已经发送到Memvo");
    EXPECT_EQ(arrivals().size(), 2);
    tap("放弃");
    waitForRest();
    EXPECT_TRUE(QDir(Paths::applicationSupport("OfflineShares")).isEmpty());
}

TEST_F(WebServices, WhatWentOutByHandWithoutAnAnswerIsNotSentAgainUnasked)
{
    const QString path = "/memvo/notes/open/note/create.json";
    start();
    shareOnce("MemvoSharer");
    int sent = 1;
    for (const Fault fault : {Fault::Unanswered, Fault::Held}) {
        shareOffline("MemvoSharer", textItem());
        server.fail(path, Fault::ServerError);
        Reachability::force(Reachability::Status::WiFi);
        tap("重新发送");

        server.forgetRequests();
        server.fail(path, fault);
        tap("发送");
        consent();
        ASSERT_TRUE(server.waitForRequests(path));
        if (fault == Fault::Unanswered)
            waitForPart("可能已经发出");
        press(Qt::Key_Escape);
        waitForRest();
        server.heal();
        Reachability::force(Reachability::Status::None);
        Reachability::force(Reachability::Status::WiFi);
        waitFor("可能已经发送到Memvo");
        EXPECT_EQ(arrivals().size(), ++sent);
        tap("放弃");
        waitForRest();
    }
}

TEST_F(WebServices, AShareEndsWhenItsFormIsSweptAwayOrAnotherBegins)
{
    start();
    shareOnce("MemvoSharer");
    shareTo("MemvoSharer", textItem());
    waitFor("分享内容");
    app->open("apple");
    EXPECT_EQ(outcome(), Outcome::Cancelled);

    server.fail("/shorten", Fault::Hanging);
    shareTo("CorvaneWeiboSharer", linkItem());
    waitFor("正在缩短网址");
    ShareTargets::makeSharer("MemvoSharer")->start(textItem());
    EXPECT_EQ(outcome(), Outcome::Cancelled);
    EXPECT_FALSE(sees("正在缩短网址"));
}

TEST_F(WebServices, ASystemSheetTakesTheFormsPlace)
{
    struct Shown {
        QString text;
        std::function<void(bool)> complete;
        bool dismissed = false;
    };
    struct Sheet : ComposeSheet {
        explicit Sheet(Shown& shown) : shown(shown) {}
        bool setInitialText(const QString& text) override
        {
            return text.size() <= 130 && !(shown.text = text).isNull();
        }
        void addURL(const QString&) override {}
        void addImage(const QImage&) override {}
        void present(Owner owner, std::function<void(bool)> done) override { shown.complete = owner.guard(done); }
        void dismiss() override { shown.dismissed = true; }
        Shown& shown;
    };
    configuration["campaignText"] = "Try it";
    configuration["campaignWeiboText"] = "#Try# it";
    start();
    shareOnce("SinaWeiboSharer");

    Shown shown;
    ComposeSheet::make = [&] { return std::make_unique<Sheet>(shown); };
    shareTo("SinaWeiboSharer", textItem(QString(200, 'a')));
    EXPECT_EQ(shown.text, ("#Kemlin翻译# " + QString(200, 'a')).left(130));
    EXPECT_FALSE(SinaWeiboSharer::sinaWeibo().isAuthValid());
    shown.complete(true);
    EXPECT_EQ(outcome(), Outcome::Finished);
    EXPECT_TRUE(shown.dismissed);

    shareTo("SinaWeiboSharer", {.title = "Try it"});
    EXPECT_EQ(shown.text, "#Try# it");
    shown.complete(false);
    EXPECT_EQ(outcome(), Outcome::Cancelled);
    ComposeSheet::make = nullptr;
}

TEST(SignedRequest, SignsTheExampleOfTheStandard)
{
    struct Signer : SignedRequest {
        using SignedRequest::signatureOf;
        using SignedRequest::SignedRequest;
    };
    // RFC 5849, 1.2; the host may be spelt in any way.
    for (const QString host : {"http://photos.example.net", "HTTP://Photos.Example.net:80"}) {
        const Signer signer({host, "dpf43f3p2l4k3l03", "kd94hf93k423kf44"}, "/photos",
                            {"nnch734d00sl2jdk", "pfkkdhi9sl3r4s00"}, SignedRequest::Method::Get);
        EXPECT_EQ(signer.signatureOf({{"size", "original"},
                                      {"oauth_consumer_key", "dpf43f3p2l4k3l03"},
                                      {"oauth_token", "nnch734d00sl2jdk"},
                                      {"oauth_signature_method", "HMAC-SHA1"},
                                      {"oauth_timestamp", "137131202"},
                                      {"oauth_nonce", "chapoH"},
                                      {"file", "vacation.jpg"}}),
                  "MdpQcU8iPSUjWoN/UDMsK2sui9I=");
    }
}

TEST(TencentWeibo, SignsInTheQueryAndEndsItsPageOnlyOnItsOwnHost)
{
    TencentSignedRequest signer({"https://t.example", "key", "secret"}, "/api/t/add", {"token", "s"},
                                SignedRequest::Method::Post);
    signer.parameters = {{"format", "json"}, {"content", "a b&c"}};
    const Http::Request request = signer.prepare();
    EXPECT_TRUE(request.headers.isEmpty());
    EXPECT_THAT(request.url.query(QUrl::FullyEncoded).toStdString(),
                testing::MatchesRegex("content=a%20b%26c&format=json&oauth_consumer_key=key&oauth_nonce=[0-9]{6,7}&"
                                      "oauth_signature_method=HMAC-SHA1&oauth_timestamp=[0-9]+&oauth_token=token&"
                                      "oauth_version=1.0&oauth_signature=[^&]+"));

    const auto view = makeScreen<TencentOAuthView>(Owner::app(), "", QUrl("https://t.example/cgi-bin/authorize"));
    const QString ending = "/authorize?checkType=verifycode&v=1%2B2&lone&a=b=c";
    EXPECT_EQ(view->completionOf("https://t.example" + ending),
              (OAuthView::Values{{"checkType", "verifycode"}, {"v", "1%2B2"}}));
    for (const QString origin : {"https://evil.example", "http://t.example", "https://t.example:8443"})
        EXPECT_FALSE(view->completionOf(origin + ending));
}

TEST(Memvo, ABodyBeginsWithItsTypeAndNoTextCanEndIt)
{
    const Multipart::Body usual = MemvoSharer::dataRFC2045WithDictionary({{"content", "text"}});
    EXPECT_EQ(usual.bytes, QByteArray("Content-Type: multipart/form-data; boundary=@\r\n--@\r\n"
                                      "Content-Disposition: form-data; name=\"content\"\r\n\r\ntext\r\n--@--\r\n")
                               .replace('@', "7419jla7m5o4p6nd1n58ax9a1ztf8zYZ8YL33AL40TH"));

    const Http::Request request = MemvoSharer::dataRFC2045WithDictionary({{"content", usual.bytes}}).request({});
    EXPECT_EQ((standin::Request{.headers = request.headers, .body = *request.body}.part("content")), usual.bytes);
}

} // namespace
