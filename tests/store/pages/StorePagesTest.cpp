#include "StorePagesTest.h"

#include "auth/AuthServer.h"
#include "core/Json.h"
#include "kit/Routes.h"
#include "standin/protocols/LoginService.h"
#include "store/parts/StoreItem.h"
#include "storecore/database/BookRecords.h"
#include "storecore/download/BSDownloader.h"
#include "storecore/protocol/StoreClient.h"
#include "ui/controls/RemoteImageView.h"
#include "ui/web/WebView.h"

using namespace person;

void StorePagesTest::SetUp()
{
    launch();
    routes().openBook = [this](ViewController&, const QString& id) { opened.append(id); };
}

void StorePagesTest::back()
{
    tap("返回");
    waitForRest();
}

void StorePagesTest::openItem(const QString& id)
{
    const auto reply = answerOf<StoreReply>(
        [&](auto done) { StoreClient::call(Owner::app(), BSRequestMethodFactory::requestMethodOfLibrary(id), done); });
    openStoreItem(top(), BSMsgLibInfo(reply.value));
    waitForRest();
}

void StorePagesTest::logIn()
{
    server.with<standin::LoginService>([](auto& service) { service.addAccount(kAccount, "secret"); });
    ASSERT_FALSE(answerOf<std::optional<LoginError>>(
        [](auto done) { AuthServer::sharedInstance().loginWithUserName(Owner::app(), kAccount, "secret", done); }));
}

void StorePagesTest::scrollToEnd()
{
    press(Qt::Key_End);
    waitForRest();
}

QUrl StorePagesTest::waitForPayPage()
{
    EXPECT_TRUE(waitUntil([this] { return hasPayPage(); }));
    // The counter moves on with each call, so a second call takes the address after the first. If
    // the wait failed, `value` gives an empty URL instead of reading past the end.
    const QUrl handOver = browser_.opened().value(payPagesSeen_++);
    // The query stays encoded here, so that an & inside the value of `ru` is not taken for a
    // separator.
    return standin::Request{.rawQuery = handOver.query(QUrl::FullyEncoded)}.query("ru");
}

void StorePagesTest::submitPayPage(const QUrl& page, const Percent::Fields& form)
{
    const auto response =
        answerOf<Http::Response>([&](auto done) { Http::send(Owner::app(), Http::Request::form(page, form), done); });
    EXPECT_TRUE(app->handleOpenURL(QRegularExpression("kldict://[^\"]+").match(response.text()).captured()));
}

standin::StoreService& StorePagesTest::shop()
{
    return *server.with<standin::StoreService>([](auto& service) { return &service; });
}

QList<QJsonObject> StorePagesTest::callsOf(const QString& method) const
{
    QList<QJsonObject> calls;
    for (const standin::Request& request : server.requests(kApi)) {
        // `m` is a list of calls, each a pair of name and parameters, as in [["listlibs",
        // {"start": 20}]]. Only the first call of a request is looked at.
        if (const QJsonValue call = Json::parse(request.query("m").toUtf8())[0]; call[0] == method)
            calls.append(call[1].toObject());
    }
    return calls;
}

void StorePagesTest::answer(const QString& path, const QJsonValue& json)
{
    server.route(path, [json](const standin::Request&) { return standin::Reply::json(json); });
}

DownloadStatus StorePagesTest::statusOf(const QString& id)
{
    return BookRecords::downloadStatusOfBook(id).value_or(DownloadStatus::None);
}

bool StorePagesTest::reaches(const QString& id, DownloadStatus status)
{
    return waitUntil([&] {
        // The status alone is not enough, as the downloader may still hold the job. Only for
        // Downloading is a job expected.
        return statusOf(id) == status &&
               (status == DownloadStatus::Downloading || !BSDownloader::sharedInstance().downloadingJobWithLibID(id));
    });
}

void StorePagesTest::takeFinishedPicture(const QString& name)
{
    if (!qEnvironmentVariableIsSet("KEMLIN_PICTURES"))
        return;
    const auto isFinished = [](View* view) {
        const auto* picture = dynamic_cast<RemoteImageView*>(view);
        return !picture || picture->hasLoaded();
    };
    (void)waitUntil([&] { return std::ranges::all_of(showingViews(), isFinished); }, std::chrono::seconds(3));
    // Until then it may find the page of a screen that is being covered, which will not draw again.
    waitForRest();
    if (auto* page = find<WebView>())
        answerOf<bool>([page](auto done) { page->whenDrawn(Owner::app(), [done] { done(true); }); });
    waitForRest();
    takePicture(name);
}
