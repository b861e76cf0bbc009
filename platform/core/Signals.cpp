/*
 * Turns signals into calls from the main loop: the handler writes one byte into a pipe, and a
 * notifier there reads it.
 */
#include "core/Signals.h"

#include <QCoreApplication>
#include <QSocketNotifier>

#include <csignal>
#include <fcntl.h>
#include <unistd.h>

void Signals::onQuit(std::function<void()> quit)
{
    // Static because a signal handler cannot capture anything.
    static int ends[2];
    if (pipe2(ends, O_CLOEXEC) != 0)
        return;
    auto* notifier = new QSocketNotifier(ends[0], QSocketNotifier::Read, qApp);
    QObject::connect(notifier, &QSocketNotifier::activated, qApp, [quit = std::move(quit)] {
        if (char mark; read(ends[0], &mark, 1) == 1)
            quit();
    });
    for (const int signal : {SIGINT, SIGTERM, SIGHUP})
        std::signal(signal, [](int) { std::ignore = write(ends[1], "", 1); });
}
