/*
 * Exercises OfflineDictStore without a screen, against a TestServer whose packs the tests rewrite.
 * The usual round is to change a pack, refresh the catalogue so that the store learns of it,
 * download, and read the outcome, where no value means installed. What was installed is then
 * checked through the shared manager and the files in its folder. Leaving out the refresh is
 * deliberate in places: the store then holds the server to an older promise.
 */
#include "core/Files.h"
#include "core/Zip.h"
#include "lookup/OfflineDictManager.h"
#include "offline/OfflineDictStore.h"
#include "standin/protocols/PackService.h"
#include "testsupport/FullDisk.h"
#include "testsupport/TestServer.h"

using namespace testing;
using standin::Fault;
using Pack = standin::PackService::Pack;
using State = OfflineDictStore::Download::State;

namespace {

const QString kEnglish = "kldict.pro.ee";
const QString kTranslation = "kldict.pro.trans.ce";

// Builds the two entries of one language pair, a listing and the model it describes. For "c2e" and
// "first" the listing c2e/c2e.ini ends in the line "c2e/model 5", five being the length of the
// model in bytes.
QList<Zip::Entry> pairFolder(const QString& pair, const QByteArray& model)
{
    const QByteArray listing = "[files]\n" + pair.toUtf8() + "/model " + QByteArray::number(model.size()) + '\n';
    return {{pair + '/' + pair + ".ini", listing}, {pair + "/model", model}};
}

class Store : public Test {
protected:
    void SetUp() override { refresh(); }

    // Waits for loading to end, well or badly, so a test that needs the new catalogue still has to
    // check what came of it.
    void refresh()
    {
        store->refreshCatalogue();
        ASSERT_TRUE(waitUntil([&] { return store->catalogueState() != OfflineDictStore::CatalogueState::Loading; }));
    }

    // Touches the server alone. The store goes on with the catalogue it has until refresh() is
    // called.
    void changePack(const QString& id, const std::function<void(Pack&)>& change)
    {
        server.with<standin::PackService>([&](auto& service) { change(service.pack(id)); });
    }

    // Replaces the whole list of packs, so the catalogue then offers nothing but this one.
    void offerTranslation(const QList<Zip::Entry>& entries)
    {
        server.with<standin::PackService>([&](auto& service) {
            service.packs() = {{.productId = kTranslation,
                                .name = "翻译包",
                                .file = "ce.zip",
                                .content = 3,
                                .bytes = Zip::pack(entries)}};
        });
        refresh();
    }

    /// Nothing when the pack was installed, else how its download ended.
    std::optional<State> outcome(const QString& id)
    {
        // An installed pack has no download left, which becomes an empty state and also ends the
        // wait below. An id whose download was not started looks the same, so outcome() means
        // something only after a download or a resume.
        const auto state = [&] {
            return store->downloadOf(id) ? std::optional(store->downloadOf(id)->state) : std::nullopt;
        };
        // ASSERT_TRUE cannot be used in a function that returns a value; after a timeout the
        // unfinished state is returned and fails the caller's comparison too.
        EXPECT_TRUE(waitUntil([&] { return state() != State::Running && state() != State::Installing; }));
        return state();
    }

    std::optional<State> download(const QString& id)
    {
        store->download(id);
        return outcome(id);
    }

    bool answers() { return manager.queryWord("run").contains("ee"); }

    // Lists what a finished or failed download left behind. downloads.xml is expected to stay
    // there and is not counted.
    QStringList leftovers()
    {
        settle();
        QStringList files = QDir(manager.folder() + "/Downloads").entryList(QDir::Files);
        files.removeOne("downloads.xml");
        return files;
    }

    // The server stands before the store so that it is running when the store is made and still
    // there when the store is destroyed.
    TestServer server;
    OfflineDictManager& manager = OfflineDictManager::sharedManager();
    std::unique_ptr<OfflineDictStore> store = std::make_unique<OfflineDictStore>();
};

} // namespace

