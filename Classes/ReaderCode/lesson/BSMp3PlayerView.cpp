/*
 * Plays one sound file under a bar with a button, a slider and two times, and keeps captions and
 * the desktop's media controls in step with it. Commands from the button, the slider, the media
 * keys or the owner change player_ and then call showState, which reads everything back from the
 * player. While the sound plays, updateProgress keeps setting progressTimer_ for its own next run;
 * a run that finds it paused stops the timer. Without a player, position and duration are zero.
 */
#include "lesson/BSMp3PlayerView.h"

#include "core/Paths.h"
#include "storecore/download/BSDownloader.h"
#include "ui/controls/Button.h"
#include "ui/controls/Label.h"
#include "ui/controls/Slider.h"

using namespace std::chrono_literals;

namespace {

constexpr double kHeight = Metric::toolbar;
/// The player's clock moves in steps, so a tick may find it just short of what it has waited for.
constexpr auto kShortestTick = 30ms;

Label* addTimeLabel(View& bar, double x)
{
    auto* label = bar.add<Label>(QString(), Type::caption, Color::ink);
    label->setFrame(x, 0, 52, kHeight);
    label->setAlignment(Qt::AlignCenter);
    return label;
}

} // namespace

BSMp3PlayerView::BSMp3PlayerView(BSMp3PlayerViewDelegate& delegate, QString title)
    : delegate_(delegate), title_(std::move(title)), startButton_(add<Button>()),
      passedTimeLabel_(addTimeLabel(*this, kHeight + 2)), remainTimeLabel_(addTimeLabel(*this, 268))
{
    setAccessibleName("播放器");
    resize({Metric::screenWidth, kHeight});
    setBackgroundColor(Color::bar);
    addHairline(Qt::TopEdge, Color::barSeparator);
    startButton_->setFrame(0, 0, kHeight, kHeight);
    startButton_->addHairline(Qt::RightEdge);
    startButton_->onTap = [this] { togglePlay(); };
    // Has to come before updateButtonStatus, which already uses progressView_.
    buildTrack();
    updateButtonStatus();
    showTimes({});
}

void BSMp3PlayerView::buildTrack()
{
    progressView_ = add<Slider>();
    progressView_->setAccessibleName("播放进度");
    progressView_->setFrame(100, 14, 170, 20);
    const auto timeAt = [this](double share) { return duration_cast<Time>(share * duration()); };
    progressView_->onChanged = [=, this](double share) {
        // Only the first change of a drag pauses. dragging_ is set before that, because pause
        // leads to updateProgress, which would otherwise pull the slider back to the player's
        // position.
        if (!std::exchange(dragging_, true))
            pause();
        showTimes(timeAt(share));
    };
    progressView_->onReleased = [=, this](double share) {
        // Cleared first, so that the seek below may move the slider and the times again. Playing
        // starts even if the sound was paused before the drag.
        dragging_ = false;
        playAtTime(timeAt(share));
    };
}

QString BSMp3PlayerView::timeToString(Time time)
{
    // The sign and any part of a second are dropped, and minutes run on past the hour: 3700 s
    // gives "61:40".
    const auto seconds = std::chrono::abs(time) / 1s;
    return QString("%1:%2").arg(seconds / 60).arg(seconds % 60, 2, 10, QChar('0'));
}

void BSMp3PlayerView::playFromWeb(const QUrl& url)
{
    BSDownloader::sharedInstance().addJob(std::make_shared<BSDownloadJob>("test.mp3", url, Paths::documents("mp3")));
}

void BSMp3PlayerView::setMp3Path(const QString& path)
{
    player_ = std::make_unique<SoundFile>(path);
    player_->onChanged = [this] { showState(); };
    player_->onFinished = [this] {
        showState();
        if (nowPlaying_)
            nowPlaying_->didSeek();
        delegate_.endAudio();
    };
    player_->onFailed = [this] {
        player_.reset();
        stop();
        delegate_.audioFailed();
    };
    showState();
}

void BSMp3PlayerView::setCaptions(Captions captions)
{
    captions_ = std::move(captions);
    showState();
}

// ---- Playing

void BSMp3PlayerView::play()
{
    if (player_)
        player_->play();
    showState();
}

void BSMp3PlayerView::pause()
{
    if (player_)
        player_->pause();
    showState();
}

