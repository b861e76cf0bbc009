// The frame in which the share menu first shows, and the frames that go by while a photo is made to fit a chat app.

#include "benchsupport/Frames.h"
#include "core/Files.h"
#include "core/Json.h"
#include "share/KLShareConfigurator.h"
#include "share/KLShareMenu.h"
#include "share/base/SharePicture.h"
#include "ui/screens/Window.h"

#include <QElapsedTimer>
#include <QRandomGenerator>

namespace {

/// Every target has its keys, so the desktop is asked for every peer app.
void configure()
{
    // The loop below adds keys such as "sinaWeiboHost" and "renrenConsumerKey" to these three, all
    // with the same value.
    QJsonObject values{{"tencentWeixinAppId", "wz1"}, {"tencentQQAppId", "1"}, {"corvaneBreloAppId", "br1"}};
    for (const QString service : {"sinaWeibo", "corvaneWeibo", "tencentWeibo", "renren", "Memvo"}) {
        for (const char* key : {"Host", "ConsumerKey", "ConsumerSecret"})
            values[service + key] = "localhost";
    }
    // Written before the app launches, because main hands this function over as the preparing
    // step.
    Files::write(KLShareConfigurator::path(), Json::write(values).toUtf8());
}

void TapToMenu(benchmark::State& state)
{
    std::unique_ptr<KLShareMenu> menu;
    measureFrames(state, [&] {
        // Drops the old menu first. The next line alone would make the new one while the old was
        // still there, since its argument is evaluated before the reset.
        menu.reset();
        menu.reset(KLShareMenu::show(Owner::app(), {.text = "hello", .menu = ShareItem::Menu::WebPage}));
    });
    if (!menu)
        state.SkipWithError("there was no menu");
}

void FramesWhileTwelveMegapixelsShrink(benchmark::State& state)
{
    QImage detail(400, 300, QImage::Format_RGB32);
    // RGB32 takes 4 bytes a pixel, so the picture is filled as 120,000 whole numbers. The fixed
    // seed gives the same picture in every run, and the scaling below makes it 4000 × 3000.
    QRandomGenerator(1).fillRange(reinterpret_cast<quint32*>(detail.bits()), detail.width() * detail.height());
    const QImage photo = detail.scaled(4000, 3000, Qt::IgnoreAspectRatio, Qt::SmoothTransformation);

    QElapsedTimer timer;
    timer.start();
    std::optional<double> took;
    SharePicture::shrink(Owner::app(), photo, 32'768, [&](const QByteArray&) { took = double(timer.elapsed()); });
    const std::unique_ptr<View> veil(Window::shared()->layer(Window::Layer::Overlay)->add());
    veil->fillSuperview();
    veil->setBackgroundColor(Color::veil);
    // Showing and hiding the veil gives each frame something to redraw.
    measureFrames(state, [&] { veil->setHidden(!veil->isHidden()); });
    // The callback writes to locals of this function, so it must have run before the return, even
    // if the frames are done sooner.
    while (!took)
        runFor(std::chrono::milliseconds(10));
    state.counters["shrink_ms"] = *took;
}

BENCHMARK(TapToMenu)->Iterations(100)->UseManualTime()->Unit(benchmark::kMillisecond);
BENCHMARK(FramesWhileTwelveMegapixelsShrink)->Iterations(100)->UseManualTime()->Unit(benchmark::kMillisecond);

} // namespace

int main(int argc, char** argv)
{
    return runBenchmarksInApp(argc, argv, configure);
}