TEST_F(Store, ABrokenDownloadGoesOnWhereItEndedEvenInTheNextRun)
{
    server.fail("/packs/", Fault::Broken);
    ASSERT_EQ(download(kEnglish), State::NetworkFailed);
    EXPECT_FALSE(answers());

    server.heal();
    // The old store is gone before the new one is made, as between two runs of the app, so the new
    // one can know of the download only from what was saved.
    store.reset();
    store = std::make_unique<OfflineDictStore>();
    // Read before the download goes on, because the entry disappears on success. With 500 bytes
    // received, the next request must ask for "bytes=500-".
    const qint64 received = store->downloadOf(kEnglish)->received;
    EXPECT_GT(received, 0);
    EXPECT_EQ(download(kEnglish), std::nullopt);
    EXPECT_EQ(server.requests("/packs/").last().header("Range"), "bytes=" + QByteArray::number(received) + '-');
    EXPECT_TRUE(answers());
    EXPECT_THAT(leftovers(), IsEmpty());
    ASSERT_TRUE(server.waitForRequests("/appapi/dbrec"));
    EXPECT_EQ(server.requests("/appapi/dbrec").first().query("id"), kEnglish);
}

TEST_F(Store, ComingBackResumesOnlyWhatLeavingPaused)
{
    const QString paused = "kldict.pro.syno";
    server.fail("/packs/", Fault::Hanging);
    store->download(kEnglish);
    store->download(paused);
    // Both transfers have to be under way first, or there would be nothing running to pause or
    // suspend.
    ASSERT_TRUE(server.waitForRequests("/packs/", 2));
    store->pause(paused);
    store->suspendAll();
    EXPECT_EQ(store->downloadOf(kEnglish)->state, State::Suspended);

    server.heal();
    store->resumeAll();
    EXPECT_EQ(outcome(kEnglish), std::nullopt);
    EXPECT_EQ(outcome(paused), State::Paused);
}

