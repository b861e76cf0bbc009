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
    const std::unique_ptr<xcb_connection_t, decltype(&xcb_disconnect)> connection(xcb_connect(nullptr, nullptr),
                                                                                  xcb_disconnect);
    xcb_connection_t* display = connection.get();
    if (xcb_connection_has_error(display))
        return true;
    const xcb_window_t window = xcb_generate_id(display);
    const xcb_window_t root = xcb_setup_roots_iterator(xcb_get_setup(display)).data->root;
    xcb_create_window(display, 0, window, root, 0, 0, 1, 1, 0, XCB_WINDOW_CLASS_INPUT_ONLY, XCB_COPY_FROM_PARENT, 0,
                      nullptr);
    const xcb_atom_t text = atom(display, "UTF8_STRING");
    xcb_convert_selection(display, window, atom(display, "CLIPBOARD"), text, text, XCB_CURRENT_TIME);
    xcb_flush(display);
    const QDeadlineTimer deadline(kPatience);
    while (const auto event = nextEvent(display, deadline)) {
        if ((event->response_type & 0x7f) == XCB_SELECTION_NOTIFY)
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
