#include "notices/DesktopNotifier.h"

#include <QDBusConnection>
#include <QDBusMessage>
#include <QDBusPendingCallWatcher>
#include <QDBusPendingReply>
#include <QGuiApplication>

namespace {

const QString kService = "org.freedesktop.Notifications";
const QString kPath = "/org/freedesktop/Notifications";

/// The desktop's notification service. Where there is none, notices are dropped.
class Desktop : public QObject {
    Q_OBJECT

public:
    Desktop()
    {
        QDBusConnection bus = QDBusConnection::sessionBus();
        bus.connect(kService, kPath, kService, "ActivationToken", this, SLOT(tokenGiven(uint, QString)));
        bus.connect(kService, kPath, kService, "ActionInvoked", this, SLOT(actionInvoked(uint)));
    }

    void show(const DesktopNotice& notice)
    {
        QDBusMessage call = QDBusMessage::createMethodCall(kService, kPath, kService, "Notify");
        // The service reads the body as markup.
        call.setArguments({QGuiApplication::applicationDisplayName(), shown_.value(notice.key).id,
                           QString("accessories-dictionary"), notice.title, notice.body.toHtmlEscaped(),
                           QStringList{"default", "打开"}, QVariantMap(), -1});
        auto* watcher = new QDBusPendingCallWatcher(QDBusConnection::sessionBus().asyncCall(call), this);
        connect(watcher, &QDBusPendingCallWatcher::finished, this, [this, watcher, notice] {
            if (const QDBusPendingReply<uint> reply = *watcher; reply.isValid())
                shown_[notice.key] = {reply.value(), notice};
            watcher->deleteLater();
        });
    }

    void close(const QString& key)
    {
        if (!shown_.contains(key))
            return;
        QDBusMessage call = QDBusMessage::createMethodCall(kService, kPath, kService, "CloseNotification");
        QDBusConnection::sessionBus().asyncCall(call << shown_.take(key).id);
    }

private slots:
    /// Comes before the click.
    void tokenGiven(uint, const QString& token) { token_ = token.toUtf8(); }

    void actionInvoked(uint id)
    {
        const QByteArray token = std::exchange(token_, {});
        for (const Shown& shown : shown_.values()) {
            if (shown.id == id)
                DesktopNotifier::click(shown.notice, token);
        }
    }

private:
    struct Shown {
        uint id = 0;
        DesktopNotice notice;
    };
    QHash<QString, Shown> shown_;
    QByteArray token_;
};

struct State {
    std::unique_ptr<Desktop> desktop;
    std::function<void(const DesktopNotice&)> presenter;
    std::function<void(const QVariantMap&, const QByteArray&)> clickHandler;
};

State& state()
{
    static auto* const shared = new State;
    return *shared;
}

} // namespace

void DesktopNotifier::show(const DesktopNotice& notice)
{
    if (state().presenter)
        return state().presenter(notice);
    if (!state().desktop)
        state().desktop = std::make_unique<Desktop>();
    state().desktop->show(notice);
}

void DesktopNotifier::cancel(const QString& key)
{
    if (state().desktop)
        state().desktop->close(key);
}

void DesktopNotifier::setClickHandler(std::function<void(const QVariantMap&, const QByteArray&)> handler)
{
    state().clickHandler = std::move(handler);
}

void DesktopNotifier::click(const DesktopNotice& notice, const QByteArray& token)
{
    if (state().clickHandler)
        state().clickHandler(notice.userInfo, token);
}

void DesktopNotifier::setPresenter(std::function<void(const DesktopNotice&)> presenter)
{
    state().presenter = std::move(presenter);
}

#include "DesktopNotifier.moc"
