// The wordbook as a process of its own, for tests that need two devices or kill one.
//
//     wordbook-device CONTAINER URL ACCOUNT COOKIE...
//
// It carries out one command a line and answers each with "ok" or "no" once the wordbook has confirmed it.

#include "KLWordBookManager/KLWordBook.h"
#include "KLWordBookManager/ReviewSettings.h"
#include "core/CookieJar.h"
#include "core/Paths.h"
#include "core/Reachability.h"

#include <QCoreApplication>

#include <iostream>
#include <semaphore>

namespace {

std::binary_semaphore answered{0};

void answer(bool ok)
{
    std::cout << (ok ? "ok" : "no") << std::endl;
    answered.release();
}

/// Told of one run only: the end of the run before may be announced when the next has begun already.
struct : KLWordBookSyncDelegate {
    void wordBookSyncSecuss() override { answer(true); }
    void wordBookSyncFailed(SyncError) override { answer(false); }
} sync;

void carryOut(const QString& command, const QString& word)
{
    KLWordBook& book = KLWordBook::sharedInstance();
    if (command == "add")
        book.addWord(Owner::app(), word, "w", "n. " + word, answer);
    else if (command == "delete")
        book.delWord(Owner::app(), word, answer);
    else if (command == "remember")
        book.setNextProgressForWord(Owner::app(), word, answer);
    else if (command == "start")
        answer(book.startSync());
    else if (command == "sync" && !book.startSyncWithDelegate(Owner::app(), &sync))
        answer(false);
}

} // namespace

int main(int argc, char** argv)
{
    const QCoreApplication application(argc, argv);
    const QStringList arguments = QCoreApplication::arguments();
    const QUrl url(arguments.value(2));
    Paths::setContainer(arguments.value(1));
    Reachability::force(Reachability::Status::WiFi);
    for (const QString& cookie : arguments.mid(4))
        CookieJar::shared().setFromUrl(QNetworkCookie::parseCookies(cookie.toUtf8()), url);

    ReviewSettings::setAddsAutomatically(true);
    ReviewSettings::setDailyQuota(1'000'000);
    KLWordBook::sharedInstance().configureWithDbFileName("wordbookPro.db", [url] { return url; });
    KLWordBook::sharedInstance().didLoginWithUser(arguments.value(3));

    std::thread([] {
        for (std::string command, word; std::cin >> command >> word; answered.acquire())
            MainQueue::post(Owner::app(), [=] { carryOut(command.c_str(), word.c_str()); });
        std::_Exit(EXIT_SUCCESS);
    }).detach();
    return QCoreApplication::exec();
}
