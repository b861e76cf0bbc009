/*
 * Runs the selected cases one after another, each in a forked child, and sums up the failures; a
 * single case runs in this process. Each of these processes gets an empty data folder and a forced
 * WiFi status, and loses the server variables of its environment. The application object is made
 * inside `run`, after the fork, because a child keeps only the thread that forked.
 */
#include "testsupport/TestMain.h"

#include "core/Http.h"
#include "core/Paths.h"
#include "core/ProcessEnd.h"
#include "core/Reachability.h"
#include "core/SerialQueue.h"

#include <QProcessEnvironment>
#include <QTemporaryDir>

#include <gmock/gmock.h>
#include <iostream>
#include <sys/wait.h>
#include <unistd.h>

namespace {

bool matchesAny(const QString& name, const QString& patterns)
{
    return std::ranges::any_of(patterns.split(':', Qt::SkipEmptyParts), [&](const QString& pattern) {
        // Escaping comes first, so that a dot stays a dot: "A.*" takes "A.b" but neither "AxB" nor
        // "BA.b".
        const QString expression = QRegularExpression::escape(pattern).replace("\\*", ".*").replace("\\?", ".");
        return name.contains(QRegularExpression(QRegularExpression::anchoredPattern(expression)));
    });
}

QStringList selectedCases()
{
    const QString filter = QString::fromStdString(GTEST_FLAG_GET(filter));
    // What follows the first '-' is unwanted: "A.*-A.slow" selects A without its slow case, and
    // "-A.slow" selects everything but that case.
    const QString wanted = filter.startsWith('-') ? "*" : filter.section('-', 0, 0);
    QStringList names;
    const auto& program = *testing::UnitTest::GetInstance();
    for (int suiteIndex = 0; suiteIndex < program.total_test_suite_count(); ++suiteIndex) {
        const auto& suite = *program.GetTestSuite(suiteIndex);
        for (int index = 0; index < suite.total_test_count(); ++index) {
            const QString name = QString(suite.name()) + '.' + suite.GetTestInfo(index)->name();
            if (matchesAny(name, wanted) && !matchesAny(name, filter.section('-', 1)))
                names.append(name);
        }
    }
    return names;
}

int runInEmptyContainer(const std::function<int()>& run)
{
    for (const QString& name : QProcessEnvironment::systemEnvironment().keys()) {
        if (name.startsWith("KEMLIN_SERVER"))
            qunsetenv(name.toLatin1());
    }
    // The folder is removed when this function returns, after run() and before the caller ends the
    // process.
    const QTemporaryDir home(QDir::tempPath() + "/kemlin-test-XXXXXX");
    qputenv("XDG_DATA_HOME", QFile::encodeName(home.path()));
    Paths::setContainer(home.filePath("kemlin"));
    Reachability::force(Reachability::Status::WiFi);
    return run();
}

} // namespace

int testMain(int& argc, char** argv, const std::function<int()>& run)
{
    testing::InitGoogleMock(&argc, argv);
    if (GTEST_FLAG_GET(list_tests))
        return RUN_ALL_TESTS();
    const QStringList cases = selectedCases();
    if (cases.size() <= 1)
        endProcess(runInEmptyContainer(run));

    QStringList failed;
    for (const QString& name : cases) {
        const pid_t child = fork();
        if (child == 0) {
            GTEST_FLAG_SET(filter, name.toStdString());
            // The loop relies on the child ending here; if it went on, it would fork the remaining
            // cases itself.
            endProcess(runInEmptyContainer(run));
        }
        // The status is also not 0 when a signal ended the child, so a crash fails its own case
        // and the others still run.
        if (int status = 0; child < 0 || waitpid(child, &status, 0) != child || status != 0)
            failed.append(name);
    }
    std::cout << '\n' << cases.size() - failed.size() << " of " << cases.size() << " cases passed\n";
    for (const QString& name : failed)
        std::cout << "FAILED: " << name.toStdString() << '\n';
    return failed.isEmpty() ? EXIT_SUCCESS : EXIT_FAILURE;
}

int runTestCase()
{
    const int result = RUN_ALL_TESTS();
    // The application object still exists here, as it is a local of the `run` that called this.
    Http::shutDown();
    SerialQueue::drainAll(std::chrono::seconds(30));
    return result;
}
