#include "pronounce/WebMp3Player.h"

#include "core/Files.h"
#include "core/Http.h"
#include "core/NotificationCenter.h"
#include "core/Paths.h"
#include "stats/DictStatistics.h"
#include "stats/StatManager.h"
#include "ui/screens/Toast.h"
#include "util/DeviceInfo.h"
#include "util/Notifications.h"

#include <QCoreApplication>
#include <QElapsedTimer>

namespace {

constexpr qint64 kLargestSound = 16 << 20;

} // namespace

WebMp3Player& WebMp3Player::sharedInstance()
{
    static auto* player = new WebMp3Player;
    return *player;
}

WebMp3Player::WebMp3Player()
{
    player_.onStarted = [] {
        const double seconds = StatManager::sharedInstance().onPronunciationLoadDuration();
        DictStatistics::logBasicTimingEventWithType(EventType::Other, seconds, "pronunciation_load", {},
                                                    DeviceInfo::netstate());
    };
    player_.onFinished = [this](bool played) { didFinish(played); };
    // The sound system must not outlive the application object.
    qAddPostRoutine([] { sharedInstance().stop(); });
}

bool WebMp3Player::play(Owner owner, const Audio& audio)
{
    if (!owner.alive() || (downloading_ && wish_ && wish_->audio == audio))
        return false;
    play(audio);
    wish_ = Wish{audio, owner, owner.whenEnded([this] { stop(); })};
    return true;
}

void WebMp3Player::playCounted(Owner owner, const QUrl& url)
{
    StatManager::sharedInstance().onVoice();
    play(owner, url);
}

void WebMp3Player::play(const Audio& audio)
{
    if (const QUrl* url = std::get_if<QUrl>(&audio))
        playUrl(*url);
    else if (const QByteArray* mp3 = std::get_if<QByteArray>(&audio))
        playData(*mp3);
    else
        playData({});
}

void WebMp3Player::playUrl(const QUrl& url)
{
    stop();
    if (!url.isEmpty() && url == currentUrl_)
        player_.play(mp3Data_);
    else
        download(url);
}

void WebMp3Player::playData(const QByteArray& mp3)
{
    stop();
    forgetDownload();
    player_.play(mp3);
}

void WebMp3Player::playShake()
{
    stop();
    player_.play(Files::read(Paths::resources("shake.mp3")).value_or(QByteArray()));
}

void WebMp3Player::stop()
{
    forgetWish();
    download_.renewLifetime();
    downloading_ = false;
    player_.stop();
}

void WebMp3Player::download(const QUrl& url)
{
    forgetDownload();
    downloading_ = true;
    QElapsedTimer started;
    started.start();
    Http::send(download_, {.url = url, .maxBytes = kLargestSound},
               [this, url, started](const Http::Response& response) {
                   downloading_ = false;
                   const QString error = response.answered() ? QString("status %1").arg(response.status) : "no answer";
                   DictStatistics::logBasicTimingEventWithType(EventType::Action, started.elapsed() / 1000.0,
                                                               "webvoice_query", response.ok() ? "success" : "error",
                                                               response.ok() ? QString() : error);
                   if (!response.ok())
                       return didFinish(false);
                   currentUrl_ = url;
                   mp3Data_ = response.body;
                   player_.play(mp3Data_);
               });
}

void WebMp3Player::forgetDownload()
{
    currentUrl_.clear();
    mp3Data_.clear();
}

void WebMp3Player::forgetWish()
{
    if (const auto wish = std::exchange(wish_, {}))
        wish->owner.forget(wish->hook);
}

void WebMp3Player::didFinish(bool played)
{
    if (!played) {
        forgetDownload();
        if (wish_)
            Toast::show("发音失败");
    }
    forgetWish();
    NotificationCenter::post(played ? Notifications::kPlayMp3Success : Notifications::kPlayMp3Fail);
}
