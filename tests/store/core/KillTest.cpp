/*
 * Kills a program that updates a book at one change to the disk after another, and checks that the
 * next run finishes the job. The fixture holds a test server, which publishes editions of one
 * book, and a temporary folder with the device directory that the program works on. The test saves
 * that directory after a normal first fetch and puts it back before each round, so every kill
 * meets the same starting state.
 */
#include "core/Files.h"
#include "samplebooks/SampleEpub.h"
#include "standin/protocols/StoreService.h"
#include "standin/shop/Stock.h"
#include "testsupport/TestServer.h"

#include <QProcess>
#include <QTemporaryDir>

#include <filesystem>

using namespace standin;
using testing::ContainsRegex;
using testing::IsEmpty;

namespace {

const QString kPackages = "/carvile/downloadlib";
/// Every step would take minutes.
constexpr int kStride = 4;

class KilledUpdate : public testing::Test {
protected:
    struct Run {
        bool succeeded;
        std::string output;
    };

    void publish(const QByteArray& text)
    {
        const QByteArray book = SampleEpub().chapter("one", "<p>" + text + "</p>").bytes();
        server.with<StoreService>([&](StoreService& shop) {
            if (!shop.item("book"))
                shop.add({.id = "book"});
            shop.publishNewVersion("book");
            // The lambda keeps its own copy of the book, because it is stored in the shop item and
            // outlives this call.
            shop.item("book")->pack = [book](const ShopItem&, bool) { return Stock::packageOfBook("book.epub", book); };
        });
    }

    /// Killed before that change to the disk, if it gets so far.
    Run fetch(int killAt = 0)
    {
        QProcessEnvironment environment = QProcessEnvironment::systemEnvironment();
        environment.insert("KEMLIN_SERVER", server.address());
        environment.insert("LD_PRELOAD", SABOTEUR);
        environment.insert("KILL_AT", QString::number(killAt));
        QProcess process;
        process.setProcessEnvironment(environment);
        process.start(FETCH_ITEM, {device, "book"});
        EXPECT_TRUE(process.waitForFinished(120'000));
        // The exit code means nothing after a crash, so the exit status has to be checked with it.
        return {process.exitStatus() == QProcess::NormalExit && process.exitCode() == 0,
                process.readAllStandardOutput().toStdString()};
    }

    static void copy(const QString& from, const QString& to)
    {
        // By default std::filesystem::copy fails on files that exist, and leftovers of the last
        // round would spoil the next.
        Files::remove(to);
        std::filesystem::copy(from.toStdString(), to.toStdString(), std::filesystem::copy_options::recursive);
    }

    TestServer server;
    const QTemporaryDir folder;
    // Derived from folder, so it must stay declared after it.
    const QString device = folder.filePath("device");
};

TEST_F(KilledUpdate, LeavesAWholeEditionAndGoesOnWhereverItWasStruck)
{
    publish("old edition");
    ASSERT_TRUE(fetch().succeeded);
    copy(device, folder.filePath("before"));
    publish("new edition");

    int goneOnWithoutTheServer = 0;
    // Steps go 1, 5, 9 and so on until a run succeeds, which means that its kill point lay beyond
    // the last change.
    for (int step = 1; !HasFailure(); step += kStride) {
        SCOPED_TRACE(step);
        copy(folder.filePath("before"), device);
        if (fetch(step).succeeded)
            break;
        // Taken after the killed run, so that only requests of the following run change the count.
        const qsizetype requests = server.requests(kPackages).size();
        const Run next = fetch();
        EXPECT_TRUE(next.succeeded);
        EXPECT_THAT(next.output, ContainsRegex("before: [^\n]*(old|new) edition[^\n]*\nafter: .*new edition"));
        EXPECT_THAT(QDir(device + "/Library/Caches/books").entryList(QDir::AllEntries | QDir::NoDotAndDotDot),
                    IsEmpty());
        goneOnWithoutTheServer +=
            next.output.find("old edition") != std::string::npos && server.requests(kPackages).size() == requests;
    }
    // This also fails if no kill takes effect: the first round would then leave the loop with the
    // count at 0.
    EXPECT_GT(goneOnWithoutTheServer, 3) << "a package that has arrived is not fetched again";
}

} // namespace
