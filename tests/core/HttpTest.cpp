/*
 * Checks the HTTP client against local servers that can be told to fail in chosen ways, then the
 * cookie jar and the rules for server addresses. The fixture turns the callbacks of Http::send()
 * and Http::download() into return values by waiting for the answer. A test sets a route or a
 * fault, sends, and compares the error, the status and the requests the server saw. Bare TCP
 * servers serve where the connection itself matters, such as slow reading or a missing handshake.
 * The questions throughout are whether a request may have arrived, and whether it may go out
 * again.
 */
#include "core/CookieJar.h"
#include "core/Files.h"
#include "core/Paths.h"
#include "core/Reachability.h"
#include "core/SerialQueue.h"
#include "settings/Servers.h"
#include "testsupport/FullDisk.h"
#include "testsupport/TestServer.h"

#include <QElapsedTimer>
#include <QRandomGenerator>
#include <QTcpServer>
#include <QTcpSocket>
#include <QTimer>

using namespace std::chrono_literals;
using Http::Error;
using standin::Fault;
using standin::Reply;

namespace {

// Every call gives different bytes, so a file pieced together from two versions cannot equal
// either of them.
QByteArray noise(qsizetype size)
{
    QByteArray bytes(size, 0);
    std::ranges::generate(bytes, [] { return char(QRandomGenerator::global()->generate()); });
    return bytes;
}

class HttpTest : public testing::Test {
protected:
    HttpTest()
    {
        // The prefix makes an empty body visible: a request that lost its form comes back as "got
        // ".
        server.route("/echo", [](const standin::Request& request) { return Reply{.body = "got " + request.body}; });
        serveFile();
    }

    void serveFile()
    {
        // The route keeps its own copy of the content, so a test that changes `content` has to
        // call this again.
        server.route("/file", [content = content](const auto& request) { return Reply::file(request, content); });
    }

    Http::Response send(const Http::Request& request)
    {
        return answerOf<Http::Response>([&](auto done) { Http::send(lifetime, request, done); });
    }

    Http::Response download()
    {
        return answerOf<Http::Response>([&](auto done) {
            const auto progress = [this](qint64 received, qint64 total) { lastProgress = {received, total}; };
            Http::download(lifetime, {server.url("/file")}, path, progress, done);
        });
    }

    // Leaves a partial file behind for the next download to continue. The fault is used up by this
    // one request.
    void breakOffDownload()
    {
        server.fail("/file", Fault::Broken, {.times = 1});
        EXPECT_EQ(download().error, Error::Connection);
        EXPECT_GT(Http::partialSize(path), 0);
    }

