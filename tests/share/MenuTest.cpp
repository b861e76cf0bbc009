#include "ShareTest.h"

#include "core/Files.h"
#include "core/Paths.h"
#include "home/DailySentenseViewController.h"
#include "kit/browser/KemlinSimpleWebviewController.h"
#include "settings/DictSettings.h"
#include "testui/SystemOpener.h"
#include "testui/WindowTest.h"
#include "ui/controls/RemoteImageView.h"
#include "ui/web/WebView.h"

#include <QClipboard>
#include <QGuiApplication>

using namespace person;
using testing::ElementsAre;
using Menu = ShareItem::Menu;

namespace {

using MenuTest = ShareTest;

// Asks the list of targets directly, without opening a menu. The order of the titles counts too,
// as the callers compare with ElementsAre.
QStringList titlesOf(Menu menu)
{
    QStringList titles;
    for (const KLShareMenuItem& entry : ShareTargets::itemsOf(menu))
        titles.append(entry.title);
    return titles;
}

TEST_F(MenuTest, OffersWhatHasItsKeyAndItsApp)
{
    // Removed before start(), so the target that needs this key is missing from the lists below.
    configuration.remove("renrenConsumerSecret");
    start();
    EXPECT_THAT(titlesOf(Menu::WebPage), ElementsAre("Brelo", "Brelo朋友圈", "微信", "微信朋友圈", "新浪微博",
                                                     "Corvane微博", "腾讯微博", "QQ", "Memvo", "Safari"));
    EXPECT_THAT(titlesOf(Menu::BootAd), ElementsAre("Brelo", "Brelo朋友圈", "微信", "微信朋友圈", "新浪微博", "QQ"));

    // Installed, but too old to take messages.
    desktop.schemes = {"brelo", "weixin", "mobileqq"};
    EXPECT_THAT(titlesOf(Menu::Plain), ElementsAre("新浪微博", "Corvane微博", "腾讯微博", "Memvo"));
    ShareItem item = pictureItem();
    // Of the six entries this menu had above, just 新浪微博 is also among those still offered, so the
    // panel is expected at its height for a single entry.
    item.menu = Menu::BootAd;
    showMenu(item);
    EXPECT_EQ(waitFor("分享到")->height(), 178);
}

TEST_F(MenuTest, WithoutATargetTheTextIsCopiedButNeverForAScript)
{
    // Replaces the whole configuration. The one target left has its key but, with no scheme
    // installed, not its app, so nothing can be offered.
    configuration = {{"tencentWeixinAppId", "wz1"}};
    desktop.schemes.clear();
    start();
    ShareItem item = linkItem("https://example.org/");
    item.menu = Menu::WebPage;
    // A page's script could otherwise overwrite the clipboard without being asked, so in this case
    // it must stay empty.
    item.copiesWithoutTarget = false;
    showMenu(item);
    EXPECT_EQ(QGuiApplication::clipboard()->text(), "");
    item.copiesWithoutTarget = true;
    showMenu(item);
    EXPECT_EQ(QGuiApplication::clipboard()->text(), "A page\nhttps://example.org/");
}

TEST_F(MenuTest, ClosesInEveryWayAndStartsNothing)
{
    start();
    // The cancel button, the Escape key and a tap at a point above the panel.
    const std::function<void()> ways[] = {[] { tap("取消"); }, [] { press(Qt::Key_Escape); }, [] { tapAt({160, 60}); }};
    for (const auto& close : ways) {
        showMenu(textItem());
        // Asking again while the menu is open must not stack a second one, which the count below
        // checks after the movement has ended.
        showMenu(textItem());
        waitForRest();
        EXPECT_EQ(findAll("分享到").size(), 1);
        close();
        // The next round counts menus again, so this one has to be gone first.
        waitUntilGone("分享到");
    }
    EXPECT_FALSE(DictSettings::sharedInstance().isSharing());
}

TEST_F(MenuTest, TheSecondHalfOfADoubleClickPressesNothing)
{
    start();
    showMenu(textItem());
    // The panel is found by position: the last child of what was added last to the alerts layer. A
    // view added after it would break this lookup.
    View* panel = app->window().layer(Window::Layer::Alerts)->subviews().last()->subviews().last();
    // As it is near the end of its rise.
    panel->setOrigin({0, Metric::screenHeight - panel->height()});
    // The place of the QQ button once the panel is up. It is a fixed point of the layout and has
    // to move along with it.
    const QPointF qq(40, 440);
    EXPECT_FALSE(app->window().rootView()->hitTest(qq)->takesTaps());
    // A tap outside would close a menu at rest. While the panel is still rising it must do
    // nothing, so the button can be seen afterwards.
    tapAt({160, 60});
    waitForRest();
    ASSERT_TRUE(sees("QQ"));

    // Two clicks in a row on the button. The second must neither open the peer again nor reach the
    // screen below.
    tapAt(qq, 2);
    waitForRest();
    EXPECT_EQ(desktop.opened.size(), 1);
    EXPECT_TRUE(app->tabViewController().isAtRest());
}

TEST_F(MenuTest, APressIsCountedAndToldAndPausesTheClipboardLookupUntilTheShareEnds)
{
    const auto& isSharing = DictSettings::sharedInstance().isSharing;
    // Set before start(), like a flag left over from an earlier run. Starting has to clear it, or
    // the clipboard lookup would stay paused.
    isSharing.set(true);
    start();
    EXPECT_FALSE(isSharing());
    // An app that was shared to may never answer, but the person comes back.
    isSharing.set(true);
    QWindow other;
    activate(other);
    // The app must really have lost its focus first, otherwise coming back would be no change and
    // would clear nothing.
    ASSERT_TRUE(waitUntil([this] { return !app->isActive(); }));
    activate(app->window());
    EXPECT_TRUE(waitUntil([&] { return !isSharing(); }));

    struct : KLShareMenuDelegate {
        void menuDidSelectedWithSharer(const QString& name) override { chosen = name; }
        QString chosen;
    } delegate;
    ShareItem item = textItem();
    item.delegate = &delegate;
    showMenu(item);
    tap("Corvane微博");
    // The delegate hears of the choice at the tap, before any consent or sending.
    EXPECT_EQ(delegate.chosen, "CorvaneWeiboSharer");
    consent();
    waitFor("分享内容");
    // The pause covers the whole time the form is open and ends with the success message, not with
    // the tap on the target.
    EXPECT_TRUE(isSharing());
    tap("发送");
    waitFor("分享成功");
    EXPECT_FALSE(isSharing());
    EXPECT_TRUE(wasCounted("index_unknown_share", "corvaneweibo"));
}

TEST_F(MenuTest, TheDailySentenceGoesOutWithItsPicture)
{
    start();
    const IndexDataItem daily{.date = "2024-03-09",
                              .en_desc = "The sea is calm tonight.",
                              .cn_desc = "今夜海面平静。",
                              .img_url = "packaged:home/sea.png"};
    app->tabViewController().gotoTab(Tab::Dictionary).push(makeScreen<DailySentenseViewController>(daily));
    // Until the screen has slid in, the picture in sight is the home screen's.
    waitForRest();
    // There may be no picture view yet, so its presence is checked before it is asked whether it
    // has loaded.
    ASSERT_TRUE(waitUntil([] { return find<RemoteImageView>() && find<RemoteImageView>()->hasLoaded(); }));
    tap("分享");
    waitForRest();
    takePicture("share-menu");
    tap("腾讯微博");
    consent();
    EXPECT_EQ(formText(), "#每日1句# The sea is calm tonight. 今夜海面平静。 @Kemlin词典");
    waitForRest();
    takePicture("share-form");
    tap("发送");
    waitFor("分享成功");
    ASSERT_EQ(arrivals().size(), 1);
    // Decoding the upload shows that a real picture arrived and not merely some bytes.
    EXPECT_FALSE(QImage::fromData(arrivals()[0].picture).isNull());
    EXPECT_TRUE(wasCounted("index_daily_share", "tencentweibo"));
}

TEST_F(MenuTest, TheBrowserSharesItsPageAndWhatAPageAsksFor)
{
    // The link's inner addresses are percent-encoded so that they stay whole as values of url and
    // image.
    server.route("/page", [](const auto&) {
        return standin::Reply::html(
            "<title>A page</title><a href='kldict://share?content=Look&topic=T&"
            "url=https%3A%2F%2Fexample.org%2F&image=https%3A%2F%2Fexample.org%2Fp.png'>share</a>");
    });
    start();
    WebView* page = browse(server.address() + "/page")->simpleWebview();
    tap("分享");
    EXPECT_EQ(waitFor("分享到")->height(), 388);
    // Created before the tap, so that it is in place to note the link which the button sends out.
    const SystemOpener system;
    tap("Safari");
    EXPECT_THAT(system.opened(), ElementsAre(server.address() + "/page"));
    tap("分享");
    tap("QQ");
    answerAsPeer(Verdict::Agree);

    // Clicks the link by script, so the request comes from the page and not from the app's own
    // share button.
    page->evaluate(page, "document.links[0].click()", {});
    waitFor("分享到");
    tap("QQ");
    answerAsPeer(Verdict::Agree);
    ASSERT_EQ(arrivals().size(), 2);
    // The app's own button shares title and address on one line. The page's link gives its
    // content, url and image on a line each, and the topic does not appear.
    EXPECT_EQ(arrivals()[0].text, "A page: " + server.address() + "/page");
    EXPECT_EQ(arrivals()[1].text, "Look\nhttps://example.org/\nhttps://example.org/p.png");
}

TEST_F(MenuTest, TheDesktopsTablesSayWhichPeersAreInstalledAndOnlyTheirLinksAreOpened)
{
    PeerApps::replace(nullptr);
    const QString folder = Paths::temporary("desktop");
    // All four variables point to the test's folder, otherwise the associations of the machine
    // running the test would leak in.
    for (const char* name : {"XDG_DATA_HOME", "XDG_DATA_DIRS", "XDG_CONFIG_HOME", "XDG_CONFIG_DIRS"})
        qputenv(name, folder.toUtf8());
    // The folder comes first in the path, so its xdg-open is found before the system's.
    qputenv("PATH", folder.toUtf8() + ':' + qgetenv("PATH"));
    // The script adds its first argument to a log named after itself, which the end of the test
    // reads.
    Files::write(folder + "/xdg-open", "#!/bin/sh\nprintf '%s\\n' \"$1\" >> \"$0.log\"\n");
    QFile::setPermissions(folder + "/xdg-open", QFile::ReadOwner | QFile::ExeOwner);
    Files::write(folder + "/applications/peer.desktop", "[Desktop Entry]\n");
    // There is no gone.desktop, so brelo has to fall through to its second handler and weixin ends
    // up with none. The ssh entry has a handler that exists.
    Files::write(folder + "/applications/mimeinfo.cache",
                 "[MIME Cache]\nx-scheme-handler/brelo=gone.desktop;peer.desktop;\n"
                 "x-scheme-handler/weixin=gone.desktop;\n"
                 "x-scheme-handler/ssh=peer.desktop;\n");
    // A default alone is enough for kemlinnote, while an association that was removed does not
    // count for mobileqq.
    Files::write(folder + "/mimeapps.list", "[Default Applications]\nx-scheme-handler/kemlinnote=peer.desktop\n"
                                            "[Removed Associations]\nx-scheme-handler/mobileqq=peer.desktop\n");

    EXPECT_TRUE(PeerApps::canOpen("brelo"));
    EXPECT_TRUE(PeerApps::canOpen("kemlinnote"));
    for (const char* scheme : {"weixin", "mobileqq", "breloopenapi"})
        EXPECT_FALSE(PeerApps::canOpen(scheme)) << scheme;
    // Something could open this link, but it is not the scheme of a peer app, so it is refused all
    // the same.
    EXPECT_FALSE(PeerApps::openURL("ssh://example.org"));
    EXPECT_FALSE(PeerApps::openURL("weixin://"));
    // Longer than the system lets an argument be.
    EXPECT_FALSE(PeerApps::openURL("brelo://" + QString(4'000'000, 'x')));
    EXPECT_TRUE(PeerApps::openURL("brelo://product=brelo"));
    // The script runs on its own, so its log may appear later. The exact comparison also shows
    // that none of the refused links reached it.
    EXPECT_TRUE(waitUntil([&] { return Files::read(folder + "/xdg-open.log") == "brelo://product=brelo\n"; }));
}

} // namespace
