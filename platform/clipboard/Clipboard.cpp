#include "clipboard/Clipboard.h"

#include <QClipboard>
#include <QDeadlineTimer>
#include <QGuiApplication>
#include <QMimeData>

#include <poll.h>
#include <xcb/xcb.h>

namespace {

/// As long as Qt waits on Wayland.
constexpr std::chrono::seconds kPatience{1};

template <typename Reply>
using Owned = std::unique_ptr<Reply, decltype(&std::free)>;

bool isX11()
{
    return QGuiApplication::platformName() == "xcb";
}

xcb_atom_t atom(xcb_connection_t* display, std::string_view name)
{
    const auto asked = xcb_intern_atom(display, false, name.size(), name.data());
    const Owned<xcb_intern_atom_reply_t> reply(xcb_intern_atom_reply(display, asked, nullptr), std::free);
    return reply ? reply->atom : xcb_atom_t(XCB_ATOM_NONE);
}

/// Null when none comes in time.
Owned<xcb_generic_event_t> nextEvent(xcb_connection_t* display, QDeadlineTimer deadline)
{
    pollfd socket{xcb_get_file_descriptor(display), POLLIN, 0};
    xcb_generic_event_t* event = xcb_poll_for_event(display);
    while (!event && !xcb_connection_has_error(display) && poll(&socket, 1, int(deadline.remainingTime())) != 0)
        event = xcb_poll_for_event(display);
    return {event, std::free};
}

/// Over a connection that Qt does not read. It asks for the text: the formats of a Wayland program, GNOME knows itself.
bool ownerAnswers()
{
    // Kept, since some programs end when a window that they have just answered is gone.
    static xcb_connection_t* const display = xcb_connect(nullptr, nullptr);
    if (xcb_connection_has_error(display))
        return true;
    static const xcb_window_t window = [] {
        const xcb_window_t made = xcb_generate_id(display);
        const xcb_window_t root = xcb_setup_roots_iterator(xcb_get_setup(display)).data->root;
        const uint32_t wanted = XCB_EVENT_MASK_PROPERTY_CHANGE;
        xcb_create_window(display, 0, made, root, 0, 0, 1, 1, 0, XCB_WINDOW_CLASS_INPUT_ONLY, XCB_COPY_FROM_PARENT,
                          XCB_CW_EVENT_MASK, &wanted);
        return made;
    }();
    while (nextEvent(display, QDeadlineTimer(0))) {
    }
    const xcb_atom_t text = atom(display, "UTF8_STRING");
    const xcb_atom_t inPieces = atom(display, "INCR");
    xcb_convert_selection(display, window, atom(display, "CLIPBOARD"), text, text, XCB_CURRENT_TIME);
    xcb_flush(display);
    bool isLong = false;
    while (const auto event = nextEvent(display, QDeadlineTimer(kPatience))) {
        const int kind = event->response_type & 0x7f;
        const auto* change = reinterpret_cast<const xcb_property_notify_event_t*>(event.get());
        const bool isPiece = isLong && kind == XCB_PROPERTY_NOTIFY && change->state == XCB_PROPERTY_NEW_VALUE;
        if (kind != XCB_SELECTION_NOTIFY && !isPiece)
            continue;
        // A long text comes in pieces. Some programs answer nobody else before the last, an empty one, has been taken.
        const auto asked = xcb_get_property(display, true, window, text, XCB_GET_PROPERTY_TYPE_ANY, 0, UINT32_MAX / 4);
        const Owned<xcb_get_property_reply_t> piece(xcb_get_property_reply(display, asked, nullptr), std::free);
        isLong = piece && (isPiece ? piece->value_len > 0 : piece->type == inPieces);
        if (!isLong)
            return true;
    }
    return false;
}

} // namespace

bool Clipboard::isAnswered()
{
    return !isX11() || QGuiApplication::clipboard()->ownsClipboard() || ownerAnswers();
}

const QMimeData* Clipboard::content()
{
    return isAnswered() ? QGuiApplication::clipboard()->mimeData() : nullptr;
}

QString Clipboard::text()
{
    const QMimeData* held = content();
    return held ? held->text() : QString();
}

bool Clipboard::tellsOfEveryChange()
{
    return isX11();
}
