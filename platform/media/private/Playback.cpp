#include "media/private/Playback.h"

#include "core/MainQueue.h"
#include "media/private/GStreamer.h"

namespace {

using Time = Playback::Time;
using Event = Playback::Event;

/// Bytes that are neither played nor refused would leave it busy for ever, and so would a sound server that hangs.
constexpr std::chrono::seconds kLongestStart{15};
/// One start in a hundred, soon after another sound was ended, never gets on. The next one does.
constexpr std::chrono::seconds kUsualStart{2};

GstElement* makePlayer(bool silent)
{
    const GStreamer& gst = GStreamer::shared();
    // Only sound: the picture of an album's cover would open a window.
    const char* player = silent ? "playbin3 flags=audio audio-sink=fakesink" : "playbin3 flags=audio";
    return gst.complete ? gst.parse_launch(player, nullptr) : nullptr;
}

std::optional<Time> ask(decltype(GStreamer::element_query_position) query, GstElement* player)
{
    gint64 nanoseconds = 0;
    if (!player || !query(player, GST_FORMAT_TIME, &nanoseconds))
        return {};
    return duration_cast<Time>(std::chrono::nanoseconds(nanoseconds));
}

Event reasonOf(GstMessage* error)
{
    const GStreamer& gst = GStreamer::shared();
    GError* reason = nullptr;
    gst.message_parse_error(error, &reason, nullptr);
    const bool isSystem = reason->domain == gst.resource_error_quark();
    gst.error_free(reason);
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
    : uri_(uri), isSilent_(!start), start_(start.value_or(Time())), report_(std::move(report))
{
    begin();
    if (!player_) {
        MainQueue::post(lifetime_, [this] { take(Event::Failed, false); });
        return;
    }
    MainQueue::after(lifetime_, kLongestStart, [this] {
        if (!isOpen_)
            take(Event::Interrupted, false);
    });
    // To find out the duration may take longer.
    if (isSilent_)
        return;
    MainQueue::after(lifetime_, kUsualStart, [this] {
        if (isOpen_)
            return;
        end();
        begin();
    });
}

Playback::~Playback()
{
    end();
}

void Playback::begin()
{
    player_ = makePlayer(isSilent_);
    if (!player_)
        return;
    ahead_ = start_;
    canMove_ = false;
    listen();
    const GStreamer& gst = GStreamer::shared();
    gst.util_set_object_arg(reinterpret_cast<GObject*>(player_), "uri", uri_.constData());
    gst.element_set_state(player_, isSilent_ || start_ > Time() ? GST_STATE_PAUSED : GST_STATE_PLAYING);
}

void Playback::end()
{
    attempt_.renewLifetime();
    if (!player_)
        return;
    // A sound server that hangs would hold the main thread.
    const GStreamer& gst = GStreamer::shared();
    const auto silence = [](GstElement* player, void*) {
        GStreamer::shared().element_set_state(player, GST_STATE_NULL);
    };
    gst.element_call_async(player_, silence, nullptr, nullptr);
    gst.object_unref(player_);
}

void Playback::listen()
{
    struct Listener {
        Owner owner;
        Playback* playback;
    };
    // Called by the decoder's threads, which may outlive this object.
    const auto receive = [](GstBus*, GstMessage* message, void* data) {
        const auto [owner, playback] = *static_cast<Listener*>(data);
        if (const auto event = owner.alive() ? eventOf(message) : std::nullopt) {
            const bool canMove = GST_MESSAGE_TYPE(message) == GST_MESSAGE_ASYNC_DONE;
            MainQueue::post(owner, [=, playback = playback] { playback->take(*event, canMove); });
        }
        GStreamer::shared().mini_object_unref(GST_MINI_OBJECT_CAST(message));
        return GST_BUS_DROP;
    };
    const GStreamer& gst = GStreamer::shared();
    GstBus* bus = gst.element_get_bus(player_);
    gst.bus_set_sync_handler(bus, receive, new Listener{attempt_, this},
                             [](void* data) { delete static_cast<Listener*>(data); });
    gst.object_unref(bus);
}

void Playback::take(Event event, bool canMove)
{
    canMove_ |= canMove;
    if (event == Event::Opened) {
        // Most MP3 files state their duration before they can be moved. Of others it is found out by reading on.
        if (!canMove_ || (isSilent_ && duration() == Time()))
            return;
        if (const Time start = std::exchange(ahead_, Time()); start > Time())
            return goTo(start);
        isOpen_ = true;
    }
    // The call may delete this object.
    const auto report = report_;
    report(event);
}

void Playback::goTo(Time position)
{
    const GStreamer& gst = GStreamer::shared();
    gst.element_seek_simple(player_, GST_FORMAT_TIME, GstSeekFlags(GST_SEEK_FLAG_FLUSH | GST_SEEK_FLAG_ACCURATE),
                            std::chrono::nanoseconds(position).count());
    gst.element_set_state(player_, GST_STATE_PLAYING);
}

std::optional<Time> Playback::position() const
{
    return ask(GStreamer::shared().element_query_position, player_);
}

Time Playback::duration() const
{
    return ask(GStreamer::shared().element_query_duration, player_).value_or(Time());
}
