/*
 * Pins down the helpers that build and read addresses, write machine ids, and sort the entries of
 * a list. They are plain functions, tested by exact results, so the expected strings also fix the
 * order of parameters, what is escaped and what is dropped. The one state they share here is the
 * address of the reading server: the picture test sets it before it asks for anything on that
 * server.
 */
#include "readerready/DEUtil.h"
#include "settings/Servers.h"
#include "testsupport/Waiting.h"
#include "util/DeviceInfo.h"

using namespace DEUtil;
using testing::ElementsAre;

TEST(ServiceUtil, ThereIsNoMachineIdButOneCanBeWritten)
{
    EXPECT_TRUE(getMidStr().isEmpty() && getXmidStr().isEmpty() && getMidInDecimal() == 0);
    const Mid mid{0x01, 0xAB, 0x00, 0xFF};
    // The bytes are read with the highest first: 0x01AB00FF is 1 * 16777216 + 171 * 65536 + 255 =
    // 27984127.
    EXPECT_EQ(getMidStr(mid), "01ab00ff");
    EXPECT_EQ(getMidInDecimal(mid), 27'984'127u);
    // The masked form is the number XORed with the last character of the device identifier,
    // repeated in each of its four bytes. XORing once more with the number leaves that mask.
    EXPECT_EQ(getXmidStr(mid).toUInt(nullptr, 16) ^ 27'984'127u,
              DeviceInfo::uniqueDeviceIdentifier().back().unicode() * 0x01010101u);
}

TEST(ServiceUtil, PicturesAreAskedForAtTheirSize)
{
    // A picture on a foreign host keeps its address, whatever the type.
    EXPECT_EQ(getPicServerUrl("http://else.example/a.png", 5), "http://else.example/a.png");
    ASSERT_TRUE(Servers::setAddress(Server::Reading, "read.example"));
    const QString own = "http://pic.read.example/a.png";
    // Size parameters already present are replaced or dropped, even when written in capitals.
    // Others stay as they are, a name without a value moves to the end, and the fragment remains
    // last.
    for (const auto& [given, type, wanted] : std::initializer_list<std::tuple<QString, int, QString>>{
             {"", 5, "?axis=2&param=200y280"},
             {"", 1, "?axis=2&param=160s189"},
             {"", 2, "?axis=2&param=64s64"},
             {"?a=b==", 2, "?a=b==&axis=2&param=64y64"},
             {"?axis=1", 7, "?param=106x0"},
             {"?flag&a=1&PARAM=9x9#top", 17, "?a=1&axis=2&param=120y120&flag#top"},
             {"", 21, "?axis=2&param=0s0"}})
        EXPECT_EQ(getBannerUrl(own + given, type, 3), own + wanted);

    // The host carries a letter and a digit that may differ, so they are cut off before the rest
    // is compared.
    const QRegularExpression shard(R"(^http://[a-c][1-8]\.img\.read\.example)");
    // The address inside the query is escaped: the blank becomes a plus and the percent sign %25.
    EXPECT_EQ(getPicServerUrl("a b%1", 10).remove(shard),
              "/image?w=640&h=88&cw=640&ch=88&gif=0&limit=0&cgra=TOP_CENTER&url=a+b%251&sbc=0&fill=0");
    EXPECT_EQ(getPicServerUrl("a", 3).remove(shard), "/image?w=320&gif=0&limit=0&cgra=TOP_CENTER&url=a");
    EXPECT_EQ(appendBase2RelativeUrl("a/b"), "read.example/a/b");
    EXPECT_EQ(appendBase2RelativeUrl(own), own);
}

TEST(ServiceUtil, QueriesAreMergedAndRead)
{
    // New parameters are trimmed and win over old ones in their place: x=1 becomes x=2. A name
    // alone gets an empty value, a value without a name is dropped, and %41 is not decoded.
    EXPECT_EQ(appendQuery2Url("http://u:p@h:81/a;b?x=1&t=%41==#f?g", QString(" x = 2&y&=z")),
              "http://u:p@h:81/a;b?x=2&t=%41==&y=#f?g");
    EXPECT_EQ(appendQuery2Url("http://h", QString()), "http://h");
    // The last a wins and stays encoded. The parts b and c=d=e are left out, as they are not one
    // name with one value.
    EXPECT_EQ(getUrlParams("http://h/?a=1&a=%32&b&c=d=e#f=g"), (QMap<QString, QString>{{"a", "%32"}}));
    EXPECT_TRUE(isLocalURL(localURLFromPath("a")));
    EXPECT_FALSE(isLocalURL("local://a"));
}

TEST(ServiceUtil, EntriesAreSortedAndTyped)
{
    const Column book{{.entryId = "book", .roskEntryStatus = {RoskEntryStatus::kBook}}, 0, true, BookFileType::Pdf};
    const Column news{{.entryId = "news"}, 0, false, BookFileType(9)};
    EXPECT_THAT(idsFromColumns(selectBookColumns({news, book}).first), ElementsAre("book"));
    EXPECT_THAT(idsFromColumns(selectServerColumns({news, book}).first), ElementsAre("news"));
    // Empty entries are places for the server's entries, filled in order. A place left over
    // disappears, and in the next line an entry left over goes to the end.
    EXPECT_THAT(idsFromColumns(insertServerColumns({news}, {book, {}, book, {}})), ElementsAre("book", "news", "book"));
    EXPECT_THAT(idsFromColumns(insertServerColumns({news, news}, {{}, book})), ElementsAre("news", "book", "news"));
    EXPECT_EQ(fileExtensionOfColumn(book), "pdf");
    EXPECT_EQ(fileExtensionOfColumn(news), "");
    // Capitals do not matter and the last dot counts. A name without a dot has no type, even if it
    // reads like one.
    EXPECT_THAT(
        (std::array{fileTypeForFileName("Book.EPUB"), fileTypeForFileName("a.b.xlsx"), fileTypeForFileName("pdf")}),
        ElementsAre(0, 7, -1));
}
