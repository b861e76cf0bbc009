#include "ui/desktop/Foreground.h"

#include <QGuiApplication>
#include <QWindow>

#include <private/qtx11extras_p.h>

namespace {

xcb_atom_t atom(std::string_view name)
{
    xcb_connection_t* display = QX11Info::connection();
    const auto asked = xcb_intern_atom(display, false, name.size(), name.data());
    const std::unique_ptr<xcb_intern_atom_reply_t, decltype(&std::free)> reply(
        xcb_intern_atom_reply(display, asked, nullptr), std::free);
    return reply ? reply->atom : xcb_atom_t(XCB_ATOM_NONE);
}

/// Ends the waiting pointer that the desktop shows until the program that it has started is there.
void reportStarted(const QByteArray& token)
{
    // It may hold spaces, for it often names the program.
    const QByteArray quoted = QByteArray(token).replace('\\', "\\\\").replace('"', "\\\"");
    const QByteArray message = "remove: ID=\"" + quoted + "\"" + '\0';
    const xcb_window_t root = QX11Info::appRootWindow();
    xcb_client_message_event_t part{.response_type = XCB_CLIENT_MESSAGE, .format = 8, .window = root};
    part.type = atom("_NET_STARTUP_INFO_BEGIN");
    for (qsizetype sent = 0; sent < message.size(); sent += sizeof part.data) {
        std::ranges::copy(message.mid(sent, sizeof part.data), part.data.data8);
        xcb_send_event(QX11Info::connection(), false, root, XCB_EVENT_MASK_PROPERTY_CHANGE,
                       reinterpret_cast<const char*>(&part));
        part.type = atom("_NET_STARTUP_INFO");
    }
}

void useOnX11(QWindow& window, const QByteArray& token)
{
    // GNOME looks its own tokens up. Elsewhere they end with the time of the person's act, which is what counts.
    xcb_change_property(QX11Info::connection(), XCB_PROP_MODE_REPLACE, window.winId(), atom("_NET_STARTUP_ID"),
                        atom("UTF8_STRING"), 8, token.size(), token.data());
    constexpr std::string_view kTime = "_TIME";
    const qsizetype place = token.lastIndexOf(kTime);
    if (const quint32 time = place < 0 ? 0 : token.mid(place + kTime.size()).toUInt(); time > 0)
        QX11Info::setAppTime(time);
    reportStarted(token);
}

} // namespace

void Foreground::bring(QWindow& window, const QByteArray& token)
{
    if (!token.isEmpty() && QX11Info::isPlatformX11())
        useOnX11(window, token);
    else if (!token.isEmpty() && QGuiApplication::platformName() == "wayland")
        qputenv("XDG_ACTIVATION_TOKEN", token); // whence Qt takes it, and out of which it removes it
    window.show();
    window.raise();
    window.requestActivate();
}
