#include "KLWordBookManager/KLWordBook.h"
#include "account/EmailFilter.h"
#include "core/Clock.h"
#include "core/CookieJar.h"
#include "core/Files.h"
#include "core/Paths.h"
#include "kit/browser/KemlinSimpleWebviewController.h"
#include "settings/DictSettings.h"
#include "standin/protocols/LoginService.h"
#include "standin/protocols/WordBookService.h"
#include "testapp/AppTest.h"
#include "ui/web/WebView.h"

#include <QCryptographicHash>
#include <QDirIterator>

using namespace person;
using standin::Fault;
using standin::LoginService;
using standin::WordBookService;

namespace {

const QString kAnna = "anna@example.org";
const QString kBo = "bo@example.org";
// The space, the ampersand and the Chinese characters would spoil the login if the password were
// sent unencoded.
const QString kPassword = "s3cret & 密码";
const QString kInvitation = "登录后实现单词本数据多端同步";
constexpr auto kLogin = "/login/acc/login";

class AccountTest : public OnlineAppTest {
protected:
    AccountTest()
    {
        server.with<LoginService>([](auto& service) {
            service.addAccount(kAnna, kPassword);
            service.addAccount(kBo, kPassword);
        });
        // Each account has a word the other lacks, so the words found tell whose data was synced.
        server.with<WordBookService>([](auto& service) {
            service.put(kAnna, "apple", WordBookService::Word{.trans = "苹果", .added = 1'700'000'000});
            service.put(kBo, "boat", WordBookService::Word{.trans = "船", .added = 1'700'000'000});
        });
    }

    void openAccountRow()
    {
        tap("设置");
        // The row bears the user name once someone is logged in, and the login text before.
        tap(settings.isLoggedIn() ? settings.authUserName() : "登录");
        waitForRest();
    }

    static void fillIn(const QString& field, const QString& text)
    {
        tap(field);
        // Selects what the field already holds, so that the typed text replaces it.
        press(Qt::Key_A, Qt::ControlModifier);
        type(text);
    }

    static void submit(const QString& name, const QString& password = kPassword)
    {
        fillIn("用户名", name);
        // Return moves from the name to the password field, which is why the next keys need no
        // tap.
        press(Qt::Key_Return);
        press(Qt::Key_A, Qt::ControlModifier);
        type(password);
        press(Qt::Key_Return);
    }

    void logInAndSync()
    {
        openAccountRow();
        submit(kAnna);
        waitForSync();
    }

    void waitForSync()
    {
        // Not syncing is also true before the first sync begins, so a sync time is required as
        // well.
        ASSERT_TRUE(waitUntil([&] { return wordBook.lastSyncTime() > 0 && !wordBook.isSyncing(); }));
    }

    void addWord(const QString& word)
    {
        ASSERT_TRUE(answerOf<bool>([&](auto done) { wordBook.addWord(Owner::app(), word, {}, "释义", done); }));
    }

    QStringList wordsOnServer(const QString& account)
    {
        return server.with<WordBookService>([&](auto& service) { return service.words(account).keys(); });
    }

    /// The browser's page, once it has loaded.
    static WebView* loadedPage()
    {
        waitFor("刷新");
        EXPECT_TRUE(waitUntil([] { return find<WebView>() && find<WebView>()->isLoaded(); }));
        waitForRest();
        return find<WebView>();
    }

    const DictSettings& settings = DictSettings::sharedInstance();
    KLWordBook& wordBook = KLWordBook::sharedInstance();
};

TEST_F(AccountTest, LogsInSyncsStaysLoggedInAndLeavesNoWordsToTheNextAccount)
{
    Clock::setTimeZone(QTimeZone::utc());
    // Fixes the time that the account screen must later show for the sync, 2024/03/09 13:05.
    Clock::set(QDateTime({2024, 3, 9}, {13, 5}, QTimeZone::utc()));
    launch();
    logInAndSync();
    EXPECT_TRUE(wordBook.hasWord("apple"));

    // Session cookies end with the process; only what is on the disk is left to the next launch.
    quit();
    CookieJar::shared().removeIf([](const auto&) { return true; });
    EXPECT_EQ(UserDefaults(Paths::preferences("defaults.plist"), {}).text("kAuthServerPC"), settings.authServerPC());
    // With every login request dropped, the second launch can only work with the session it saved.
    server.fail("/login/", Fault::Dropping);
    launch();
    addWord("avocado");
    openAccountRow();
    tap("同步单词本");
    waitFor("同步完成");
    server.heal();
    // The new word reaches the account through the restored session, beside the one that was
    // there.
    EXPECT_EQ(wordsOnServer(kAnna), QStringList({"apple", "avocado"}));
    EXPECT_TRUE(sees("2024/03/09 13:05"));
    EXPECT_TRUE(sees("2个"));
    takePicture("account");

    // Leaves a word that is not on the server, which makes the logout ask first.
    addWord("unsynced");
    tap("退出登录");
    waitFor("您还有未同步的单词，确定退出当前账号吗？");
    waitForRest();
    takePicture("account-logout");
    tap("取消");
    EXPECT_TRUE(settings.isLoggedIn());
    tap("退出登录");
    tap("确定");
    waitFor(kInvitation);

    openAccountRow();
    // The name of the last account is still filled in after a logout.
    EXPECT_EQ(waitFor("用户名")->accessibleValue(), kAnna);
    submit(kBo);
    // Declines to keep the words left on the device, so they must appear neither in the next
    // account's word book nor on its server side.
    tap("不保留");
    waitForSync();
    EXPECT_TRUE(wordBook.hasWord("boat"));
    for (const char* word : {"apple", "avocado", "unsynced"})
        EXPECT_FALSE(wordBook.hasWord(word)) << word;
    EXPECT_EQ(wordsOnServer(kBo), QStringList{"boat"});
}

TEST_F(AccountTest, NobodyIsAskedAboutTheWordsOfAnAccountThatHasNone)
{
    const QString blank = "blank@example.org";
    server.with<LoginService>([&](auto& service) { service.addAccount(blank, kPassword); });
    launch();
    openAccountRow();
    submit(blank);
    waitForSync();
    openAccountRow();
    tap("退出登录");
    waitFor(kInvitation);
    openAccountRow();
    // Unlike in the test above, neither the logout nor this login stops for a question, since
    // there are no words to decide about.
    submit(kAnna);
    waitForSync();
    EXPECT_TRUE(wordBook.hasWord("apple"));
}

using WithoutServer = AppTest;

TEST_F(WithoutServer, ALoginThatCannotSucceedIsNotOpened)
{
    launch();
    tap("设置");
    tap("登录");
    // The refusal comes in place of the login form, before a name can be typed.
    waitFor("还没有设置服务器，暂时无法登录");
    EXPECT_FALSE(sees("用户名"));
}

TEST_F(AccountTest, AFailedLoginSaysWhyAndCanBeTriedAgain)
{
    launch();
    openAccountRow();
    takePicture("login");
    // The first Return goes from the empty name to the password, the second submits both empty.
    press(Qt::Key_Return);
    press(Qt::Key_Return);
    waitFor("用户名不能为空");

    submit(kAnna, "wrong");
    waitFor("密码不正确，请重新输入");
    takePicture("login-failed");
    Http::trustAlso({});
    submit(kAnna);
    waitFor("服务器的证书不可信，已停止登录");
    EXPECT_FALSE(settings.isLoggedIn());

    Http::trustAlso(server.certificate());
    // Clears the earlier attempts, so that the count at the end covers this login alone.
    server.forgetRequests();
    server.fail(kLogin, Fault::Held);
    submit(kAnna);
    ASSERT_TRUE(server.waitForRequests(kLogin));
    takePicture("login-waiting");
    // A tap and a Return while the answer is held back must not send a second login.
    tapAt(findAll("正在登录").last()->frameInWindow().center());
    press(Qt::Key_Return);
    server.release();
    waitFor("anna");
    EXPECT_EQ(server.requests(kLogin).size(), 1);
}

TEST_F(AccountTest, LeavingTheScreenAbandonsALogin)
{
    launch();
    openAccountRow();
    server.fail(kLogin, Fault::Held);
    submit(kAnna);
    ASSERT_TRUE(server.waitForRequests(kLogin));
    press(Qt::Key_Escape);
    waitUntilGone("正在登录");
    waitForRest();
    server.release();

    // An answer to a later request shows that the held one has had its chance.
    answerOf<Http::Response>([&](auto done) { Http::get(Owner::app(), server.secureAddress() + "/", done); });
    EXPECT_FALSE(settings.isLoggedIn());
    // The late answer must not leave a session behind in the cookies either.
    EXPECT_TRUE(CookieJar::shared().all().isEmpty());
}

TEST_F(AccountTest, CompletesMailAddresses)
{
    UserDefaults::standard().set("default_key_mail_domains", QStringList{"example.org", "Exämple.net", "other.org"});
    // With nothing after the @ all the domains are offered, just as without an @.
    EXPECT_EQ(EmailFilter::filterEmails("a@"), EmailFilter::filterEmails("a"));
    // Neither case nor accents count, so EXA finds both example.org and Exämple.net, while
    // other.org drops out.
    EXPECT_EQ(EmailFilter::filterEmails("a@EXA"), QStringList({"a@example.org", "a@Exämple.net"}));
    EXPECT_EQ(EmailFilter::filterEmails("a@@"), QStringList());

    launch();
    openAccountRow();
    type("anna");
    waitFor("anna@other.org");
    takePicture("login-completions");
    tap("anna@other.org");
    EXPECT_EQ(waitFor("用户名")->accessibleValue(), "anna@other.org");
    // The list of completions closes once one is taken, so the other address is gone.
    EXPECT_FALSE(sees(kAnna));

    fillIn("用户名", "anna");
    press(Qt::Key_Down);
    press(Qt::Key_Return);
    type(kPassword);
    press(Qt::Key_Return);
    waitFor("登录成功");
}

TEST_F(AccountTest, AnExpiredSessionIsSaidAndLeadsToALogin)
{
    launch();
    logInAndSync();
    quit();
    // The sessions end on the server while the app is closed, so the app starts with one that it
    // still believes in.
    server.with<LoginService>([](auto& service) { service.expireSessions(); });
    launch();
    waitFor("身份验证失败，请重新登录");

    // Added while the session is refused; it must reach the server after the new login.
    addWord("kept");
    openAccountRow();
    tap("同步单词本");
    tap("重新登录");
    submit(kAnna);
    ASSERT_TRUE(waitUntil([&] { return wordsOnServer(kAnna).contains("kept"); }));
}

TEST_F(AccountTest, LogsInThroughAPageAndPagesShareTheSessionUntilLogout)
{
    launch();
    openAccountRow();
    tap("QQ");
    WebView* page = loadedPage();
    tapAt(page->frameInWindow().topLeft() + QPointF(100, 45));
    type(kAnna);
    press(Qt::Key_Tab);
    type(kPassword);
    takePicture("login-page");
    press(Qt::Key_Return);
    waitForSync();
    EXPECT_TRUE(wordBook.hasWord("apple"));
    waitFor("anna");

    server.route("/page", [](const auto&) { return standin::Reply::html("<p>page</p>"); });
    // Opens a page in the browser and asks the service whose session came with its request. The
    // result is empty when the request belongs to no account.
    const auto pagesAreKnownAs = [&] {
        const auto browser = makeScreen<KemlinSimpleWebviewController>();
        browser->openURL(server.address() + "/page");
        app->tabViewController().gotoTab(Tab::Settings).push(browser);
        loadedPage();
        browser->dissmissSelfAnimated();
        const auto request = server.requests("/page").last();
        return server.with<LoginService>([&](auto& service) { return service.accountOf(request); });
    };
    EXPECT_EQ(pagesAreKnownAs(), kAnna);
    openAccountRow();
    tap("退出登录");
    waitFor(kInvitation);
    EXPECT_EQ(pagesAreKnownAs(), "");
}

TEST_F(AccountTest, ALoginPageWithAnUnknownCertificateIsNotLoaded)
{
    // A second server, whose certificate the app has not been told to trust.
    const standin::StandIn stranger;
    launch();
    const auto browser = makeScreen<KemlinSimpleWebviewController>();
    app->tabViewController().gotoTab(Tab::Settings).push(browser);
    EXPECT_FALSE(answerOf<bool>([&](auto done) {
        // Set before the loading starts, so that its end cannot be missed.
        browser->onPageEnded = [done](bool loaded, auto) { done(loaded); };
        browser->openURL(stranger.secureAddress() + "/login/success.html");
    }));
    // The connection must be broken off before the request is sent, not after the reply.
    EXPECT_TRUE(stranger.requests().isEmpty());
}

TEST_F(AccountTest, NoSecretReachesALogAnEventOrAFileThatOthersCanRead)
{
    // Starts before the launch, so that everything the app prints is searched.
    testing::internal::CaptureStderr();
    launch();
    // One failed login request brings what is logged about failures into the search.
    server.fail(kLogin, Fault::Broken, {.times = 1});
    logInAndSync();
    QByteArrayList secrets = {settings.authServerPC().toUtf8()};
    for (const auto& cookie : CookieJar::shared().all())
        secrets.append(cookie.value());
    // Quitting first lets files written at the end be searched too.
    quit();
    // The password is looked for as plain text, percent-encoded and as an MD5 hash in hex.
    const QByteArrayList password = {kPassword.toUtf8(), Percent::encode(kPassword).toLatin1(),
                                     QCryptographicHash::hash(kPassword.toUtf8(), QCryptographicHash::Md5).toHex()};
    const auto expectNone = [](const QString& place, const QByteArray& bytes, const QByteArrayList& unwanted) {
        for (const QByteArray& secret : unwanted)
            EXPECT_FALSE(bytes.contains(secret)) << place << " holds " << secret;
    };

    // The login token and two cookies; with fewer, the searches below would pass without proving
    // much.
    ASSERT_EQ(secrets.size(), 3);
    expectNone("the console", QByteArray::fromStdString(testing::internal::GetCapturedStderr()), secrets + password);
    // Only the query and the body are searched, as the session cookies belong in the headers.
    for (const auto& request : server.requests("/appapi/"))
        expectNone(request.path, request.rawQuery.toUtf8() + request.body, secrets + password);
    for (QDirIterator files(qEnvironmentVariable("XDG_DATA_HOME"), QDir::Files | QDir::Hidden,
                            QDirIterator::Subdirectories);
         files.hasNext();) {
        const QFileInfo file = files.nextFileInfo();
        // The preferences may hold the session if neither the group nor others can read them: mode
        // 0600 passes, 0644 does not. The password may not be even there.
        const bool isVault =
            file.fileName() == "defaults.plist" && !(file.permissions() & (QFile::ReadGroup | QFile::ReadOther));
        expectNone(file.filePath(), Files::read(file.filePath()).value_or(QByteArray()),
                   isVault ? password : secrets + password);
    }
}

} // namespace
