#include "auth/AuthServer.h"

#include "core/CookieJar.h"
#include "core/Files.h"
#include "core/Json.h"
#include "core/Paths.h"
#include "core/Reachability.h"
#include "settings/DictSettings.h"
#include "settings/Servers.h"
#include "standin/protocols/LoginService.h"
#include "stats/StatManager.h"
#include "testsupport/TestServer.h"

using standin::Fault;
using standin::LoginService;
using standin::Reply;
using Outcome = std::optional<LoginError>;

namespace {

// Full of characters that mean something in a query. Left unencoded, the name would add a
// parameter um=false of its own and be cut off at the #, and decoded once too often, its %41 would
// become an A.
const QString kName = "张 三&um=false+#%41@example.org";
const QString kPassword = "p&ss=w+rd 密码😀%";
constexpr auto kLogin = "/login/acc/login";
constexpr auto kCheck = "/login/acc/co/cq";

class AuthServerTest : public testing::Test {
protected:
    AuthServerTest()
    {
        server.with<LoginService>([](auto& service) { service.addAccount(kName, kPassword); });
        // Answers with the account that the request's cookies belong to, or with an empty text if
        // they belong to none.
        server.route("/whoami", [this](const auto& request) {
            return Reply{
                .body = server.with<LoginService>([&](auto& service) { return service.accountOf(request); }).toUtf8()};
        });
    }

    Outcome logIn(const QString& name = kName, const QString& password = kPassword)
    {
        return answerOf<Outcome>([&](auto done) { auth.loginWithUserName(lifetime, name, password, done); });
    }

    // False stands for a clear no. A check that merely failed still gives true, as the tests below
    // show.
    bool checkSession()
    {
        return answerOf<bool>([&](auto done) { auth.autoLogin(lifetime, done); });
    }

    QString fetch(const Http::Request& request)
    {
        return answerOf<Http::Response>([&](auto done) { Http::send(lifetime, request, done); }).text();
    }

    /// Whom the other servers take this client for.
    QString knownAs() { return fetch({server.url("/whoami")}); }

    // Every canned reply also tries to set a session cookie. A test that expects nobody to be
    // logged in thereby also proves that the cookie of a refused login is not kept.
    void answer(const QString& path, const QByteArray& json, int status = 200)
    {
        server.route(path, [=](const auto&) {
            return Reply{.status = status, .body = json, .headers = {{"Set-Cookie", "DICT_SESS=stray; Path=/"}}};
        });
    }

    void expectNobodyLoggedIn()
    {
        EXPECT_FALSE(settings.isLoggedIn());
        // Joined, the three are empty only if each of them is.
        EXPECT_EQ(settings.authUserId() + settings.authUserName() + settings.currentUser(), "");
        EXPECT_TRUE(CookieJar::shared().all().isEmpty());
    }

    // Empties the jar but leaves the stored settings alone, so what setLoginCookie() brings back
    // afterwards can only come from those.
    static void loseCookies()
    {
        CookieJar::shared().removeIf([](const auto&) { return true; });
    }