TEST_F(Store, AFailedUpdateLeavesTheInstalledVersionWorking)
{
    ASSERT_EQ(download(kEnglish), std::nullopt);
    QByteArray sound;
    changePack(kEnglish, [&](Pack& pack) {
        sound = pack.bytes;
        pack.version = 2;
    });
    refresh();
    ASSERT_TRUE(store->hasUpdates());

    // Not what the catalogue promised; longer than promised; as promised, but no dictionary.
    changePack(kEnglish, [](Pack& pack) { pack.bytes[pack.bytes.size() / 2] ^= 1; });
    // One flipped bit leaves the length as it was, so the length alone cannot give this pack away.
    EXPECT_EQ(download(kEnglish), State::Damaged);
    changePack(kEnglish, [](Pack& pack) { pack.bytes += pack.bytes; });
    EXPECT_EQ(download(kEnglish), State::Damaged);
    // Now the catalogue describes the doubled bytes, and the refusal has to come from the content
    // itself.
    refresh();
    EXPECT_EQ(download(kEnglish), State::Damaged);

    changePack(kEnglish, [&](Pack& pack) { pack.bytes = sound; });
    refresh();
    {
        // The block limits the full disk to this one download; the later update needs room again.
        const FullDisk full(100'000);
        EXPECT_EQ(download(kEnglish), State::DiskFull);
    }
    EXPECT_EQ(manager.record(kEnglish)->version, 1);
    EXPECT_TRUE(answers());

    // An update must bring version 2 without switching a disabled dictionary back on.
    manager.setState(kEnglish, OfflineDictRecord::State::Disabled);
    EXPECT_EQ(download(kEnglish), std::nullopt);
    EXPECT_EQ(manager.record(kEnglish)->version, 2);
    EXPECT_EQ(manager.record(kEnglish)->state, OfflineDictRecord::State::Disabled);
    EXPECT_FALSE(store->hasUpdates());
}

TEST_F(Store, AnUpdateThatTheListHasNoRoomForIsTakenBack)
{
    ASSERT_EQ(download(kEnglish), std::nullopt);
    QByteArray other;
    // The update borrows the bytes of another pack so that the new file differs from the installed
    // one. With equal bytes the comparison below could not tell a restored file from a replaced
    // one.
    changePack("kldict.pro.syno", [&](Pack& pack) { other = pack.bytes; });
    changePack(kEnglish, [&](Pack& pack) {
        pack.bytes = other;
        pack.version = 2;
    });
    refresh();
    const QString file = manager.pathOf(*manager.record(kEnglish));
    const auto installed = Files::read(file);

    // A folder in its place refuses the list and nothing else.
    const QString list = manager.folder() + "/offlinedict.xml";
    ASSERT_TRUE(Files::remove(list) && QDir().mkdir(list));
    // A list that cannot be written is reported as a full disk, whatever the cause.
    EXPECT_EQ(download(kEnglish), State::DiskFull);
    EXPECT_TRUE(Files::read(file) == installed);
    EXPECT_THAT(leftovers(), IsEmpty());
}

TEST_F(Store, AnOutdatedPackRestsUntilItIsUpdated)
{
    ASSERT_EQ(download(kEnglish), std::nullopt);
    // Version 1 is installed and the server now demands at least 3, so the refresh alone silences
    // the dictionary.
    changePack(kEnglish, [](Pack& pack) { pack.version = pack.minVersion = 3; });
    refresh();
    EXPECT_FALSE(answers());
    ASSERT_EQ(download(kEnglish), std::nullopt);
    EXPECT_TRUE(answers());
}

TEST_F(Store, TheCatalogueCannotNameFilesOfOthers)
{
    ASSERT_EQ(download(kEnglish), std::nullopt);
    server.with<standin::PackService>([](auto& service) {
        const Pack model = service.pack("kldict.pro.syno");
        service.packs().clear();
        for (const char* file : {"../../x.kld", "/tmp/x.kld", "offlinedict.xml", "", "ee.kld"}) {
            Pack& pack = service.packs().emplace_back(model);
            pack.productId = QString("bad.") + file;
            pack.file = file;
        }
    });
    refresh();
    ASSERT_EQ(store->catalogue().size(), 1);
    // "ee.kld" is a plain name and the one entry the catalogue keeps, but that file belongs to the
    // installed English pack, so its download is refused.
    EXPECT_EQ(download("bad.ee.kld"), State::Damaged);
    EXPECT_TRUE(manager.queryWord("run")["ee"].toObject().contains("word"));
}

TEST_F(Store, ATranslationPackReplacesItsOwnTwoPairsAndNothingElse)
{
    const auto modelOf = [](const QString& pair) { return Files::read(TransPack::dataDir() + '/' + pair + "/model"); };
    ASSERT_TRUE(Files::write(TransPack::dataDir() + "/j2c/model", "neighbour"));
    offerTranslation(pairFolder("c2e", "first") + pairFolder("e2c", "first") + pairFolder("j2c", "intruder"));
    ASSERT_EQ(download(kTranslation), std::nullopt);
    EXPECT_TRUE(TransPack::isUnpacked("ce"));
    EXPECT_TRUE(QFile::exists(TransPack::archivePath("ce")));
    EXPECT_EQ(manager.transDataInfo().size(), 1);

    const QList<Zip::Entry> second = pairFolder("c2e", "second") + pairFolder("e2c", "second");
    // The first pack lacks the model that its e2c listing names; the second is complete but has an
    // entry that climbs out of the folder. In both the c2e part is sound, so finding "first" there
    // afterwards shows that nothing is replaced until the whole pack has passed.
    for (const QList<Zip::Entry>& unsound : {second.first(3), second + QList<Zip::Entry>{{"../escaped", "x"}}}) {
        offerTranslation(unsound);
        EXPECT_EQ(download(kTranslation), State::Damaged);
        EXPECT_EQ(modelOf("c2e"), "first");
    }
    offerTranslation(second);
    ASSERT_EQ(download(kTranslation), std::nullopt);
    EXPECT_EQ(modelOf("e2c"), "second");

    const OfflineDictRecord installed = *manager.record(kTranslation);
    // The second removal finds nothing left and must still report success. The record is a copy
    // because the manager's own goes with the first.
    for (int press = 0; press < 2; ++press)
        EXPECT_TRUE(answerOf<bool>([&](auto done) { store->uninstall(Owner::app(), installed, done); }));
    EXPECT_THAT(QDir(TransPack::dataDir()).entryList(QDir::AllEntries | QDir::NoDotAndDotDot), ElementsAre("j2c"));
    EXPECT_EQ(modelOf("j2c"), "neighbour");
    EXPECT_FALSE(QFile::exists(TransPack::archivePath("ce")));
}
