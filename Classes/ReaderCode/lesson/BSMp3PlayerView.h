#pragma once

#include "lesson/Captions.h"
#include "media/NowPlaying.h"
#include "media/SoundFile.h"
#include "ui/view/View.h"

#include <QJsonObject>

class Button;
class Label;
class Slider;

class BSMp3PlayerViewDelegate {
public:
    virtual ~BSMp3PlayerViewDelegate() = default;

    /// May come again for the same one.
    virtual void gotoCaption(int id) {}
    virtual void endAudio() {}
    virtual void audioStateChanged() {}
    /// The file is missing or no sound.
    virtual void audioFailed() {}
};

/// The bar at the bottom of a lesson. It plays one file and follows its captions, and from the first sound until
/// `stop` it is the desktop's media player, whose tracks are the captions.
class BSMp3PlayerView : public View, private NowPlaying::Remote {
public:
    using Time = SoundFile::Time;

    /// `title` is what the desktop shows.
    BSMp3PlayerView(BSMp3PlayerViewDelegate& delegate, QString title);

    /// "1:05"
    static QString timeToString(Time time);
    /// Has the store's downloader fetch a sound into Documents/mp3.
    static void playFromWeb(const QUrl& url);

    void setMp3Path(const QString& path);
    void setCaptions(Captions captions);

    // Without a file, these do nothing.
    void play() override;
    void pause() override;
    /// Pauses, and gives the media keys back.
    void stop();
    void togglePlay();
    void playAtTime(Time time);
    /// An unknown id changes nothing.
    void playAtCaption(int id);
    void toggleLastCaption();
    void toggleNextCaption();

    bool isPlaying() const { return player_ && player_->isPlaying(); }
    Time position() const override { return player_ ? player_->position() : Time(); }
    Time duration() const { return player_ ? player_->duration() : Time(); }
    /// As pages read it.
    QJsonObject audioState() const;

private:
    void previous() override { toggleLastCaption(); }
    void next() override { toggleNextCaption(); }
    void seek(Time time) override;

    void buildTrack();
    void showState();
    void updateProgress();
    void updateButtonStatus();
    void configNowPlayingInfoCenter();
    void showTimes(Time position);
    bool hasLastCaption() const { return currentCaption_ > 0; }
    bool hasNextCaption() const { return currentCaption_ < captions_.count() - 1; }

    BSMp3PlayerViewDelegate& delegate_;
    const QString title_;
    Button* startButton_;
    Label* passedTimeLabel_;
    Label* remainTimeLabel_;
    Slider* progressView_ = nullptr;
    std::unique_ptr<SoundFile> player_;
    std::unique_ptr<NowPlaying> nowPlaying_;
    Captions captions_;
    int currentCaption_ = 0;
    bool dragging_ = false;
    Timer progressTimer_;
};
