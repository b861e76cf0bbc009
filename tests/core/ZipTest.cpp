/*
 * Unpacks archives into the packs folder of a prepared directory and compares the files in and
 * around it with what should be there. The fixture writes the starting files, unpack() stores the
 * bytes as an archive and hands it to Zip, and tree() reads the result into a map. A refused
 * archive must leave that map equal to before.
 */
#include "core/Zip.h"

#include "core/Files.h"
#include "core/Paths.h"
#include "testsupport/FullDisk.h"
#include "testsupport/Waiting.h"

#include <QDirIterator>

using Zip::Result;
using Tree = std::map<QString, QByteArray>;

namespace {

class ZipTest : public testing::Test {
protected:
    ZipTest()
    {
        for (const auto& [name, content] : before)
            Files::write(root + '/' + name, content);
    }

    Result unpack(const QByteArray& bytes, Zip::Mode mode, const Zip::Limits& limits = {})
    {
        Files::write(archive, bytes);
        return Zip::unpack(archive, root + "/packs", mode, limits);
    }

    /// Everything around the folder too, where an escaping name or a leftover would show.
    Tree tree() const
    {
        Tree files;
        for (QDirIterator all(root, QDir::Files | QDir::Hidden | QDir::System, QDirIterator::Subdirectories);
             all.hasNext();) {
            const QString path = all.next();
            files[path.sliced(root.size() + 1)] = Files::read(path).value_or("unreadable");
        }
        return files;
    }

    const QString root = Paths::documents();
    // Lies outside root, or tree() would list the archive as well.
    const QString archive = Paths::temporary("archive.zip");
    const Tree before = {{"packs/a/data", "old"}, {"packs/b/data", "neighbour"}, {"settings", "mine"}};
};

TEST_F(ZipTest, MergingKeepsTheNeighboursAndReplacingKeepsNothing)
{
    // Backslashes in a name count as separators, so the last entry lands in packs/a/深处.
    const QByteArray bytes = Zip::pack({{"a/"}, {"a/data", "new"}, {"a\\深处\\.hidden", ""}});
    ASSERT_EQ(unpack(bytes, Zip::Mode::Merge), Result::Done);
    Tree expected = {
        {"packs/a/data", "new"}, {"packs/a/深处/.hidden", ""}, {"packs/b/data", "neighbour"}, {"settings", "mine"}};
    EXPECT_EQ(tree(), expected);

    ASSERT_EQ(unpack(bytes, Zip::Mode::Replace), Result::Done);
    expected.erase("packs/b/data");
    EXPECT_EQ(tree(), expected);
    EXPECT_EQ(Zip::read(archive, "a/data"), "new");
    // The three bytes of "new" exceed the limit of 2, and nothing comes back instead of a
    // shortened text.
    EXPECT_EQ(Zip::read(archive, "a/data", 2), std::nullopt);
}

TEST_F(ZipTest, ARefusedArchiveChangesNothing)
{
    const Zip::Entry harmless{"a/data", "new"};
    // Stored uncompressed, so its words stand in the archive's bytes and the altered case can swap
    // one for another of the same length, which upsets the checksum but moves no offset.
    const QByteArray whole = Zip::pack({harmless, {.name = "text", .content = "checked content", .compressed = false}});
    // Where the harmless entry comes first, an unpacker that writes as it reads would have changed
    // a/data before it met the bad one. The link leads from packs to root, so following it would
    // overwrite settings.
    const std::tuple<const char*, QByteArray, Result> cases[] = {
        {"climbing", Zip::pack({harmless, {"a/../../settings", "theirs"}}), Result::Unsafe},
        {"climbing with backslashes", Zip::pack({harmless, {"..\\settings", "theirs"}}), Result::Unsafe},
        {"absolute", Zip::pack({harmless, {root + "/settings", "theirs"}}), Result::Unsafe},
        {"link", Zip::pack({{.name = "up", .content = "..", .link = true}, {"up/settings", "theirs"}}), Result::Unsafe},
        {"bomb", Zip::pack({harmless, {"zeros", QByteArray(60 << 20, 0)}}), Result::TooLarge},
        {"cut off", whole.chopped(30), Result::Damaged},
        {"altered", QByteArray(whole).replace("checked", "changed"), Result::Damaged},
        {"no archive", "<html>502</html>", Result::Damaged},
    };
    for (const auto& [what, bytes, result] : cases) {
        for (const auto mode : {Zip::Mode::Replace, Zip::Mode::Merge}) {
            EXPECT_EQ(unpack(bytes, mode), result) << what;
            EXPECT_EQ(tree(), before) << what;
        }
    }
    EXPECT_EQ(unpack(whole, Zip::Mode::Replace, {.entries = 1}), Result::TooLarge);
    // A folder b already holds a neighbour's data, and merging may not put a file in its place.
    EXPECT_EQ(unpack(Zip::pack({harmless, {"b", "a file in a neighbour's place"}}), Zip::Mode::Merge),
              Result::CannotWrite);

    const QByteArray large = Zip::pack({harmless, {"large", QByteArray(100'000, 'x')}});
    // The large entry alone takes 100'000 bytes, more than the room given here.
    const FullDisk full(50'000);
    EXPECT_EQ(unpack(large, Zip::Mode::Replace), Result::CannotWrite);
    EXPECT_EQ(tree(), before);
}

} // namespace
