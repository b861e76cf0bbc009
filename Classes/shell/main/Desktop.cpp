#include "Desktop.h"

#include "core/MainQueue.h"
#include "core/Paths.h"
#include "ui/view/Theme.h"

#include <QElapsedTimer>
#include <QGuiApplication>
#include <QQuickWindow>
#include <QScreen>

#include <cmath>
#include <cstdio>
#include <unistd.h>

using namespace std::chrono_literals;

namespace {

/// Carries the scale over a restart. Not the toolkit's own variable, which the next program would take for given.
constexpr auto kFittingScale = "KEMLIN_FITTING_SCALE";
QByteArray fittingScale;

} // namespace

void Desktop::takeFittingScale()
{
    fittingScale = qgetenv(kFittingScale);
    qunsetenv(kFittingScale);
}

bool Desktop::chooseDisplay()
{
    const bool none = qEnvironmentVariableIsEmpty("DISPLAY") && qEnvironmentVariableIsEmpty("WAYLAND_DISPLAY") &&
                      qEnvironmentVariableIsEmpty("QT_QPA_PLATFORM");
    if (none)
        qputenv("QT_QPA_PLATFORM", "offscreen");
    if (qgetenv("QT_QPA_PLATFORM") == "offscreen")
        qputenv("QT_QUICK_BACKEND", "software");
    if (!fittingScale.isEmpty())
        qputenv("QT_SCALE_FACTOR", fittingScale);
    else if (qEnvironmentVariableIsEmpty("QT_SCALE_FACTOR"))
        qputenv("QT_SCALE_FACTOR", none ? "2" : "1.5");
    return none;
}

void Desktop::restartIfTooLarge(char** argv)
{
    constexpr double kTitleBar = 30;
    const QScreen* screen = QGuiApplication::primaryScreen();
    if (!screen || QGuiApplication::platformName() == "offscreen")
        return;
    const double share = screen->availableSize().height() / (Metric::screenHeight + kTitleBar);
    const double chosen = qgetenv("QT_SCALE_FACTOR").toDouble();
    const double fitting = std::max(1.0, std::floor(4 * chosen * share) / 4);
    if (share >= 1 || fitting >= chosen)
        return;
    qputenv(kFittingScale, QByteArray::number(fitting));
    execv(QFile::encodeName(QCoreApplication::applicationFilePath()).constData(), argv);
}

void Desktop::savePictureAndQuit(QQuickWindow& window)
{
    struct Watch {
        Timer timer;
        QElapsedTimer running;
        QImage former;
        int stillFor = 0;
    };
    static auto* const watch = new Watch;
    watch->running.start();
    watch->timer.repeat(250ms, [&window] {
        const QImage picture = window.grabWindow();
        watch->stillFor = std::exchange(watch->former, picture) == picture ? watch->stillFor + 1 : 0;
        if (watch->stillFor < 6 && watch->running.elapsed() < 10'000)
            return;
        watch->timer.stop();
        const QString path = Paths::caches("window.png");
        const bool saved = picture.save(path);
        std::printf(saved ? "There is no display. A picture of the window is in %s\n"
                          : "There is no display, and the window's picture could not be saved to %s\n",
                    qPrintable(path));
        QCoreApplication::exit(saved ? EXIT_SUCCESS : EXIT_FAILURE);
    });
}
