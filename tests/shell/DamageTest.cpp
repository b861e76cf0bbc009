/*
 * Fills seven of the app's files with rubbish, launches it and goes on using it as a person would.
 * A single alert has to name the damaged files, and after it is dismissed the tabs, a lookup, the
 * word book and the home page database must still work. The resource folder is redirected before
 * the paths are computed, since one of the seven lies inside it.
 */
#include "KLWordBookManager/KLWordBook.h"
#include "core/Files.h"
#include "core/Paths.h"
#include "core/UserDefaults.h"
#include "database/BSDatabase.h"
#include "database/KLDictHistory.h"
#include "testapp/AppTest.h"
#include "ui/screens/Alert.h"

#include <QDir>

using namespace person;

namespace {

/// The packaged files are shared by all cases, so this one reads them through links, all but the dictionary.
void useResourcesWithoutDictionary()
{
    const QString folder = Paths::temporary();
    for (const QFileInfo& entry : QDir(Paths::resources()).entryInfoList(QDir::AllEntries | QDir::NoDotAndDotDot)) {
        // With a link here, the rubbish written to dictionary/kldict.idx would land in the
        // packaged dictionary that other cases use.
        if (entry.fileName() != "dictionary")
            QFile::link(entry.filePath(), folder + '/' + entry.fileName());
    }
    Paths::setResources(folder);
}

qsizetype alertsShowing()
{
    return std::ranges::count_if(showingViews(), [](View* view) { return dynamic_cast<Alert*>(view); });
}

TEST_F(AppTest, DamagedFilesArePutAsideAndSaidOnceAndTheAppWorksOn)
{
    useResourcesWithoutDictionary();
    const QMap<QString, QString> files = {
        {"内置词典", Paths::resources("dictionary/kldict.idx")},
        {"设置", Paths::preferences("defaults.plist")},
        {"单词本", Paths::documents("wordbookPro.db")},
        {"查询历史", Paths::documents("historyPro.db")},
        {"首页内容和书架", Paths::documents("bs.db")},
        {"使用记录", Paths::documents("logs.db")},
        {"离线词典列表", Paths::applicationSupport("PurchasedDictionary/offlinedict.xml")},
    };
    // The content is derived from the title, so each .damaged copy can be matched to the file it
    // came from: 设置 is 6 bytes in UTF-8 and makes 6000.
    const auto rubbishOf = [](const QString& title) { return title.toUtf8().repeated(1000); };
    for (const auto& [title, path] : files.asKeyValueRange())
        ASSERT_TRUE(Files::write(path, rubbishOf(title)));

    launch();
    waitFor("有文件损坏了");
    // The history is opened when it is first needed, which is while the alert stands.
    EXPECT_TRUE(KLDictHistory::sharedInstance().addWord("hello", "int. 喂", {}));
    waitForRest();
    takePicture("damaged-files");
    EXPECT_EQ(alertsShowing(), 1);
    const QString said = waitForPart("已损坏")->accessibleName();
    EXPECT_THAT(said.section("已损坏", 0, 0).split("、"), testing::UnorderedElementsAreArray(files.keys()));
    EXPECT_TRUE(said.contains("重新登录"));
    tap("确定");

    for (const char* tab : {"翻译", "单词本", "设置", "词典"})
        tap(tab);
    app->open("hello");
    waitForRest();
    EXPECT_EQ(alertsShowing(), 0);
    EXPECT_TRUE(answerOf<bool>(
        [](auto done) { KLWordBook::sharedInstance().addWord(Owner::app(), "hello", {}, "int. 喂", done); }));
    EXPECT_TRUE(BSDatabase::sharedInstance().getMostRecentlyIndexItem());

    quit();
    for (const auto& [title, path] : files.asKeyValueRange())
        EXPECT_TRUE(Files::read(path + ".damaged") == rubbishOf(title)) << path.toStdString();
    // A fresh settings file must have been written where the damaged one lay, already holding the
    // device identity.
    EXPECT_TRUE(UserDefaults(files["设置"], {}).contains("default_key_device_identity"));
}

} // namespace
