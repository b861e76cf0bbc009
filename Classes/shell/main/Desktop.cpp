#include "Desktop.h"

#include "core/MainQueue.h"
#include "core/Paths.h"
#include "process/StartToken.h"
#include "ui/desktop/DisplayServer.h"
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

constexpr auto kPlatform = "QT_QPA_PLATFORM";
bool chosePlatform = false;

/// What the desktop's own bars may take of the screen, where it does not say: on Wayland, and with several screens.
int heightOfBars(const QScreen& screen)
{
    constexpr int kTallestBar = 48;
    const bool isTold = QGuiApplication::platformName() == "xcb" && screen.virtualSiblings().size() == 1;
    return isTold ? 0 : kTallestBar;
}

} // namespace

void Desktop::takeFittingScale()
{
    fittingScale = qgetenv(kFittingScale);
    qunsetenv(kFittingScale);
}

bool Desktop::chooseDisplay()
{
    const bool none = qEnvironmentVariableIsEmpty("DISPLAY") && qEnvironmentVariableIsEmpty("WAYLAND_DISPLAY") &&
                      qEnvironmentVariableIsEmpty(kPlatform);
    const QString preferred = DisplayServer::preferred(QProcessEnvironment::systemEnvironment());
    chosePlatform = !preferred.isEmpty();
    if (chosePlatform)
        qputenv(kPlatform, preferred.toLatin1());
    if (none)
        qputenv(kPlatform, "offscreen");
    if (qgetenv(kPlatform) == "offscreen")
        qputenv("QT_QUICK_BACKEND", "software");
    if (!fittingScale.isEmpty())
        qputenv("QT_SCALE_FACTOR", fittingScale);
    else if (qEnvironmentVariableIsEmpty("QT_SCALE_FACTOR"))
        qputenv("QT_SCALE_FACTOR", none ? "2" : "1.5");
    return none;
}

void Desktop::restartIfTooLarge(char** argv, const QByteArray& startToken)
{
    // It was for this application object, and not for the browsers that the app will open.
    if (chosePlatform)
        qunsetenv(kPlatform);
    constexpr double kTitleBar = 30;
    const QScreen* screen = QGuiApplication::primaryScreen();
    if (!screen || QGuiApplication::platformName() == "offscreen")
        return;
    const double chosen = qgetenv("QT_SCALE_FACTOR").toDouble();
    const double room = screen->availableSize().height() - heightOfBars(*screen) / chosen;
    const double share = room / (Metric::screenHeight + kTitleBar);
    const double fitting = std::max(1.0, std::floor(4 * chosen * share) / 4);
    if (share >= 1 || fitting >= chosen)
        return;
    qputenv(kFittingScale, QByteArray::number(fitting));
    if (!startToken.isEmpty())
        qputenv(StartToken::kVariable, startToken);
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
