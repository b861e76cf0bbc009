#include "media/private/Playback.h"

#include "core/MainQueue.h"

#include <gst/gst.h>

namespace {

using Time = Playback::Time;
using Event = Playback::Event;
using Query = gboolean (*)(GstElement*, GstFormat, gint64*);

std::optional<Time> ask(Query query, GstElement* player)
{
    gint64 nanoseconds = 0;
    if (!query(player, GST_FORMAT_TIME, &nanoseconds))
        return {};
    return duration_cast<Time>(std::chrono::nanoseconds(nanoseconds));
}

Event reasonOf(GstMessage* error)
{
    GError* reason = nullptr;
    gst_message_parse_error(error, &reason, nullptr);
    const bool isSystem = reason->domain == GST_RESOURCE_ERROR;
    g_error_free(reason);
    return isSystem ? Event::Interrupted : Event::Failed;
}

std::optional<Event> eventOf(GstMessage* message)
{
    switch (GST_MESSAGE_TYPE(message)) {
    case GST_MESSAGE_ASYNC_DONE:
    case GST_MESSAGE_DURATION_CHANGED: return Event::Opened;
    case GST_MESSAGE_EOS: return Event::Finished;
    case GST_MESSAGE_ERROR: return reasonOf(message);
    default: return {};
    }
}

} // namespace

Playback::Playback(const QByteArray& uri, std::optional<Time> start, std::function<void(Event)> report)
    : player_(gst_element_factory_make("playbin3", nullptr)), start_(start), report_(std::move(report))
{
    if (!player_) {
        MainQueue::post(lifetime_, [report = report_] { report(Event::Failed); });
        return;
    }
    // The picture of an album's cover would open a window.
    gst_util_set_object_arg(G_OBJECT(player_), "flags", "audio");
    g_object_set(player_, "uri", uri.constData(), nullptr);
    if (!start)
        g_object_set(player_, "audio-sink", gst_element_factory_make("fakesink", nullptr), nullptr);

    // Called by the decoder's threads, which may outlive this object.
    struct Listener {
        Owner owner;
        Playback* playback;
    };
    const auto receive = [](GstBus*, GstMessage* message, void* data) {
        const auto [owner, playback] = *static_cast<Listener*>(data);
        if (const auto event = eventOf(message)) {
            const bool isOpen = GST_MESSAGE_TYPE(message) == GST_MESSAGE_ASYNC_DONE;
            MainQueue::post(owner, [=, playback = playback] {
                if (isOpen)
                    playback->begin();
                // Most MP3 files state their duration before they can be moved.
                if (event == Event::Opened && playback->start_)
                    return;
                std::function(playback->report_)(*event);
            });
        }
        gst_message_unref(message);
        return GST_BUS_DROP;
    };
    GstBus* bus = gst_element_get_bus(player_);
    gst_bus_set_sync_handler(bus, receive, new Listener{lifetime_, this},
                             [](void* data) { delete static_cast<Listener*>(data); });
    gst_object_unref(bus);
    gst_element_set_state(player_, GST_STATE_PAUSED);
}

Playback::~Playback()
{
    if (!player_)
        return;
    // A sound server that hangs would hold the main thread.
    gst_element_call_async(
        player_, [](GstElement* player, void*) { gst_element_set_state(player, GST_STATE_NULL); }, nullptr, nullptr);
    gst_object_unref(player_);
}

/// Only an opened sound can be moved.
void Playback::begin()
{
    const auto start = std::exchange(start_, std::nullopt);
    if (!start)
        return;
    if (*start > Time())
        gst_element_seek_simple(player_, GST_FORMAT_TIME, GstSeekFlags(GST_SEEK_FLAG_FLUSH | GST_SEEK_FLAG_ACCURATE),
                                std::chrono::nanoseconds(*start).count());
    gst_element_set_state(player_, GST_STATE_PLAYING);
}

std::optional<Time> Playback::position() const
{
    return ask(gst_element_query_position, player_);
}

Time Playback::duration() const
{
    return ask(gst_element_query_duration, player_).value_or(Time());
}
