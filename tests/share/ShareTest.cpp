#include "ShareTest.h"

#include "core/Files.h"
#include "core/Json.h"
#include "core/Paths.h"
#include "kit/Routes.h"
#include "kit/browser/KemlinSimpleWebviewController.h"
#include "share/KLShareConfigurator.h"
#include "testapp/LoggedEvents.h"
#include "ui/controls/TextView.h"
#include "ui/web/WebView.h"

#include <QClipboard>
#include <QGuiApplication>
#include <QMimeData>
#include <QRandomGenerator>

using namespace person;
using standin::PeerService;
using standin::SharingService;

ShareTest::ShareTest()
    : configuration(server.with<SharingService>([](auto& service) { return service.configuration(); }))
{
    // So the events stay where they can be looked at.
    server.fail(kEventUploads, standin::Fault::Refusing);
}

void ShareTest::start()
{
    Files::write(KLShareConfigurator::path(), Json::write(configuration).toUtf8());
    launch();
}

void ShareTest::showMenu(const ShareItem& item)
{
    shareOrCopy(*app->window().visibleScreen(), item);
}

void ShareTest::shareTo(const QString& sharerName, const ShareItem& item)
{
    const auto sharer = ShareTargets::makeSharer(sharerName);
    sharer->shareDelegate = [this](const ShareOutcome& reported) { outcomes.append(reported); };
    sharer->start(item);
}

void ShareTest::consent(bool agree)
{
    const auto page = [] { return find<WebView>(); };
    ASSERT_TRUE(waitUntil([&] { return page() && page()->isLoaded() && page()->url().path().contains("auth"); }));
    waitForRest();
    page()->evaluate(page(), agree ? "document.forms[0][0].click()" : "document.forms[0][1].click()", {});
}

QString ShareTest::answerAsPeer(Verdict verdict)
{
    if (!waitUntil([this] { return !desktop.opened.isEmpty(); }))
        throw std::runtime_error("no peer app was opened");
    QClipboard* clipboard = QGuiApplication::clipboard();
    const PeerService::Handover given{desktop.opened.takeLast(),
                                      clipboard->mimeData() ? clipboard->mimeData()->data(PeerService::kRecordType)
                                                            : QByteArray()};
    const auto back = server.with<PeerService>([&](auto& peers) { return peers.answer(given, verdict); });
    if (!back.record.isEmpty()) {
        auto* content = new QMimeData;
        content->setData(PeerService::kRecordType, back.record);
        clipboard->setMimeData(content);
    }
    app->open(back.link);
    return back.link;
}

KemlinSimpleWebviewController* ShareTest::browse(const QString& address, const QString& infoId)
{
    const auto browser = makeScreen<KemlinSimpleWebviewController>();
    browser->setIndexItem(infoId);
    browser->openURL(address);
    app->tabViewController().gotoTab(Tab::Dictionary).push(browser);
    EXPECT_TRUE(waitUntil([&] { return browser->simpleWebview()->isLoaded(); }));
    return browser.get();
}

bool ShareTest::wasCounted(const QString& event, const QString& value)
{
    return std::ranges::any_of(logged(event), [&](const QJsonObject& each) {
        return value.isEmpty() || each.toVariantMap().values().contains(value);
    });
}

QList<ShareTest::Arrival> ShareTest::arrivals()
{
    return server.with<SharingService>([](auto& service) { return service.arrivals; });
}

ShareTest::Outcome ShareTest::outcome()
{
    if (!waitUntil([this] { return !outcomes.isEmpty(); }))
        throw std::runtime_error("the share never reported; showing: " + everythingSeen().join(", ").toStdString());
    waitForRest();
    EXPECT_EQ(outcomes.size(), 1);
    return std::exchange(outcomes, {}).first().kind;
}

QString ShareTest::formText()
{
    return waitFor("分享内容")->accessibleValue();
}

void ShareTest::rewriteForm(const QString& text)
{
    tap("分享内容");
    press(Qt::Key_A, Qt::ControlModifier);
    QGuiApplication::clipboard()->setText(text);
    press(Qt::Key_V, Qt::ControlModifier);
}

ShareItem ShareTest::textItem(const QString& text)
{
    return {.text = text, .typeName = "Kemlin翻译"};
}

ShareItem ShareTest::linkItem(const QString& url)
{
    return {.kind = ShareItem::Kind::Link, .title = "A page", .url = url, .typeName = "文章"};
}

ShareItem ShareTest::pictureItem()
{
    return {.kind = ShareItem::Kind::Image,
            .title = "Sea 海",
            .image = noise(320),
            .typeName = "每日1句",
            .cnTitle = "海",
            .enTitle = "Sea"};
}

QImage ShareTest::noise(int side)
{
    QImage picture(side, side, QImage::Format_RGB32);
    QRandomGenerator(1).fillRange(reinterpret_cast<quint32*>(picture.bits()), side * side);
    return picture;
}
