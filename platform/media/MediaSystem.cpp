#include "media/MediaSystem.h"

#include "core/SerialQueue.h"

#include <QLibrary>

namespace {

/// Left to Qt, GStreamer would do this on the main thread, with the first player. Done again, it does nothing.
void listPlugins()
{
    using Initialise = int (*)(int*, char***, void**);
    if (const auto initialise = reinterpret_cast<Initialise>(QLibrary::resolve("gstreamer-1.0", 0, "gst_init_check")))
        initialise(nullptr, nullptr, nullptr);
}

} // namespace

void MediaSystem::whenReady(Owner owner, std::function<void()> step)
{
    static auto* const queue = new SerialQueue("media");
    static bool ready = false;
    if (ready)
        return step();
    queue->run(owner, listPlugins, [step = std::move(step)] {
        ready = true;
        step();
    });
}
