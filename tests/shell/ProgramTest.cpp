/*
 * Runs the built programs as separate processes and judges them by exit code, output and the
 * history they leave in the container shared with the test. Covered are a lookup without a
 * display, the handing over of arguments and activation tokens to an instance that already runs,
 * the reminder that turns into the app, and an installed copy. A second start only finds the first
 * if that one is already listening, so the cases wait for it or claim the instance themselves.
 */
#include "KLWordBookManager/KLWordBook.h"
#include "KLWordBookManager/ReviewSettings.h"
#include "core/Database.h"
#include "core/Files.h"
#include "core/Paths.h"
#include "database/KLDictHistory.h"
#include "kit/browser/Links.h"
#include "process/SingleInstance.h"
#include "testsupport/Waiting.h"

#include <QImage>
#include <QProcess>

namespace {

/// The built program, in this case's container.
class Program : public testing::Test {
protected:
    // The display variables of the machine running the tests are dropped, so a case decides alone
    // whether there is a display; offscreen takes the place of a real one.
    static void start(QProcess& process, const QStringList& arguments, bool withDisplay,
                      const QString& folder = QCoreApplication::applicationDirPath(), const QString& name = "kemlin")
    {
        QProcessEnvironment environment = QProcessEnvironment::systemEnvironment();
        for (const char* name : {"DISPLAY", "WAYLAND_DISPLAY", "QT_QPA_PLATFORM", "QT_SCALE_FACTOR"})
            environment.remove(name);
        if (withDisplay)
            environment.insert("QT_QPA_PLATFORM", "offscreen");
        process.setProcessEnvironment(environment);
        process.setProcessChannelMode(QProcess::ForwardedErrorChannel);
        process.start(folder + '/' + name, arguments);
    }

    // A process killed by a signal or still running after 60 seconds counts as a failure, as does
    // an exit code other than 0.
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
    // The path of the picture is the last word printed, so the text is cut at its last space.
    const QString path = QString::fromUtf8(program.readAllStandardOutput()).trimmed().section(' ', -1);
    EXPECT_EQ(QImage(path).size(), QSize(640, 1136));
    EXPECT_THAT(history(), testing::ElementsAre("hello"));
}

TEST_F(Program, ASecondStartHandsItsLinkToTheFirstAndASignalEndsItWell)
{
    QProcess first;
    start(first, {}, true);
    // The socket file shows that the first process listens; started earlier, the second might
    // become the first instance itself.
    ASSERT_TRUE(waitUntil([] { return QFile::exists(Paths::container() + "/socket"); }));

    QProcess second;
    start(second, {"dictapi://take%20off"}, true);
    ASSERT_TRUE(endsWell(second));
    EXPECT_TRUE(waitUntil([] { return history().contains("take off"); }));
    // On Linux terminate sends SIGTERM, which has to lead to a normal exit with code 0 rather than
    // to death by the signal.
    first.terminate();
    EXPECT_TRUE(endsWell(first));
}

TEST_F(Program, ALaterStartHandsOverWhatLetsTheWindowComeToTheFront)
{
    SingleInstance first;
    ASSERT_TRUE(first.claim());
    QList<std::pair<QString, QByteArray>> handed;
    first.onArgument = [&](const QString& argument, const QByteArray& token) { handed.emplace_back(argument, token); };
    const QByteArray token = "shell/Kemlin/1-host_TIME 12%";
    for (const char* variable : {"DESKTOP_STARTUP_ID", "XDG_ACTIVATION_TOKEN", "UNKNOWN"}) {
        qputenv(variable, token);
        QProcess later;
        start(later, {}, true);
        qunsetenv(variable);
        // The first instance lives in this very process and has to answer while the child runs,
        // which a blocking waitForFinished would prevent.
        EXPECT_TRUE(waitUntil([&] { return later.state() == QProcess::NotRunning; }));
    }
    const std::pair given(QString(), token);
    EXPECT_THAT(handed, testing::ElementsAre(given, given, std::pair(QString(), QByteArray())));
}

TEST_F(Program, TheReminderStaysWhileWordsWaitAndBecomesTheAppWhenThatIsCalled)
{
    const auto startReminder = [](QProcess& process) {
        start(process, {}, true, QCoreApplication::applicationDirPath(), "kemlin-reminder");
    };
    QProcess idle;
    startReminder(idle);
    ASSERT_TRUE(endsWell(idle));

    KLWordBook& book = KLWordBook::sharedInstance();
    book.configureWithDbFileName("wordbookPro.db", {});
    ReviewSettings::setAddsAutomatically(true);
    ASSERT_TRUE(answerOf<bool>([&](auto done) { book.addWord(Owner::app(), "apple", {}, "苹果", done); }));
    QProcess reminder;
    startReminder(reminder);
    // Still running after three seconds means that the waiting word keeps it alive.
    EXPECT_FALSE(reminder.waitForFinished(3000));

    QProcess second;
    qputenv("DESKTOP_STARTUP_ID", "a token");
    start(second, {"hello"}, true);
    qunsetenv("DESKTOP_STARTUP_ID");
    ASSERT_TRUE(endsWell(second));
    EXPECT_TRUE(waitUntil([] { return history().contains("hello"); }));
    // /proc/pid/environ holds the environment a process was given at exec, so the token shows up
    // only if the reminder has replaced itself with a new program under the same process id.
    EXPECT_TRUE(Files::read(QString("/proc/%1/environ").arg(reminder.processId()))
                    .value_or(QByteArray())
                    .contains("DESKTOP_STARTUP_ID=a token"));
    reminder.terminate();
    EXPECT_TRUE(endsWell(reminder));
    // A write-ahead log of size 0 means that its contents have been moved into the database file.
    EXPECT_EQ(Files::size(Paths::documents("wordbookPro.db-wal")), 0) << "the file is to be whole by itself";
}

TEST_F(Program, OnceInstalledFindsItsFilesAndIsTheHandlerOfItsSchemes)
{
    const QString prefix = Paths::temporary("prefix");
    ASSERT_EQ(QProcess::execute(
                  "cmake", {"--install", QCoreApplication::applicationDirPath() + "/../desktop", "--prefix", prefix}),
              0);
    QFile entry(prefix + "/share/applications/kemlin.desktop");
    ASSERT_TRUE(entry.open(QIODevice::ReadOnly));
    const QString text = entry.readAll();
    for (const QString& scheme : Links::kIncomingSchemes)
        EXPECT_TRUE(text.contains("x-scheme-handler/" + scheme + ';')) << scheme.toStdString();
    EXPECT_TRUE(text.contains("Exec=" + prefix + "/lib/kemlin/bin/kemlin %u"));

    QProcess program;
    start(program, {"dictapi://apple"}, false, prefix + "/bin");
    ASSERT_TRUE(endsWell(program));
    EXPECT_THAT(history(), testing::ElementsAre("apple"));
}

} // namespace
