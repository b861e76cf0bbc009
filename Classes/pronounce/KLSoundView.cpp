#include "pronounce/KLSoundView.h"

#include "core/NotificationCenter.h"
#include "ui/controls/ImageView.h"
#include "ui/screens/Toast.h"
#include "ui/screens/Window.h"
#include "util/Notifications.h"

using namespace std::chrono_literals;

namespace {

constexpr double kDiameter = 100;
constexpr int kSpeakerFrames = 8;

QPointer<KLSoundView> showing;

} // namespace

bool KLSoundView::pronounce(Owner owner, const WebMp3Player::Audio& audio)
{
    const QUrl* url = std::get_if<QUrl>(&audio);
    if (std::holds_alternative<std::monostate>(audio) || (url && url->isEmpty())) {
        Toast::show("发音需要词典服务器或离线语音包", Toast::kLasting);
        return false;
    }
    if (!WebMp3Player::sharedInstance().play(owner, audio))
        return false;
    if (showing)
        showing->hideSoundView();
    showing = new KLSoundView(owner);
    showing->followSound();
    return true;
}

void KLSoundView::interrupt()
{
    WebMp3Player::sharedInstance().stop();
    if (showing)
        showing->hideSoundView();
}

bool KLSoundView::showBriefly(Owner owner)
{
    if (showing || !owner.alive())
        return false;
    showing = new KLSoundView(owner);
    showing->appear({300ms, QEasingCurve::Linear});
    MainQueue::after(showing.data(), 300ms + 1s, [badge = showing] { badge->leave({300ms, QEasingCurve::OutQuad}); });
    return true;
}

KLSoundView::KLSoundView(Owner owner) : owner_(owner), hook_(owner.whenEnded([this] { hideSoundView(); }))
{
    setAccessibleName("正在发音");
    userInteractionEnabled = false;
    resize({kDiameter, kDiameter});
    setBackgroundColor(Color::dark);
    setCornerRadius(kDiameter / 2);

    QList<Picture> frames;
    for (int frame = 1; frame <= kSpeakerFrames; ++frame)
        frames.append(Picture::named(QString("soundgif%1").arg(frame)));
    auto* speaker = add<ImageView>(frames.first());
    speaker->setCenter(bounds().center());
    speaker->startAnimating(frames, 1s);
}

KLSoundView::~KLSoundView()
{
    owner_.forget(hook_);
}

void KLSoundView::appear(Timing timing)
{
    Window::shared()->layer(Window::Layer::Overlay)->addSubview(this);
    // The meanings are read while the word is heard, and they begin at the top left.
    setOrigin({Metric::screenWidth - Metric::margin - width(), Toast::bottom() - height()});
    setAlpha(0);
    Animation::run(this, timing, [this] { setAlpha(1); });
}

void KLSoundView::followSound()
{
    appear(Motion::arrive);
    for (const QString& ending : {Notifications::kPlayMp3Success, Notifications::kPlayMp3Fail})
        NotificationCenter::observe(this, ending, [this] { leaveUnlessPlaying(); });
    MainQueue::after(this, Motion::arrive.duration + 1s, [this] { leaveUnlessPlaying(); });
}

void KLSoundView::leaveUnlessPlaying()
{
    if (WebMp3Player::sharedInstance().isBusy()) {
        // A sound that somebody stops ends without a notice.
        MainQueue::after(this, 1s, [this] { leaveUnlessPlaying(); });
        return;
    }
    leave(Motion::leave);
}

void KLSoundView::leave(Timing timing)
{
    if (std::exchange(leaving_, true))
        return;
    Animation::run(
        this, timing,
        [this] {
            setCenter(center() + QPointF(0, 20));
            setAlpha(0);
        },
        [this](bool) { hideSoundView(); });
}

void KLSoundView::hideSoundView()
{
    if (showing != this)
        return;
    showing.clear();
    dispose();
}