    TestServer server;
    AuthServer& auth = AuthServer::sharedInstance();
    const DictSettings& settings = DictSettings::sharedInstance();
    // Declared last and so destroyed first, while the server that its requests talk to still
    // exists.
    Lifetime lifetime;
};

TEST_F(AuthServerTest, ASessionLastsFromLoginToLogoutAndLeavesNothingBehind)
{
    ASSERT_EQ(logIn(), std::nullopt);
    EXPECT_EQ(settings.currentUser(), kName);
    EXPECT_EQ(knownAs(), kName);
    // The whole query must match, in this order. The password may appear only as 32 hex digits,
    // and the name must be encoded, since [^&]+ would stop at a bare ampersand.
    EXPECT_THAT(server.requests(kLogin).first().rawQuery.toStdString(),
                testing::MatchesRegex("app=mobile&product=DICT&tp=zultoken&cf=7&show=true&format=json"
                                      "&username=[^&]+&password=[0-9a-f]{32}&um=true"));

    loseCookies();
    auth.setLoginCookie();
    EXPECT_EQ(knownAs(), kName);
    EXPECT_TRUE(checkSession());

    // Collected before the logout, which wipes them: the token and the values of both cookies.
    const QByteArrayList secrets = {settings.authServerPC().toUtf8(), CookieJar::shared().all()[0].value(),
                                    CookieJar::shared().all()[1].value()};
    // Logging out has to work without reaching any server.
    Reachability::force(Reachability::Status::None);
    auth.logout();
    // Must find nothing left to restore.
    auth.setLoginCookie();
    expectNobodyLoggedIn();
    EXPECT_EQ(settings.lastLoginUser(), kName);
    // Gives pending writes time to reach the file, which is then searched for the secrets.
    settle();
    const QByteArray stored = Files::read(Paths::preferences("defaults.plist")).value();
    for (const QByteArray& secret : secrets)
        EXPECT_FALSE(stored.contains(secret));
}

TEST_F(AuthServerTest, ALaterServerOnTheSameHostGetsNoSession)
{
    ASSERT_EQ(logIn(), std::nullopt);
    // Cookies do not tell ports apart, so the jar by itself would hand the session to another
    // server on the same host. AuthServer has to withhold it when the address changes.
    standin::StandIn neighbour;
    Servers::setAddress(Server::Dictionary, neighbour.address());
    auth.setLoginCookie();
    EXPECT_THAT(CookieJar::shared().cookiesFor(neighbour.url("/")), testing::IsEmpty());

    // The session was only held back, not forgotten: with the former address it works again
    // without a new login.
    Servers::setAddress(Server::Dictionary, server.address());
    auth.setLoginCookie();
    EXPECT_EQ(knownAs(), kName);
}

TEST_F(AuthServerTest, OneCookieAloneIsNotRestored)
{
    ASSERT_EQ(logIn(), std::nullopt);
    // Blanks one of the two stored cookies. The jar is still full from the login, so
    // setLoginCookie() must also clear what is there and not just refrain from adding the other
    // one.
    UserDefaults::standard().set("kDictLogin_value", "");
    auth.setLoginCookie();
    EXPECT_TRUE(CookieJar::shared().all().isEmpty());
}

TEST_F(AuthServerTest, ARefusalIsFinalAndHasItsOwnReason)
{
    EXPECT_EQ(logIn(kName, "wrong"), LoginError::WrongPassword);
    EXPECT_EQ(logIn("nobody"), LoginError::UnknownUser);
    server.with<LoginService>([](auto& service) { service.lock(kName); });
    EXPECT_EQ(logIn(), LoginError::AccountLocked);

    // The code may come as text or as a number. The second reply carries a token but no account
    // and must not count as a login, and an unknown code such as 999 becomes a plain Refused.
    const std::pair<QByteArray, LoginError> replies[] = {
        {R"({"tpcode":"412"})", LoginError::TooManyAttempts},
        {R"({"tpcode":503,"DICT-PC":"token without an account"})", LoginError::ServerTrouble},
        {R"({"tpcode":999})", LoginError::Refused},
    };
    for (const auto& [json, error] : replies) {
        answer(kLogin, json);
        EXPECT_EQ(logIn(), error) << json;
    }
    // A refusal must not lead to the encrypted second attempt, which would begin by fetching a
    // ticket here.
    EXPECT_TRUE(server.requests("/login/acc/rp").isEmpty());
    expectNobodyLoggedIn();
}

TEST_F(AuthServerTest, AServerThatTalksNonsenseOrNotAtAllLogsNobodyIn)
{
    for (const auto& [fault, error] :
         {std::pair(Fault::Nonsense, LoginError::BadReply), std::pair(Fault::Empty, LoginError::BadReply),
          std::pair(Fault::Dropping, LoginError::NoAnswer)}) {
        server.fail("/", fault);
        EXPECT_EQ(logIn(), error);
    }
    server.heal();

    // A reply with neither a token nor an account is no login, even though it is proper JSON with
    // status 200.
    answer(kLogin, R"({"DICT-PC":"","userid":null})");
    EXPECT_EQ(logIn(), LoginError::BadReply);
    answer("/login/acc/rp", R"({"pci":"1","pc":"not a key"})");
    EXPECT_EQ(logIn(), LoginError::BadReply);

    Reachability::force(Reachability::Status::None);
    EXPECT_EQ(logIn(), LoginError::Offline);
    Servers::setAddress(Server::Login, {});
    Servers::setAddress(Server::Dictionary, {});
    // Reachability is still None at this point, so a missing address takes precedence over being
    // offline.
    EXPECT_EQ(logIn(), LoginError::NoServer);
    expectNobodyLoggedIn();
}

TEST_F(AuthServerTest, ALostLoginIsRepeatedEncryptedAndStillOverTls)
{
    // Only the first attempt fails. The three requests that follow from it are the failed login,
    // the fetch of a ticket and the login repeated.
    server.fail(kLogin, Fault::ServerError, {.times = 1});
    ASSERT_EQ(logIn(), std::nullopt);
    EXPECT_EQ(knownAs(), kName);

    const auto requests = server.requests("/login/");
    ASSERT_EQ(requests.size(), 3);
    EXPECT_EQ(requests[1].rawQuery, "app=mobile&product=DICT&tp=zultoken&al=RE1&format=json");
    // The repeated login no longer has the name and password as fields of their own.
    EXPECT_EQ(requests[2].query("username") + requests[2].query("password"), "");
    EXPECT_TRUE(std::ranges::all_of(requests, &standin::Request::secure));
}

TEST_F(AuthServerTest, NothingIsSentAfterABadCertificateNorEverOverPlainHttp)
{
    Http::trustAlso({});
    EXPECT_EQ(logIn(), LoginError::Certificate);
    EXPECT_TRUE(server.requests("/login/").isEmpty());

    // The address says http, but the login must still go out as https, and nothing answers there.
    Servers::setAddress(Server::Login, "http://127.0.0.1:1");
    EXPECT_EQ(AuthServer::formLoginUrlForSafariWithPci("1", "x").scheme(), "https");
    EXPECT_EQ(logIn(), LoginError::NoAnswer);
    expectNobodyLoggedIn();
}

TEST_F(AuthServerTest, SessionCookiesStayOffPlainHttpWhenTheServerIsSecure)
{
    Servers::setAddress(Server::Dictionary, server.secureAddress());
    ASSERT_EQ(logIn(), std::nullopt);
    // knownAs() asks over plain http, where the cookies must not be sent. The same holds after
    // they are restored, while the last line shows that the secure address does get them.
    EXPECT_EQ(knownAs(), "");
    loseCookies();
    auth.setLoginCookie();
    EXPECT_EQ(knownAs(), "");
    EXPECT_EQ(fetch({server.secureAddress() + "/whoami"}), kName);
}

TEST_F(AuthServerTest, OnlyAClearNoEndsASessionAndEvenThatLogsNobodyOut)
{
    ASSERT_EQ(logIn(), std::nullopt);
    // None of these faults says anything about the session, so it is taken to be still valid.
    for (const Fault fault : {Fault::Dropping, Fault::Nonsense, Fault::ServerError}) {
        server.fail(kCheck, fault);
        EXPECT_TRUE(checkSession());
    }
    server.heal();
    server.with<LoginService>([](auto& service) { service.expireSessions(); });
    EXPECT_FALSE(checkSession());
    answer(kCheck, R"({"login":false})");
    EXPECT_FALSE(checkSession());
    // Even after two clear refusals the stored login stays. Ending it is left to logout().
    EXPECT_TRUE(settings.isLoggedIn());
}

TEST_F(AuthServerTest, TheTokenIsShownOnlyToTheHostThatGaveItOut)
{
    ASSERT_EQ(logIn(), std::nullopt);
    // Makes the stored token look as if another host had given it out. The check is still sent,
    // but without the token.
    UserDefaults::standard().set("kAuthServerHost", "former.example.org");
    EXPECT_FALSE(checkSession());
    EXPECT_EQ(server.requests(kCheck).last().header("DICT-PC"), "");
}

TEST_F(AuthServerTest, AnAccountIsNamedOnlyToTheServersThatItBelongsTo)
{
    // The parameters that go out with requests, from both sources in one text, so that an account
    // named in either is noticed.
    const auto told = [] {
        return StatManager::sharedInstance().commonParam() + StatManager::sharedInstance().getDictCommonPara();
    };
    const auto use = [](const standin::StandIn& host) {
        Http::trustAlso(host.certificate());
        Servers::setAddress(Server::Dictionary, host.address());
        Servers::setAddress(Server::Login, host.secureAddress());
    };
    // Taken before any login, as the measure for what may be told to a server that the account
    // does not belong to.
    const QString anonymous = told();
    ASSERT_EQ(logIn(), std::nullopt);
    EXPECT_TRUE(told().contains("@example.org"));

    standin::StandIn later;
    // This server would confirm any session. The check must still fail, and without asking,
    // because the session was made elsewhere.
    later.route(kCheck, [](const auto&) { return Reply{.body = R"({"login":1})"}; });
    use(later);
    EXPECT_FALSE(checkSession());
    EXPECT_TRUE(later.requests().isEmpty());
    EXPECT_EQ(told(), anonymous);
    auth.logout();
    EXPECT_EQ(told(), anonymous);

    later.with<LoginService>([](auto& service) { service.addAccount("new@later.org", kPassword); });
    ASSERT_EQ(logIn("new@later.org"), std::nullopt);
    EXPECT_TRUE(told().contains("&userid=new@later.org"));
    EXPECT_FALSE(told().contains("@example.org"));

    // Neither the logout nor the new login made under the other server has touched the account of
    // the first, so coming back names it again.
    use(server);
    EXPECT_TRUE(told().contains("@example.org&vendor"));
    EXPECT_FALSE(told().contains("new"));
}

TEST_F(AuthServerTest, CookiesOfTheTicketAndOfARedirectAreKept)
{
    // The ticket's reply sets a cookie that has to be sent along with the login that follows.
    server.route("/login/acc/rp", [](const auto&) { return Reply{.headers = {{"Set-Cookie", "node=7; Path=/"}}}; });
    answerOf<AuthServer::WebLogin>([&](auto done) { auth.loginURLWithTp(lifetime, AuthServer::kQQ, done); });
    server.route(kLogin, [](const auto&) {
        Reply reply = Reply::redirect("/login/acc/done");
        reply.headers += {{"Set-Cookie", "DICT_SESS=s; Path=/"}, {"Set-Cookie", "DICT_LOGIN=l; Path=/"}};
        return reply;
    });
    // The redirect has already set both session cookies when its target refuses the login.
    server.route("/login/acc/done", [](const auto&) { return Reply{.body = R"({"tpcode":460})"}; });
    EXPECT_EQ(logIn(), LoginError::WrongPassword);
    EXPECT_EQ(server.requests("/login/acc/done").last().header("Cookie"), "node=7; DICT_SESS=s; DICT_LOGIN=l");
    // The refused login's two cookies are dropped again, and only the ticket's node=7 remains.
    EXPECT_EQ(CookieJar::shared().all().size(), 1);

    server.route("/login/acc/done", [](const auto&) { return Reply{.body = R"({"DICT-PC":"t","userid":"u"})"}; });
    ASSERT_EQ(logIn(), std::nullopt);
    loseCookies();
    auth.setLoginCookie();
    knownAs();
    // Only the two session cookies are restored. The ticket's cookie was not stored with them and
    // stays lost.
    EXPECT_EQ(server.requests("/whoami").last().header("Cookie"), "DICT_SESS=s; DICT_LOGIN=l");
}

TEST_F(AuthServerTest, NothingHugeThatAServerOnceSaidGoesOutWithEveryRequest)
{
    const QByteArray huge(100'000, 'x');
    UserDefaults::standard().set("default_key_abtest", QString(huge));
    // An oversized user name does not stop the login, but it must not find its way into the
    // parameters.
    answer(kLogin, R"({"DICT-PC":"t","userid":"u","username":")" + huge + "\"}");
    ASSERT_EQ(logIn(), std::nullopt);
    EXPECT_LT(StatManager::sharedInstance().commonParam().size(), 1000);
    EXPECT_LT(StatManager::sharedInstance().getDictCommonPara().size(), 1000);

    // For the account's id there is no such leniency: at this length the whole reply is rejected.
    answer(kLogin, R"({"DICT-PC":"t","userid":")" + huge + "\"}");
    EXPECT_EQ(logIn(), LoginError::BadReply);
}

