/*
 * Asks the desktop over the session bus to hold off its screen saver, and after destruction gives
 * back the cookie from the answer; both calls are asynchronous, so the pending call is kept to
 * link them.
 */
#include "ui/desktop/KeepAwake.h"

#include <QCoreApplication>
#include <QDBusConnection>
#include <QDBusPendingCallWatcher>
#include <QDBusPendingReply>

namespace {

QDBusPendingCall ask(const QString& method, const QVariantList& arguments)
{
    const QString service = "org.freedesktop.ScreenSaver";
    QDBusMessage message = QDBusMessage::createMethodCall(service, "/org/freedesktop/ScreenSaver", service, method);
    message.setArguments(arguments);
    return QDBusConnection::sessionBus().asyncCall(message);
}

} // namespace

struct KeepAwake::Request {
    QDBusPendingCall call;
};

KeepAwake::KeepAwake(const QString& reason)
    : request_(new Request{ask("Inhibit", {QCoreApplication::applicationName(), reason})})
{
}

KeepAwake::~KeepAwake()
{
    // The desktop may not have answered yet, and its answer is what takes the request back.
    auto* watcher = new QDBusPendingCallWatcher(request_->call, QCoreApplication::instance());
    // The watcher belongs to the application, so it outlives this object and can still take a late
    // answer. An error reply holds no cookie, and nothing is sent then.
    QObject::connect(watcher, &QDBusPendingCallWatcher::finished, watcher, [watcher] {
        if (const QDBusPendingReply<uint> cookie = *watcher; cookie.isValid())
            ask("UnInhibit", {cookie.value()});
        watcher->deleteLater();
    });
}
