/*
 * Plays whole exchanges with other apps: the app hands something over, answerAsPeer() replies with
 * a verdict, and the test looks at the outcome, the arrival or the screen. Besides sharing, this
 * covers logging in through a peer, handing an article to a notes app and signing a partner's
 * addresses. An answer counts just while something waits for it, so several tests let one come
 * late or twice. Settings and schemes that start() depends on are changed before it is called.
 */
#include "ShareTest.h"

#include "auth/AuthServer.h"
#include "core/Files.h"
#include "core/Paths.h"
#include "kit/Routes.h"
#include "kit/browser/KemlinSimpleWebviewController.h"
#include "settings/DictSettings.h"
#include "share/KLSignControllerForQwoTavu.h"
#include "share/base/SharePicture.h"
#include "share/sharers/TencentWeixinSharer.h"
#include "standin/protocols/LoginService.h"
#include "ui/web/WebView.h"

#include <QClipboard>
#include <QGuiApplication>
#include <QMimeData>

using namespace person;
using standin::LoginService;
using standin::PeerService;

namespace {

using Peers = ShareTest;

TEST_F(Peers, ChatAppsGetTextsThroughTheFormAndPicturesAtOnceWithinTheirLimits)
{
    start();
    // The number is the most bytes a picture may have for this app.
    for (const auto& [app, limit] : {std::pair(QString("微信"), 32'768), std::pair(QString("Brelo"), 65'536)}) {
        showMenu(linkItem());
        tap(app);
        const QString text = formText();
        EXPECT_TRUE(text.startsWith("A page: " + server.secureAddress() + "/s/"));
        tap("发送");
        answerAsPeer(Verdict::Agree);
        // The form closes after the answer, so waiting for that makes sure the exchange is
        // complete before arrivals are read.
        waitUntilGone("分享内容");
        EXPECT_EQ(arrivals().last().target, app);
        EXPECT_EQ(arrivals().last().text, text);

        ShareItem large = pictureItem();
        // Noise hardly compresses, so a picture of this size has to be shrunk to fit.
        large.image = noise(700);
        showMenu(large);
        tap(app + "朋友圈");
        // No form comes in between here: the picture goes to the peer right at the tap.
        answerAsPeer(Verdict::Agree);
        const Arrival arrived = arrivals().last();
        EXPECT_EQ(arrived.target, app + "朋友圈");
        EXPECT_EQ(arrived.text, "海\nSea");
        EXPECT_LE(arrived.picture.size(), limit);
        // Guards against shrinking too far. For 32,768 the result must be above 10,922 bytes, for
        // 65,536 above 21,845.
        EXPECT_GT(arrived.picture.size(), limit / 3);
    }
}

TEST_F(Peers, AnAnswerIsJudgedAndCountsOnce)
{
    start();
    for (const char* sharer : {"TencentWeixinSharer", "CorvaneBreloSharer", "TencentQQSharer"}) {
        for (const auto& [verdict, expected] :
             {std::pair(Verdict::Agree, Outcome::Finished), std::pair(Verdict::Cancel, Outcome::Cancelled),
              std::pair(Verdict::Fail, Outcome::Failed)}) {
            shareTo(sharer, pictureItem());
            // The link of this answer is kept, to be opened once more while the next share is
            // waiting.
            const QString link = answerAsPeer(verdict);
            EXPECT_EQ(outcome(), expected) << sharer;

            shareTo(sharer, pictureItem());
            ASSERT_TRUE(waitUntil([this] { return !desktop.opened.isEmpty(); }));
            // Forgets the link of the second share, which is left without an answer on purpose.
            desktop.opened.clear();
            // Links with this ending are the same for each answer, as the verdict is in the
            // clipboard record. Replaying one would prove nothing about an old answer.
            if (!link.endsWith("product=brelo"))
                app->open(link);
            EXPECT_TRUE(outcomes.isEmpty()) << sharer;
            // Ends the share that still waits and drops what it reports, so the next round starts
            // with an empty list.
            Sharer::cancelAll();
            outcomes.clear();
        }
    }
}

TEST_F(Peers, TheInstallationIsToldEverySchemeByWhichAPeerAnswersAndNothingThatIsNone)
{
    // Semicolons, spaces and asterisks cannot be part of a URL scheme. The id must be left out of
    // the list, while the other schemes stay.
    configuration["tencentWeixinAppId"] = "wz1; rm *";
    start();
    EXPECT_THAT(ShareTargets::returnSchemes(),
                testing::ElementsAre("sinaweibosso.1000000001", standin::SharingService::kBreloAppId,
                                     "tencent100000001", "kldictProapp"));
}

TEST_F(Peers, ALogoutLeavesNothingStored)
{
    // Uses the key under which the sharer stores its user, so the test can fill it without a
    // login.
    const Setting<QVariantMap> stored("kSharerTencentWeixinUserInfo");
    stored.set({{"name", "anna"}});
    TencentWeixinSharer().logout();
    // The entry has to be gone, not just emptied.
    EXPECT_FALSE(stored.isSet());
}

TEST_F(Peers, ARefusalEndsTheShareAsAFailureOrLeavesTheForm)
{
    start();
    // Stays set for the rest of the test, so no link can be handed over in any of the three
    // shares.
    desktop.refuses = true;
    shareTo("TencentQQSharer", textItem());
    waitFor("发送失败");
    tap("取消");
    // The message is shown first, and the share ends as a failure once it is dismissed.
    EXPECT_EQ(outcome(), Outcome::Failed);

    // With an empty text the complaint is about the parameters, not about the sending.
    shareTo("TencentQQSharer", textItem({}));
    waitFor("发送参数错误");
    tap("取消");
    EXPECT_EQ(outcome(), Outcome::Failed);

    shareTo("TencentWeixinSharer", textItem("mine"));
    tap("发送");
    waitFor("分享失败：无法交给微信");
    // This share goes through the form, so a refusal must keep the form open with the text still
    // in it.
    EXPECT_EQ(formText(), "mine");
}

TEST_F(Peers, BreloLeavesTheClipboardAloneUntilAShareAndThenKeepsItsText)
{
    QClipboard* clipboard = QGuiApplication::clipboard();
    auto* copied = new QMimeData;
    copied->setText("copied");
    copied->setHtml("<b>copied</b>");
    // The clipboard now owns the data. The pointer is kept just to tell below whether the same
    // object is still there.
    clipboard->setMimeData(copied);
    start();
    // A return link while no share is running must not touch the clipboard. Comparing the pointers
    // would show even a replacement with equal content.
    app->open(QString(standin::SharingService::kBreloAppId) + "://product=brelo");
    EXPECT_EQ(clipboard->mimeData(), copied);

    shareTo("CorvaneBreloSharer", pictureItem());
    ASSERT_TRUE(waitUntil([this] { return !desktop.opened.isEmpty(); }));
    // The record is put next to what the person had copied, so the text and its HTML form can
    // still be pasted while the peer is busy.
    EXPECT_EQ(clipboard->text(), "copied");
    EXPECT_EQ(clipboard->mimeData()->html(), "<b>copied</b>");
    // The peer keeps nothing but the record.
    answerAsPeer(Verdict::Agree);
    EXPECT_EQ(outcome(), Outcome::Finished);
    // The peer's answer has replaced the clipboard's content by now, so the text must have been
    // put back by the app.
    EXPECT_EQ(clipboard->text(), "copied");
    // The copied text must not travel inside the record, which is meant for the peer.
    EXPECT_FALSE(clipboard->mimeData()->data(PeerService::kRecordType).contains("copied"));
}

TEST_F(Peers, SinaIsAuthorisedByItsAppWhenThatIsThere)
{
    start();
    shareTo("SinaWeiboSharer", textItem());
    answerAsPeer(Verdict::Cancel);
    EXPECT_EQ(outcome(), Outcome::Cancelled);
    shareTo("SinaWeiboSharer", textItem());
    answerAsPeer(Verdict::Agree);
    // The peer's consent leads straight to the form; no consent page of the service comes in
    // between.
    tap("发送");
    EXPECT_EQ(outcome(), Outcome::Finished);
}

TEST_F(Peers, QQAndSinaLogInThroughTheirAppsButOnlyWhileTheScreenWaits)
{
    start();
    const auto& settings = DictSettings::sharedInstance();
    const auto openLogin = [this] { routes().logIn(*app->window().visibleScreen(), "登录后实现单词本数据多端同步"); };
    openLogin();
    tap("QQ");
    takePicture("login");
    answerAsPeer(Verdict::Cancel);
    // A cancelled login leaves the screen open, so the button can be tapped again.
    tap("QQ");
    tap("返回");
    waitForRest();
    // The answer comes after the screen was left, so it must not lead to a login request.
    answerAsPeer(Verdict::Agree);
    waitForRest();
    EXPECT_TRUE(server.requests("/login/").isEmpty());

    for (const auto& [button, account, from] : {std::tuple("QQ", LoginService::kQQAccount, "qq"),
                                                std::tuple("新浪微博", LoginService::kSinaAccount, "sina")}) {
        openLogin();
        // In the second round the account of the first has just logged out, and its name must not
        // be offered here either.
        EXPECT_EQ(waitFor("用户名")->accessibleValue(), "") << "an account that has no password here";
        // Spoils one reply only. The first attempt ends in an error on the same screen, and the
        // second gets through.
        server.fail("/login/acc/login", standin::Fault::Nonsense, {.times = 1});
        tap(button);
        answerAsPeer(Verdict::Agree);
        waitFor("登录失败");
        tap(button);
        answerAsPeer(Verdict::Agree);
        waitUntilGone("注册账号");
        EXPECT_EQ(settings.authUserId(), account);
        EXPECT_TRUE(wasCounted("login_done", from));
        // The next round has to start without an account.
        AuthServer::sharedInstance().logout();
    }
}

TEST_F(Peers, MemvoGetsAPagesArticleAndShowsItsFavourites)
{
    // The word before the article and the relative addresses are there to be dealt with: the first
    // must be left out, the others completed.
    server.route("/news/page", [](const auto&) {
        return standin::Reply::html(
            "<title>标题</title><p>menu<div id=article><a href=next>文</a><img src=/p.png></div>");
    });
    start();
    browse(server.address() + "/news/page");
    tap("收藏到 Memvo");
    answerAsPeer(Verdict::Agree);
    // Addresses are resolved against the page: next becomes /news/next, as the page lies in /news,
    // while /p.png starts from the root.
    EXPECT_EQ(arrivals().last().text,
              QString("标题\n<a href=\"%1/news/next\">文</a><img src=\"%1/p.png\">").arg(server.address()));
    EXPECT_FALSE(sees("无法打开这个链接"));
    takePicture("browser");
    tap("返回");

    app->tabViewController().gotoTab(Tab::Settings);
    tap("我的笔记");
    EXPECT_THAT(desktop.opened, testing::ElementsAre("memvodictfav://view_favorite.kldict?scheme=kldictProapp"));
    // With just this scheme the app is installed but cannot show favourites, so a message appears
    // instead of a link being opened.
    desktop.schemes = {"kemlinnote"};
    tap("我的笔记");
    waitFor("Memvo 的版本太旧了");
    tap("确定");
    desktop.schemes.clear();
    // Leaving the tab and coming back makes it look again at what is installed; the row then
    // disappears.
    app->tabViewController().gotoTab(Tab::Dictionary);
    app->tabViewController().gotoTab(Tab::Settings);
    waitUntilGone("我的笔记");
}

TEST_F(Peers, OnlyThePartnersOwnAddressesAreSignedAndOnlyOnTheFirstDevice)
{
    namespace Signer = KLSignControllerForQwoTavu;
    // Holds Chinese characters, spaces and an ampersand, all of which have to survive being put
    // into an address.
    const QString name = "安娜 & co@example.org";
    // Has a query and a fragment already, so whatever is added must go between the two, as the
    // ending &sign=error#seats shows further down.
    const QString partner = server.secureAddress() + "/partner/tickets?city=1#seats";
    const auto signedForm = [](const QString& address) {
        return answerOf<QString>([&](auto done) { Signer::getLoginedUrl(Owner::app(), address, done); });
    };
    server.with<LoginService>([&](auto& service) { service.addAccount(name, "pw"); });
    start();
    // Nobody is logged in yet, so the address comes back as it was.
    EXPECT_EQ(signedForm(partner), partner);
    // The answer is an error or nothing, so false means that the login worked.
    ASSERT_FALSE(answerOf<std::optional<LoginError>>(
        [&](auto done) { AuthServer::sharedInstance().loginWithUserName(Owner::app(), name, "pw", done); }));

    // Near misses: the address that is not the secure one, a path that merely begins alike, and
    // two other places with the right path.
    for (const QString& other : {server.address() + "/partner/", server.secureAddress() + "/partners",
                                 QString("https://example.org/partner/"), QString("https://127.0.0.1/partner/")})
        EXPECT_EQ(signedForm(other), other);

    // Passes the query on, so the signature given to the first address also reaches the page
    // behind the redirect.
    server.route("/partner/moved", [](const standin::Request& request) {
        return standin::Reply::redirect("/partner/tickets?city=1&" + request.rawQuery + "#seats");
    });
    for (const QString& address : {partner, server.secureAddress() + "/partner/moved"}) {
        browse(address, "feed item");
        waitFor("你好，安娜 & co");
        EXPECT_TRUE(wasCounted("movie_click"));
        // The signature lets anybody in as this person.
        tap("分享");
        tap("QQ");
        answerAsPeer(Verdict::Agree);
        // The shared text ends with the plain address in both rounds, also where the page was
        // reached by the redirect.
        EXPECT_TRUE(arrivals().last().text.endsWith(partner)) << qPrintable(arrivals().last().text);
    }
    // The Chinese comma right after the address must not be taken as part of it, and a sign
    // parameter on a foreign host is left alone.
    EXPECT_EQ(Signer::withoutLogin("看" + partner + "，和 https://example.org/?sign=1"),
              "看" + partner + "，和 https://example.org/?sign=1");
    const QString loginPage = "https://example.org/login?next=";
    // Here the signed address is itself an encoded value in another address. The signature must be
    // cut out of the inner one without losing the lang parameter behind it.
    EXPECT_EQ(Signer::withoutLogin(loginPage + Percent::encode(signedForm(partner)) + "&lang=zh"),
              loginPage + Percent::encode(partner) + "&lang=zh");

    // Makes the stored device differ from this one. The address then carries an error in place of
    // a signature, and the event is counted.
    Files::write(Paths::applicationSupport("partner-device"), "another");
    EXPECT_TRUE(signedForm(partner).endsWith("&sign=error#seats"));
    EXPECT_TRUE(wasCounted("got_a_cheater"));
    server.with<LoginService>([](auto& service) { service.expireSessions(); });
    // With the session expired the result is the same as for a person who is not logged in.
    EXPECT_EQ(signedForm(partner), partner);
}

TEST_F(Peers, APictureThatNeverFitsGoesAtATenthAndTransparencyTurnsWhite)
{
    // A limit of one byte cannot be met, so shrinking has to stop somewhere: 100 by 50 ends at a
    // tenth, 10 by 5.
    QImage clear(100, 50, QImage::Format_ARGB32);
    clear.fill(Qt::transparent);
    const QImage sent =
        QImage::fromData(answerOf<QByteArray>([&](auto done) { SharePicture::shrink(Owner::app(), clear, 1, done); }));
    EXPECT_EQ(sent.size(), QSize(10, 5));
    // Qt's transparent colour is black with no opacity, so simply dropping the alpha would give a
    // gray of 0. Nearly white is enough to pass.
    EXPECT_GT(qGray(sent.pixel(0, 0)), 240);
}

} // namespace
