/*
 * Checks percent encoding, lenient reading of JSON values and the helpers for versions, dates and
 * month names, by fixed examples.
 */
#include "core/Json.h"
#include "core/Percent.h"
#include "testsupport/Waiting.h"
#include "util/KLUtils.h"
#include "util/VersionCompare.h"

namespace {

TEST(Percent, KeepsItsEscapingsApartAndRefusesBrokenOnes)
{
    const QString text = "a b+&(~)#%中";
    EXPECT_EQ(Percent::encode(text), "a%20b%2B%26%28~%29%23%25%E4%B8%AD");
    EXPECT_EQ(Percent::encodeLoosely(text), "a%20b+&(~)%23%25%E4%B8%AD");
    EXPECT_EQ(Percent::encodeForm(text), "a+b%2B%26(~)%23%25%E4%B8%AD");
    EXPECT_EQ(Percent::decode(Percent::encodeLoosely(text)), text);
    EXPECT_EQ(Percent::decodeForm(Percent::encodeForm(text)), text);
    // An escape without digits, one without hex digits, a three-byte character cut after two
    // bytes, and a byte that UTF-8 does not use.
    for (const char* broken : {"100%", "%zz", "%E4%B8", "%FF"})
        EXPECT_EQ(Percent::decode(broken), std::nullopt) << broken;
}

TEST(Json, ReadsNumbersAndTextsAsEachOther)
{
    const QJsonArray values =
        Json::parse(R"([9007199254740993, "9007199254740993", " 12.5px", 1e300, 0.25, null])").toArray();
    // This is 2^53 + 1, the first whole number a double cannot hold, so a detour through one would
    // end in 992.
    EXPECT_EQ(Json::text(values[0]), "9007199254740993");
    EXPECT_EQ(Json::integer(values[1]), 9007199254740993);
    EXPECT_EQ(Json::integer(values[2]), 12);
    EXPECT_GT(Json::integer(values[3]), 0);
    EXPECT_EQ(Json::text(values[4]), "0.25");
    EXPECT_EQ(Json::text(values[5]), "");
}

TEST(Helpers, CountVersionsAndDaysAsNumbers)
{
    EXPECT_TRUE(VersionCompare::compareVersion("5.10", "5.9.9") > 0);
    // The version that runs out of parts first is the lower one, even if the other just adds a
    // zero.
    EXPECT_TRUE(VersionCompare::compareVersion("5.0", "5.0.0") < 0);
    // The result is the day before, here a leap day.
    EXPECT_EQ(KLUtils::getNextDate("2024-03-01"), "2024-02-29");
    EXPECT_EQ(KLUtils::getNextDate(""), "");
    EXPECT_EQ(KLUtils::monthOfYear(2) + KLUtils::monthOfYear(11) + KLUtils::monthOfYear(13), "FebruaryNovember");
}

} // namespace
