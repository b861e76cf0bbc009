#include "media/MediaSystem.h"

#include "core/SerialQueue.h"

#include <QLibrary>

namespace {

/// Left to Qt, GStreamer would do all this on the main thread, for the first player. Done again, it does nothing.
void loadPlugins()
{
    using Initialise = int (*)(int* argc, char*** argv, void** error);
    using Load = void* (*)(const char* plugin);
    const auto resolve = [](const char* name) { return QLibrary::resolve("gstreamer-1.0", 0, name); };
    const auto initialise = reinterpret_cast<Initialise>(resolve("gst_init_check"));
    const auto load = reinterpret_cast<Load>(resolve("gst_plugin_load_by_name"));
    if (!initialise || !load || !initialise(nullptr, nullptr, nullptr))
        return;
    for (const char* plugin : {"playback", "typefindfunctions", "audioparsers", "mpg123", "audioconvert",
                               "audioresample", "volume", "pulseaudio"})
        load(plugin);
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