TEST_F(AuthServerTest, ASlowSessionCheckDoesNotUndoALogout)
{
    ASSERT_EQ(logIn(), std::nullopt);
    server.fail(kCheck, Fault::Held);
    // The order is the point here. The check must have reached the server before the logout, and
    // its favourable reply is released only afterwards, when it must no longer bring the session
    // back.
    EXPECT_FALSE(answerOf<bool>([&](auto done) {
        auth.autoLogin(lifetime, done);
        EXPECT_TRUE(server.waitForRequests(kCheck));
        auth.logout();
        server.release();
    }));
    expectNobodyLoggedIn();
}

TEST_F(AuthServerTest, AReplyKeepsWhatItLeavesOutButNotForAnotherAccount)
{
    ASSERT_EQ(logIn(), std::nullopt);
    const QString nickname = settings.authUserName();
    // Confirms the session but names nobody, so the stored nickname has to stay.
    answer(kCheck, R"({"login":1})");
    EXPECT_TRUE(checkSession());
    EXPECT_EQ(settings.authUserName(), nickname);

    answer(kCheck, R"({"login":1,"userid":42})");
    EXPECT_FALSE(checkSession()) << "another account without a token would be half a login";
    EXPECT_TRUE(settings.isLoggedIn());
    EXPECT_EQ(settings.authUserId(), kName);

    // The same id is accepted once a token comes with it. The number 42 is stored as text, and the
    // missing name becomes empty instead of being carried over from the former account.
    answer(kLogin, R"({"DICT-PC":"token","userid":42})");
    ASSERT_EQ(logIn(), std::nullopt);
    EXPECT_EQ(settings.authUserId(), "42");
    EXPECT_EQ(settings.authUserName(), "");
    EXPECT_EQ(CookieJar::shared().all().size(), 1) << "the former account's cookies must go";
}

