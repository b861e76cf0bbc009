#include "core/Database.h"
#include "core/Files.h"
#include "core/Paths.h"
#include "database/KLDictHistory.h"
#include "testsupport/Waiting.h"

#include <QImage>
#include <QProcess>

namespace {

/// The built program, in this case's container.
class Program : public testing::Test {
protected:
    static void start(QProcess& process, const QStringList& arguments, bool withDisplay)
    {
        QProcessEnvironment environment = QProcessEnvironment::systemEnvironment();
        for (const char* name : {"DISPLAY", "WAYLAND_DISPLAY", "QT_QPA_PLATFORM", "QT_SCALE_FACTOR"})
            environment.remove(name);
        if (withDisplay)
            environment.insert("QT_QPA_PLATFORM", "offscreen");
        process.setProcessEnvironment(environment);
        process.setProcessChannelMode(QProcess::ForwardedErrorChannel);
        process.start(QCoreApplication::applicationDirPath() + "/kemlin", arguments);
    }

    static bool endsWell(QProcess& process)
    {
        return process.waitForFinished(60'000) && process.exitStatus() == QProcess::NormalExit &&
               process.exitCode() == 0;
    }

    static QStringList history()
    {
        QStringList words;
        for (const auto& item : KLDictHistory::sharedInstance().getDictHistory())
            words << item.displayWord;
        return words;
    }
};

TEST_F(Program, WithoutADisplayLooksTheWordUpAndSavesAPicture)
{
    QProcess program;
    start(program, {"hello"}, false);
    ASSERT_TRUE(endsWell(program));
    const QString path = QString::fromUtf8(program.readAllStandardOutput()).trimmed().section(' ', -1);
    EXPECT_EQ(QImage(path).size(), QSize(640, 1136));
    EXPECT_THAT(history(), testing::ElementsAre("hello"));
}

TEST_F(Program, ASecondStartHandsItsLinkToTheFirstAndASignalEndsItWell)
{
    QProcess first;
    start(first, {}, true);
    ASSERT_TRUE(waitUntil([] { return QFile::exists(Paths::container() + "/socket"); }));

    QProcess second;
    start(second, {"dictapi://take%20off"}, true);
    ASSERT_TRUE(endsWell(second));
    EXPECT_TRUE(waitUntil([] { return history().contains("take off"); }));
    first.terminate();
    EXPECT_TRUE(endsWell(first));
}

} // namespace