void BSMp3PlayerView::stop()
{
    // Pausing comes first, as an update during play would make nowPlaying_ anew.
    pause();
    nowPlaying_.reset();
}

void BSMp3PlayerView::togglePlay()
{
    isPlaying() ? pause() : play();
}

void BSMp3PlayerView::seek(Time time)
{
    if (player_)
        player_->seek(time);
    showState();
    if (nowPlaying_)
        nowPlaying_->didSeek();
}

void BSMp3PlayerView::playAtTime(Time time)
{
    seek(time);
    play();
}

void BSMp3PlayerView::playAtCaption(int id)
{
    const auto time = captions_.timeFromTimeID(id);
    if (!time)
        return;
    playAtTime(*time);
    // playAtTime has just worked out currentCaption_ from the player's position, which may lie a
    // little short of the caption's start. Setting it to the id lets a quick next or previous
    // count from the caption that was asked for.
    currentCaption_ = id;
    delegate_.gotoCaption(id);
}

void BSMp3PlayerView::toggleLastCaption()
{
    if (hasLastCaption())
        playAtCaption(currentCaption_ - 1);
}

void BSMp3PlayerView::toggleNextCaption()
{
    if (hasNextCaption())
        playAtCaption(currentCaption_ + 1);
}

QJsonObject BSMp3PlayerView::audioState() const
{
    // isPaused is text and not a JSON boolean, so the reader has to compare it with "true" or
    // "false".
    return {{"time", qint64(position().count())}, {"isPaused", isPlaying() ? "false" : "true"}};
}

// ---- Showing

void BSMp3PlayerView::showState()
{
    updateButtonStatus();
    updateProgress();
}

void BSMp3PlayerView::updateProgress()
{
    const Time now = position();
    if (!dragging_) {
        progressView_->setValue(duration() > 0s ? 1.0 * now / duration() : 0);
        showTimes(now);
    }
    // Has to precede configNowPlayingInfoCenter, which derives from it whether there is a previous
    // or next track.
    currentCaption_ = captions_.captionFromTime(now);
    configNowPlayingInfoCenter();
    delegate_.audioStateChanged();
    if (!isPlaying())
        return progressTimer_.stop();

    if (captions_.count() > 0 && currentCaption_ <= captions_.count())
        delegate_.gotoCaption(currentCaption_);
    // With each second of the sound, and as a sentence begins: a caption that came a second late would be of no help.
    const Time nextSecond = std::chrono::floor<std::chrono::seconds>(now) + 1s;
    // At 3.4 s with a caption starting at 3.7 s, the wait is 300 ms; with the next caption at 4.5
    // s it is 600 ms, up to the full second. A caption only 10 ms away is given kShortestTick.
    const Time next = std::min(nextSecond, captions_.nextStartAfter(now).value_or(nextSecond));
    progressTimer_.start(std::max(next - now, kShortestTick), [this] { updateProgress(); });
}

void BSMp3PlayerView::showTimes(Time position)
{
    const bool known = duration() > 0s;
    // Whole seconds of both, so that the two figures change together.
    const auto passed = std::chrono::floor<std::chrono::seconds>(position);
    passedTimeLabel_->setText(known ? timeToString(passed) : "-:-");
    // For a sound of 65.4 s at 5.9 s, passed is 5 s and 60.4 s remain, shown as "0:05" and "1:00".
    remainTimeLabel_->setText(known ? timeToString(duration() - passed) : "-:-");
}

void BSMp3PlayerView::updateButtonStatus()
{
    startButton_->setPicture(Picture::named(isPlaying() ? "dict_pause_icon" : "dict_play_icon"));
    startButton_->setAccessibleName(isPlaying() ? "暂停" : "播放");
    startButton_->setEnabled(player_ != nullptr);
    // Needs a length and not just a file: with a duration of zero, any share of the track would
    // mean the start.
    progressView_->setEnabled(duration() > 0s);
}

void BSMp3PlayerView::configNowPlayingInfoCenter()
{
    const NowPlaying::State state{title_, "Kemlin云图书", isPlaying(), duration(), hasLastCaption(), hasNextCaption()};
    // Once made, it is updated during pauses too and lasts until stop. Only a playing sound
    // creates it, so loading a file does not yet claim the media keys.
    if (nowPlaying_)
        nowPlaying_->update(state);
    else if (isPlaying())
        nowPlaying_ = std::make_unique<NowPlaying>(static_cast<Remote&>(*this), state);
}