    TestServer server;
    QByteArray content = noise(600'000);
    const QString path = Paths::caches("downloads/file");
    std::pair<qint64, qint64> lastProgress;
    // Declared last and so destroyed first: what still runs for this owner ends while the server
    // and the members its callbacks write to exist.
    Lifetime lifetime;
};

TEST_F(HttpTest, CarriesFormsAndLargeBodiesUnharmed)
{
    // Holds characters with a meaning of their own in queries and forms: separators, the plus that
    // stands for a space, the percent sign and the hash.
    const QString awkward = "a&b=c +%20#中文\n";
    ASSERT_TRUE(send(Http::Request::form(server.url("/echo?q=" + Percent::encode(awkward)), {{"i", awkward}})).ok());
    EXPECT_EQ(server.requests().last().query("q"), awkward);
    EXPECT_EQ(server.requests().last().form("i"), awkward);

    EXPECT_TRUE(send({server.url("/echo"), content}).body == "got " + content);
    EXPECT_TRUE(send({server.secureAddress() + "/echo", content}).body == "got " + content);
}

TEST_F(HttpTest, TellsAnAnswerFromEachKindOfFailure)
{
    // A reply with an error status is still an answer, so its error is None and the status tells
    // the rest. Without an answer the status is 0.
    const std::tuple<Fault, Error, int> cases[] = {
        {Fault::ServerError, Error::None, 500},  {Fault::Refusing, Error::None, 403},
        {Fault::Empty, Error::None, 200},        {Fault::Broken, Error::Connection, 0},
        {Fault::Dropping, Error::Connection, 0}, {Fault::Hanging, Error::Timeout, 0},
    };
    for (const auto& [fault, error, status] : cases) {
        server.fail("/file", fault);
        // Just the hanging case has to run into its time-out, so the others get one they will not
        // reach.
        const auto response = send({.url = server.url("/file"), .timeout = fault == Fault::Hanging ? 100ms : 20s});
        EXPECT_EQ(response.error, error) << int(fault);
        EXPECT_EQ(response.status, status) << int(fault);
    }
    server.heal();
    EXPECT_EQ(send({.url = server.url("/file"), .maxBytes = 1000}).error, Error::TooLarge);
    EXPECT_EQ(send({QUrl()}).error, Error::NoServer);
    // Qt's network access would open local files by such an address, so the scheme has to be
    // refused beforehand.
    EXPECT_EQ(send({QUrl("file://localhost/etc/passwd")}).error, Error::NoServer);
    Reachability::force(Reachability::Status::None);
    EXPECT_EQ(send({server.url("/echo")}).error, Error::Offline);
}

TEST_F(HttpTest, WhatAServerMayHaveActedOnGoesOutOnce)
{
    server.fail("/echo", Fault::Unanswered);
    // Counts how often one request reaches a server that takes it and never answers.
    const auto arrivals = [&](const Http::Request& request) {
        server.forgetRequests();
        const auto response = send(request);
        EXPECT_EQ(response.error, Error::Connection);
        EXPECT_TRUE(response.mayHaveArrived);
        return server.requests().size();
    };
    for (const QString& address : {server.address(), server.secureAddress()}) {
        const QUrl url(address + "/echo?vote=1");
        EXPECT_EQ(arrivals({url, "small"}), 1);
        EXPECT_EQ(arrivals({url, content}), 1);
        EXPECT_EQ(arrivals({.url = url, .repeatable = false}), 1);
        // A plain GET may be repeated, so it is tried again. A body, or `repeatable = false`,
        // rules that out.
        EXPECT_GT(arrivals({url}), 1);
    }
    // Nothing listens on that port, so the connection is refused before any of the form is sent.
    EXPECT_FALSE(send({QUrl("http://127.0.0.1:1/"), "form"}).mayHaveArrived);
    server.route("/taken", [](const standin::Request&) { return standin::Reply::redirect("http://127.0.0.1:1/"); });
    // The first server had the form before it redirected, so the failure of the second connection
    // does not make the request unsent.
    EXPECT_TRUE(send({server.url("/taken"), "form"}).mayHaveArrived);
}

TEST_F(HttpTest, OnlyWhatCannotHaveArrivedCountsAsNotSent)
{
    // The system accepts connections for this server, but nobody answers the TLS greeting, so the
    // request itself is never sent.
    QTcpServer withoutHandshake;
    ASSERT_TRUE(withoutHandshake.listen(QHostAddress::LocalHost));
    server.fail("/silent", Fault::Hanging);
    server.route("/half", [](const auto&) { return Reply{.body = "done"}; });
    server.fail("/half", Fault::Broken);
    server.route("/taken", [](const auto&) { return Reply::redirect("http://127.0.0.1:1/"); });
    QStringList arrived;
    for (const QString& address : {server.address(), server.secureAddress()})
        arrived << address + "/silent" << address + "/half" << address + "/taken";
    // The last of these reaches the TLS server under a name its certificate does not cover, which
    // ends the handshake before the request.
    const QStringList lost{QString("https://127.0.0.1:%1/").arg(withoutHandshake.serverPort()), "http://127.0.0.1:1/",
                           QString(server.secureAddress()).replace("127.0.0.1", "localhost") + "/silent"};

    int answers = 0;
    for (const QString& address : arrived + lost) {
        for (const auto& body : {std::optional<QByteArray>(), std::optional<QByteArray>("form")}) {
            // The address is copied because the callback runs after the loop has moved on.
            const auto done = [&, address](const Http::Response& response) {
                ++answers;
                EXPECT_FALSE(response.answered()) << address;
                EXPECT_EQ(response.mayHaveArrived, arrived.contains(address)) << address;
            };
            // The requests go out together, 18 for nine addresses with and without a form, so that
            // their time-outs run side by side.
            Http::send(lifetime, {.url = address, .body = body, .timeout = 2s, .repeatable = false}, done);
        }
    }
    ASSERT_TRUE(waitUntil([&] { return answers == 2 * (arrived + lost).size(); }));
}

TEST_F(HttpTest, ATricklingReplyEndsWhileASlowDownloadGoesOn)
{
    // Never silent for as long as the time-out, but far longer in all.
    const Http::Request request{.url = server.url("/file"), .timeout = 2s};
    server.fail("/file", Fault::Trickling, {.delay = 12s});
    // Returns once the server has the request. The content is exchanged afterwards, and the
    // requests already there must keep the old one.
    const auto start = [&](const QString& name, std::optional<Error>& error) {
        const auto done = [&error](const Http::Response& response) { error = response.error; };
        const qsizetype count = server.requests().size();
        name.isEmpty() ? Http::send(lifetime, request, done) : Http::download(lifetime, request, path + name, {}, done);
        ASSERT_TRUE(server.waitForRequests("/file", count + 1));
    };
    std::optional<Error> bigFile, bigAnswer, drippingFile, drippingAnswer;
    start("big", bigFile);
    start({}, bigAnswer);
    // 2000 bytes over 12 seconds are about 170 a second, against 50,000 for the big file. A
    // download that slow is given up too.
    content = noise(2000);
    serveFile();
    start("dripping", drippingFile);
    start({}, drippingAnswer);

    ASSERT_TRUE(waitUntil([&] { return bigFile && bigAnswer && drippingFile && drippingAnswer; }));
    // Of the four, just the big download may outlast the time-out; an ordinary answer has to be
    // complete within it.
    EXPECT_EQ(bigFile, Error::None);
    EXPECT_THAT((std::array{bigAnswer, drippingFile, drippingAnswer}), testing::Each(Error::Timeout));
}

TEST_F(HttpTest, AnUploadMayTakeAnyTimeWhileItGetsOn)
{
    QTcpServer slow;
    ASSERT_TRUE(slow.listen(QHostAddress::LocalHost));
    QTimer reading;
    // So slow that the system needs longer than the time-out for what it still holds at the end.
    qint64 left = 12 << 20;
    QObject::connect(&slow, &QTcpServer::newConnection, [&] {
        constexpr int kAtOnce = 100'000;
        QTcpSocket* socket = slow.nextPendingConnection();
        // Without a limit the socket would take in whatever arrives, however seldom it is read,
        // and the sender would not be slowed down.
        socket->setReadBufferSize(kAtOnce);
        socket->setSocketOption(QTcpSocket::ReceiveBufferSizeSocketOption, kAtOnce);
        // The socket is the context of the connection, so the timer stops calling this once the
        // socket is gone.
        reading.callOnTimeout(socket, [socket, &left] {
            left -= socket->read(kAtOnce).size();
            if (left <= 0)
                socket->write("HTTP/1.1 200 OK\r\nContent-Length: 0\r\n\r\n");
        });
        reading.start(50);
    });
    const QUrl url(QString("http://127.0.0.1:%1/").arg(slow.serverPort()));
    QElapsedTimer time;
    time.start();
    EXPECT_EQ(send({.url = url, .body = QByteArray(left, 'x'), .timeout = 1s}).error, Error::None);
    EXPECT_GT(time.elapsed(), 4000) << "no longer than an answer may take";
}

TEST_F(HttpTest, OffersNoHttp2WhoseDeadConnectionsWouldBeKept)
{
    QTcpServer peer;
    ASSERT_TRUE(peer.listen(QHostAddress::LocalHost));
    // The peer never replies. The greeting it receives is all the test needs, and the end of the
    // fixture's lifetime ends the request.
    Http::get(lifetime, QUrl(QString("https://127.0.0.1:%1/").arg(peer.serverPort())), [](const auto&) {});
    ASSERT_TRUE(waitUntil([&] { return peer.hasPendingConnections(); }));
    QTcpSocket* socket = peer.nextPendingConnection();
    ASSERT_TRUE(waitUntil([&] { return socket->bytesAvailable() > 0; }));
    const QByteArray hello = socket->readAll();
    // A TLS handshake record starts with the bytes 0x16 and 0x03.
    EXPECT_TRUE(hello.startsWith("\x16\x03")) << "no TLS record";
    // The greeting lists protocols unencrypted, each after its length, so an offer of HTTP/2 would
    // show as a 2 followed by "h2".
    EXPECT_FALSE(hello.contains("\x02h2"));
}

TEST_F(HttpTest, OfTheConnectionsThatDiedInASleepOnlyOneCostsATimeOut)
{
    // Of six at once, none is answered before all have come, so that each has a connection of its own.
    constexpr int kAtOnce = 6;
    QTcpServer peer;
    ASSERT_TRUE(peer.listen(QHostAddress::LocalHost));
    QList<QTcpSocket*> waiting;
    QList<QTcpSocket*> dead;
    bool hasSlept = false;
    QObject::connect(&peer, &QTcpServer::newConnection, [&] {
        QTcpSocket* socket = peer.nextPendingConnection();
        QObject::connect(socket, &QTcpSocket::readyRead, [&, socket] {
            socket->readAll();
            // A dead connection takes the request and stays silent without closing, so the client
            // can notice only by waiting.
            if (dead.contains(socket))
                return;
            waiting << socket;
            // The first six are held until all have come. After the sleep a new connection is
            // answered at once.
            if (waiting.size() < kAtOnce && !hasSlept)
                return;
            // The list is emptied before the replies go out, so that later requests start a new
            // one.
            for (QTcpSocket* each : std::exchange(waiting, {}))
                each->write("HTTP/1.1 200 OK\r\nContent-Length: 0\r\n\r\n");
        });
    });
    const Http::Request request{.url = QUrl(QString("http://127.0.0.1:%1/").arg(peer.serverPort())), .timeout = 400ms};
    int answers = 0;
    for (int each = 0; each < kAtOnce; ++each)
        Http::send(lifetime, request, [&](const Http::Response& response) { answers += response.ok(); });
    ASSERT_TRUE(waitUntil([&] { return answers == kAtOnce; }));

    // The sockets are children of their server, so this finds the connections opened so far.
    dead = peer.findChildren<QTcpSocket*>();
    hasSlept = true;
    // One request pays with its time-out. The next two must go over new connections instead of
    // trying the other dead ones in turn.
    EXPECT_EQ(send(request).error, Error::Timeout);
    EXPECT_TRUE(send(request).ok());
    EXPECT_TRUE(send(request).ok());
}

TEST_F(HttpTest, SaysNothingToAPeerWhoseCertificateDoesNotFit)
{
    QUrl url(server.secureAddress() + "/echo");
    EXPECT_TRUE(send({url}).ok());
    server.forgetRequests();

    QUrl otherName = url;
    // The certificate is made out for the numeric address, so the same server under this name does
    // not fit.
    otherName.setHost("localhost");
    EXPECT_EQ(send({otherName}).error, Error::Certificate);
    // Takes away the extra trusted certificate. The address that worked a moment ago must now
    // fail, even if a connection to it was kept.
    Http::trustAlso({});
    EXPECT_EQ(send({url}).error, Error::Certificate);
    // Both refusals have to come before any request is sent.
    EXPECT_TRUE(server.requests().isEmpty());
}

TEST_F(HttpTest, RedirectsCarryNoCredentialsElsewhereAndNeverLeaveTls)
{
    // A second server on another port, which counts as elsewhere.
    const standin::StandIn stranger;
    server.route("/away", [&](const auto&) { return Reply::redirect(stranger.address() + "/landed"); });

    // The redirect is not followed when a header of the caller's own would go along, nor from
    // HTTPS to plain HTTP.
    EXPECT_FALSE(send({.url = server.url("/away"), .headers = {{"DICT-PC", "secret"}}}).answered());
    EXPECT_FALSE(send({server.secureAddress() + "/away"}).answered());
    EXPECT_TRUE(stranger.requests().isEmpty());
    // Without such a header the redirect is followed. The 404 comes from the stranger, which has
    // no such page.
    EXPECT_EQ(send({server.url("/away")}).status, 404);
    EXPECT_EQ(stranger.requests().size(), 1);
}

TEST_F(HttpTest, RedirectsEndAndKeepTheRulesOfMethodsAndCookies)
{
    // The status comes from the query, so one route serves both kinds of redirect. The relative
    // "echo" leads to /echo.
    server.route("/hop", [](const standin::Request& request) {
        return Reply{.status = request.query("status").toInt(),
                     .body = "moved",
                     .headers = {{"Location", "echo"}, {"Set-Cookie", "hop=1"}}};
    });
    // A 307 repeats the method and the body, while the 302 below turns the request into a GET
    // without a body. The cookie set on the way already goes to the next hop.
    EXPECT_EQ(send({server.url("/hop?status=307"), "form"}).body, "got form");
    EXPECT_EQ(server.requests().last().header("Cookie"), "hop=1");
    EXPECT_EQ(send({.url = server.url("/hop?status=302"), .body = "form", .cookies = false}).body, "got ");
    EXPECT_EQ(server.requests().last().header("Cookie"), "");

    server.route("/circle", [](const auto&) { return Reply::redirect("/circle"); });
    // A redirect to itself has to end in an error instead of going round for ever.
    EXPECT_EQ(send({server.url("/circle")}).error, Error::Connection);
}

TEST_F(HttpTest, HugeCookiesCannotSpoilLaterRequests)
{
    server.route("/set", [](const auto&) {
        Reply reply{.headers = {{"Set-Cookie", "huge=" + QByteArray(5000, 'x')}}};
        // Ten cookies of 3000 bytes come to 30,000, and no more than two of them fit under the
        // 8000 checked below. The small one is set last and must still be sent.
        for (int number = 0; number < 10; ++number)
            reply.headers.append({"Set-Cookie", "big" + QByteArray::number(number) + '=' + QByteArray(3000, 'x')});
        reply.headers.emplace_back("Set-Cookie", "session=1");
        return reply;
    });
    send({server.url("/set")});
    send({server.url("/echo")});
    EXPECT_LT(server.requests().last().header("Cookie").size(), 8000);
    EXPECT_EQ(server.requests().last().cookie("session"), "1");
}

TEST_F(HttpTest, AnEndedOwnerGetsNoAnswerAndABlockedWorkerIsFreed)
{
    // The server keeps these requests back until release(), so whatever ends them earlier is the
    // client's doing.
    server.fail("/echo", Fault::Held);
    Lifetime screen;
    Http::get(screen, server.url("/echo"), [](const auto&) { ADD_FAILURE() << "a late answer"; });
    SerialQueue worker("worker");
    QList<Error> errors;
    const auto block = [&](Owner owner) {
        worker.run(
            lifetime,
            [url = server.url("/echo"), owner] {
                return Http::sendBlocking({.url = url, .timeout = 60s}, owner).error;
            },
            [&](Error error) { errors.append(error); });
    };
    // The worker runs one job at a time, so the second waits for the first. The two requests
    // awaited below are the get() and the first job.
    block(screen);
    block(Owner::app());
    ASSERT_TRUE(server.waitForRequests("/echo", 2));

    // Ends the first job as well as the get(). The third request to arrive shows that the worker
    // is free again.
    screen.endLifetime();
    ASSERT_TRUE(server.waitForRequests("/echo", 3));
    Http::shutDown();
    // The answers can come now, and neither the ended screen nor the cancelled jobs may receive
    // them.
    server.release();
    ASSERT_TRUE(waitUntil([&] { return errors.size() == 2; }));
    EXPECT_THAT(errors, testing::Each(Error::Cancelled));
}

TEST_F(HttpTest, ABrokenDownloadGoesOnWhereItStopped)
{
    // The old file must stay readable until the new one is complete.
    Files::write(path, "the former version");
    breakOffDownload();
    EXPECT_EQ(Files::read(path), "the former version");
    const qint64 kept = Http::partialSize(path);

    // The text of an error reply must not be added to the partial file, nor cost the bytes already
    // there.
    server.fail("/file", Fault::ServerError, {.times = 1});
    EXPECT_FALSE(download().ok());
    EXPECT_EQ(Http::partialSize(path), kept);

    // 206 means that the server sent just the part asked for, from the first byte not yet kept.
    EXPECT_EQ(download().status, 206);
    EXPECT_EQ(server.requests().last().header("Range"), "bytes=" + QByteArray::number(kept) + '-');
    EXPECT_TRUE(Files::read(path) == content);
    // Progress counts the whole file, including what an earlier attempt had fetched.
    EXPECT_EQ(lastProgress, std::pair(qint64(content.size()), qint64(content.size())));
    EXPECT_EQ(QFileInfo(path).dir().entryList(QDir::Files), QStringList{"file"});
}

TEST_F(HttpTest, ADownloadNeverJoinsPiecesThatDoNotBelongTogether)
{
    breakOffDownload();
    // The file changes on the server between the attempts, so the kept beginning no longer fits
    // the rest.
    content = noise(700'000);
    serveFile();
    EXPECT_TRUE(download().ok());
    EXPECT_TRUE(Files::read(path) == content);

    // This leftover is longer than the file itself, so there is nothing to continue from and the
    // download must start anew.
    Files::write(path + ".part", noise(800'000));
    EXPECT_TRUE(download().ok());
    EXPECT_TRUE(Files::read(path) == content);
}

TEST_F(HttpTest, ADownloadOntoAFullDiskFailsAndCanBeFinishedLater)
{
    {
        // Room for 100,000 of the 600,000 bytes. It returns at the end of the block, before the
        // second attempt.
        const FullDisk full(100'000);
        EXPECT_EQ(download().error, Error::CannotWrite);
    }
    EXPECT_FALSE(QFileInfo::exists(path));
    EXPECT_TRUE(download().ok());
    EXPECT_TRUE(Files::read(path) == content);
}

TEST_F(HttpTest, CookiesTravelBackAndTheLastingOnesOutliveTheRun)
{
    QStringList changes;
    // Records additions and removals in order, to compare with the list below.
    CookieJar::shared().observe(lifetime, [&](const QNetworkCookie& cookie, CookieJar::Change change) {
        changes.append((change == CookieJar::Change::Added ? '+' : '-') + cookie.name());
    });
    server.route("/set", [](const auto&) {
        return Reply{.headers = {{"Set-Cookie", "lasting=1; Max-Age=1000; Path=/"},
                                 {"Set-Cookie", "session=2; Path=/"},
                                 {"Set-Cookie", "foreign=3; Domain=example.org"}}};
    });
    // With cookies turned off those in a reply are not stored, just as the request below carries
    // none.
    send({.url = server.url("/set"), .cookies = false});
    EXPECT_TRUE(CookieJar::shared().all().isEmpty());

    send({server.url("/set")});
    send({server.url("/echo")});
    EXPECT_EQ(server.requests().last().header("Cookie"), "lasting=1; session=2");
    send({.url = server.url("/echo"), .cookies = false});
    EXPECT_EQ(server.requests().last().header("Cookie"), "");

    const QNetworkCookie session = CookieJar::shared().all().last();
    // Inserting what is already there and removing what is gone change nothing, so neither is
    // reported.
    CookieJar::shared().insert(session);
    CookieJar::shared().remove(session);
    CookieJar::shared().remove(session);
    settle();
    EXPECT_EQ(changes, QStringList({"+lasting", "+session", "-session"}));

    const QString file = Paths::library("cookies.txt");
    EXPECT_FALSE(QFile::permissions(file) & (QFile::ReadGroup | QFile::ReadOther));
    // A second jar on the same file sees what the next run would find.
    const auto restored = CookieJar(file).cookiesFor(server.url("/"));
    ASSERT_EQ(restored.size(), 1);
    EXPECT_EQ(restored.first().name(), "lasting");
}

TEST(Servers, AreHttpsUnlessToldOtherwiseAndTheLoginAlwaysIs)
{
    // Has to come before any address is set: the store has none of its own and uses the
    // dictionary's once there is one.
    EXPECT_TRUE(Servers::url(Server::Store, "/api").isEmpty());
    // Refused are other schemes, text that is no address, and addresses with a user name or a
    // query.
    for (const char* bad : {"ftp://example.org", "file:///etc", "two words", "https://user@example.org", "a.org/?x"})
        EXPECT_FALSE(Servers::setAddress(Server::Dictionary, bad)) << bad;

    // Spaces and the last slash are dropped and https is put in front.
    Servers::setAddress(Server::Dictionary, " dict.example.org/ ");
    EXPECT_EQ(Servers::url(Server::Store, "/api?t=json"), QUrl("https://dict.example.org/api?t=json"));
    // The port is the default one for https, so it is the same server. A different scheme, or a
    // longer host that merely begins alike, is not.
    EXPECT_TRUE(Servers::isOwn(QUrl("https://dict.example.org:443/page")));
    for (const char* foreign : {"http://dict.example.org/", "https://dict.example.org.evil.org/", "about:blank"})
        EXPECT_FALSE(Servers::isOwn(QUrl(foreign))) << foreign;

    // The environment overrides the address set above. Its plain http is kept for the dictionary
    // but raised to https for the login.
    qputenv("KEMLIN_SERVER", "http://other.example.org");
    EXPECT_EQ(Servers::address(Server::Dictionary), "http://other.example.org");
    EXPECT_EQ(Servers::address(Server::Login), "https://other.example.org");
}

} // namespace