TEST_F(AuthServerTest, AWebLoginThatIsNotCompletedLeavesTheFormerSession)
{
    ASSERT_EQ(logIn(), std::nullopt);
    // Fetches the login page's address, posts the demo account's form there as a browser would,
    // and then asks AuthServer to complete the login.
    const auto logInOnPage = [&] {
        const auto start =
            answerOf<AuthServer::WebLogin>([&](auto done) { auth.loginURLWithTp(lifetime, AuthServer::kQQ, done); });
        fetch(Http::Request::form(
            start.page, {{"username", LoginService::kDemoAccount}, {"password", LoginService::kDemoPassword}}));
        return answerOf<Outcome>([&](auto done) { auth.requestUserInfoAndCookie(lifetime, done); });
    };

    // The form has been accepted, but the first reply to the check is empty. The former account
    // must then remain both in the settings and in the cookies that the server sees.
    server.fail(kCheck, Fault::Empty, {.times = 1});
    EXPECT_EQ(logInOnPage(), LoginError::BadReply);
    EXPECT_EQ(settings.authUserId(), kName);
    EXPECT_EQ(knownAs(), kName);

    EXPECT_EQ(logInOnPage(), std::nullopt);
    EXPECT_EQ(settings.authUserId(), LoginService::kDemoAccount);
    EXPECT_EQ(knownAs(), LoginService::kDemoAccount);
}

TEST_F(AuthServerTest, ABrowserArrivesLoggedInAtItsTarget)
{
    const auto ticket = [&] {
        return answerOf<QString>([&](auto done) { auth.getPciForLoginInSafari(lifetime, done); });
    };
    // With nobody logged in, the answer is an empty ticket, given without asking the server.
    EXPECT_EQ(ticket(), "");
    EXPECT_TRUE(server.requests("/login/").isEmpty());

    ASSERT_EQ(logIn(), std::nullopt);
    // The target has a query of its own, which must come through whole. Were its ampersand left
    // bare, b=/2 would become part of the login address and be missing from the target.
    const QUrl url = AuthServer::formLoginUrlForSafariWithPci(ticket(), server.secureAddress() + "/whoami?a=1&b=/2");
    // With the jar empty, only the URL itself can carry the login.
    loseCookies();
    EXPECT_EQ(fetch({url}), kName);
    EXPECT_EQ(server.requests("/whoami").last().query("b"), "/2");
}

} // namespace
