#pragma once

#include "media/AudioPlayer.h"

#include <QUrl>

#include <variant>

/// The one player through which every screen pronounces a word or a sentence. Main thread only.
///
/// Every sound ends in "kPlayMp3Sucess" or "kPlayMp3Fail", never inside the call, unless another sound replaces it or
/// it is stopped. Screens that want the speaker overlay play through `KLSoundView`.
class WebMp3Player {
public:
    /// What the querier answers for a pronunciation: nothing, a voice pack's bytes, or an address.
    using Audio = std::variant<std::monostate, QByteArray, QUrl>;

    static WebMp3Player& sharedInstance();

    /// Plays bytes or an address; nothing at all fails like a sound that cannot be played.
    void play(const Audio& audio);
    /// Downloads the sound whole, then plays it. The last good download is kept, so a second press plays at once.
    void playUrl(const QUrl& url);
    /// The same, counted as one use of the voice in the usage statistics.
    void playCountedUrl(const QUrl& url);
    void playData(const QByteArray& mp3);
    /// The packaged sound of a shake. The last download stays.
    void playShake();
    /// Ends the sound or its download without a notice.
    void stop();

    bool isPlaying() const { return player_.isPlaying(); }
    /// Downloading or playing.
    bool isBusy() const { return downloading_ || isPlaying(); }

private:
    WebMp3Player();
    void download(const QUrl& url);
    void forgetDownload();
    void didFinish(bool played);

    AudioPlayer player_;
    QUrl currentUrl_;
    QByteArray mp3Data_;
    bool downloading_ = false;
    Lifetime download_;
};
