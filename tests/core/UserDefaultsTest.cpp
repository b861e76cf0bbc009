/*
 * Checks the settings store by the files it leaves behind: a second UserDefaults on the same path
 * has to find what the first one held, a file that cannot be read is set aside and reported, and a
 * failed write is made up for later. The last test reaches the same store through DictSettings.
 */
#include "core/UserDefaults.h"

#include "core/Paths.h"
#include "core/PropertyList.h"
#include "settings/DictSettings.h"
#include "testsupport/FullDisk.h"
#include "testsupport/Waiting.h"

namespace {

const QVariantMap kValues = {
    {"off", false},
    {"negative", qint64(-5)},
    {"large", qint64(1) << 50},
    {"time", 1798284363.123},
    {"tiny", 1.5e-9},
    {"text", " <a & b> ]]> 中文😀\r\n\x01 "},
    {"empty", ""},
    {"<键&>", "key"},
    {"bytes", QByteArray("\0\xff\n", 3)},
    {"date", QDateTime::fromSecsSinceEpoch(1798284363)},
    {"nested", QVariantList{QVariantMap{{"a", QVariantList{}}}, "b"}},
};

TEST(UserDefaults, EveryKindOfValueOutlivesTheRunUnasked)
{
    const QString path = Paths::preferences("test.plist");
    {
        // Nothing here calls synchronize(), so the values have to reach the file by the time the
        // scope ends.
        UserDefaults defaults(path, "设置");
        for (const auto& [key, value] : kValues.asKeyValueRange())
            defaults.set(key, value);
        defaults.set("removed", 1);
        defaults.remove("removed");
    }
    const UserDefaults defaults(path, "设置");
    for (const auto& [key, value] : kValues.asKeyValueRange())
        EXPECT_EQ(defaults.value(key), value) << key;
    // A stored false wins over the fallback, while a removed key gets the fallback.
    EXPECT_FALSE(defaults.flag("off", true));
    EXPECT_TRUE(defaults.flag("removed", true));
    EXPECT_FALSE(QFile::permissions(path) & (QFile::ReadGroup | QFile::ReadOther));
}

TEST(UserDefaults, ADamagedFileIsKeptAside)
{
    const QByteArray whole = PropertyList::serialize(kValues);
    // Empty, no text, cut off before a key, and a readable property list with an array where a map
    // is needed.
    const QByteArray damaged[] = {"", "\xff\xfe", whole.first(whole.indexOf("<key>text")),
                                  PropertyList::serialize(QVariantList{1})};
    for (const QByteArray& bytes : damaged) {
        const QString path = Paths::preferences(QString::number(bytes.size()));
        Files::write(path, bytes);
        EXPECT_FALSE(UserDefaults(path, "设置").contains("off"));
        EXPECT_EQ(Files::read(path + ".damaged"), bytes);
    }
    // Four files were damaged under one title, which is reported once.
    EXPECT_EQ(Files::takeDamageReports(), QStringList{"设置"});
}

TEST(UserDefaults, AFullDiskKeepsTheFileAndTheChangeIsWrittenLater)
{
    const QString path = Paths::preferences("test.plist");
    UserDefaults defaults(path, "设置");
    defaults.set("word", "old");
    ASSERT_TRUE(defaults.synchronize());
    {
        const FullDisk full(20);
        defaults.set("word", "new");
        EXPECT_FALSE(defaults.synchronize());
        EXPECT_EQ(UserDefaults(path, "设置").text("word"), "old");
    }
    // No set() comes in between, so the failed change must have stayed pending.
    EXPECT_TRUE(defaults.synchronize());
    EXPECT_EQ(UserDefaults(path, "设置").text("word"), "new");
}

TEST(DictSettings, NeverWritesOverWhatTheWordbookStoredAndSurvivesOddValues)
{
    const auto& settings = DictSettings::sharedInstance();
    settings.currentUser.set("ann");
    // Changes the key behind the back of settings, which was given ann; saving must not bring ann
    // back.
    UserDefaults::standard().set("default_key_current_user", "bob");
    UserDefaults::standard().set("default_key_query_language", 17);
    ASSERT_TRUE(settings.saveSettings());
    EXPECT_EQ(PropertyList::read(Paths::preferences("defaults.plist")).toMap()["default_key_current_user"], "bob");
    // The stored 17 is read as English instead of being passed on.
    EXPECT_EQ(settings.queryLanguage(), QueryLanguage::English);
}

} // namespace
