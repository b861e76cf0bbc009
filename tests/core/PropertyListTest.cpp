/*
 * Writes one map with many kinds of value as a binary property list and reads it back, whole, cut
 * short and with single bytes replaced.
 */
#include "core/PropertyList.h"

#include <gmock/gmock.h>

namespace {

const QVariantMap kValues = {
    {"off", false},
    {"on", true},
    {"negative", qint64(-5)},
    {"large", qint64(1) << 50},
    {"small", qint64(200)},
    {"real", 1798284363.123},
    {"text", "plain"},
    {"wide", "中文😀"},
    {"long", QString(300, 'x')},
    {"bytes", QByteArray("\0\xff\n", 3)},
    {"date", QDateTime::fromSecsSinceEpoch(1798284363)},
    {"reference", QVariant::fromValue(PropertyList::Uid{300})},
    {"nested", QVariantList{QVariantMap{{"a", QVariantList{}}}, "plain", "plain"}},
};

TEST(PropertyList, TheBinaryFormKeepsEveryKindOfValue)
{
    EXPECT_EQ(PropertyList::parse(PropertyList::serialize(kValues, PropertyList::Format::Binary)), QVariant(kValues));
}

TEST(PropertyList, DamagedBytesAreReadInNoTimeOrNotAtAll)
{
    const QByteArray whole = PropertyList::serialize(kValues, PropertyList::Format::Binary);
    // The first eight bytes, the signature and version of a binary property list, stay intact, so
    // the damage falls on the data behind them.
    for (qsizetype at = 8; at < whole.size(); ++at) {
        EXPECT_NE(PropertyList::parse(whole.first(at)), QVariant(kValues));
        // What comes back is not compared, since a changed byte may still spell a valid list.
        for (const char byte : {'\x00', '\x13', '\xa2', '\xaf', '\xdf', '\xff'})
            PropertyList::parse(QByteArray(whole).replace(at, 1, QByteArray(1, byte)));
    }
}

} // namespace
