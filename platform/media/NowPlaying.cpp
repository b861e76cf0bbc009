#include "media/NowPlaying.h"

#include "media/private/Mpris.h"

#include <QDBusConnection>
#include <QDBusConnectionInterface>
#include <QDBusMessage>

namespace {

const QString kPath = "/org/mpris/MediaPlayer2";

QString serviceName()
{
    return "org.mpris.MediaPlayer2.kemlin.instance" + QString::number(QCoreApplication::applicationPid());
}

} // namespace

class NowPlaying::Service : public QObject {
public:
    Service(Remote& remote, const State& state) : player(new MprisPlayer(this, remote, state))
    {
        new MprisRoot(this);
        if (!bus_.isConnected())
            return;
        bus_.unregisterObject(kPath);
        bus_.registerObject(kPath, this);
        bus_.interface()->asyncCall("RequestName", serviceName(), 0U);
    }

    ~Service() override
    {
        if (!holdsPath())
            return;
        bus_.unregisterObject(kPath);
        bus_.interface()->asyncCall("ReleaseName", serviceName());
    }

    void announce(const QVariantMap& changes)
    {
        if (changes.isEmpty() || !holdsPath())
            return;
        bus_.send(QDBusMessage::createSignal(kPath, "org.freedesktop.DBus.Properties", "PropertiesChanged")
                  << QString("org.mpris.MediaPlayer2.Player") << changes << QStringList());
    }

    MprisPlayer* const player;

private:
    bool holdsPath() const { return bus_.isConnected() && bus_.objectRegisteredAt(kPath) == this; }

    QDBusConnection bus_ = QDBusConnection::sessionBus();
};

NowPlaying::NowPlaying(Remote& remote, const State& state) : service_(std::make_unique<Service>(remote, state)) {}

NowPlaying::~NowPlaying() = default;

void NowPlaying::update(const State& state)
{
    service_->announce(service_->player->change(state));
}

void NowPlaying::didSeek()
{
    emit service_->player->Seeked(service_->player->position());
}
