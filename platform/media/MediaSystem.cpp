#include "media/MediaSystem.h"

#include "core/SerialQueue.h"
#include "media/private/GStreamer.h"

namespace {

/// Left to the first sound, GStreamer would do all this on the main thread. Done again, it does nothing.
void loadPlugins()
{
    const GStreamer& gst = GStreamer::shared();
    if (!gst.complete || !gst.init_check(nullptr, nullptr, nullptr)) {
        qWarning() << "There will be no sound:" << gst.library.errorString();
        return;
    }
    for (const char* plugin : {"playback", "coreelements", "typefindfunctions", "audioparsers", "mpg123",
                               "audioconvert", "audioresample", "autodetect", "pulseaudio"}) {
        if (GstPlugin* loaded = gst.plugin_load_by_name(plugin))
            gst.object_unref(loaded);
    }
}

} // namespace

void MediaSystem::whenReady(Owner owner, std::function<void()> step)
{
    static auto* const queue = new SerialQueue("media");
    static bool ready = false;
    if (ready)
        return step();
    queue->run(owner, loadPlugins, [step = std::move(step)] {
        ready = true;
        step();
    });
}
