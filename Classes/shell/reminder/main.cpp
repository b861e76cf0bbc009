#include "KLWordBookManager/KLWordBook.h"
#include "core/Database.h"
#include "core/NotificationCenter.h"
#include "core/SerialQueue.h"
#include "core/Signals.h"
#include "core/UserDefaults.h"
#include "notices/DesktopNotifier.h"
#include "process/SingleInstance.h"
#include "process/Successor.h"
#include "review/ReviewCheck.h"

#include <QGuiApplication>

namespace {

struct Call {
    QString argument;
    QByteArray token;
};

/// Reminds until the app is called for, and answers with what: the argument of a later start, or the review. Nothing
/// when the reminder was told to end, or no word waits any more.
std::optional<Call> remind(int argc, char** argv)
{
    // A program with a connection to the display ends with the session.
    const QGuiApplication application(argc, argv);
    SingleInstance instance;
    if (!instance.claim())
        return {};

    std::optional<Call> wanted;
    const auto openApp = [&wanted](const QString& argument, const QByteArray& token) {
        wanted = {argument, token};
        QCoreApplication::exit();
    };
    instance.onArgument = openApp;
    DesktopNotifier::setClickHandler(
        [openApp](const QVariantMap&, const QByteArray& token) { openApp(ReviewCheck::kArgument, token); });
    Signals::onQuit([] { QCoreApplication::exit(); });

    KLWordBook::sharedInstance().configureWithDbFileName("wordbookPro.db", {});
    ReviewCheck review;
    SerialQueue logs("logs");
    const Lifetime untilTheEnd;
    NotificationCenter::observe(untilTheEnd, ReviewCheck::kChecked, [&review, &logs] {
        // The plan has been written, and this process may go on for days.
        logs.post(Database::emptyLogs);
        if (!review.hasWaitingWords())
            QCoreApplication::exit();
    });
    review.rebuildPlan();
    review.startReminding();
    QGuiApplication::exec();

    DesktopNotifier::cancel(ReviewCheck::kReminder);
    SerialQueue::drainAll(std::chrono::seconds(3));
    UserDefaults::standard().synchronize();
    return wanted;
}

} // namespace

/// What the app becomes when its window is closed: a program of a few megabytes, for as long as words wait for review.
int main(int argc, char** argv)
{
    QCoreApplication::setApplicationName("Kemlin");
    QGuiApplication::setDesktopFileName("kemlin");
    const Successor successor;
    if (const auto call = remind(argc, argv))
        successor.become("kemlin", {call->argument}, call->token);
    return EXIT_SUCCESS;
}
