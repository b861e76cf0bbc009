#pragma once

#include "media/AudioPlayer.h"

#include <QUrl>

#include <variant>

/// The one player through which every screen pronounces a word or a sentence. Main thread only.
///
/// Every sound ends in "kPlayMp3Sucess" or "kPlayMp3Fail", never inside the call, unless another sound replaces it or
/// it is stopped.
class WebMp3Player {
public:
    /// What the querier answers for a pronunciation: nothing, a voice pack's bytes, or an address.
    using Audio = std::variant<std::monostate, QByteArray, QUrl>;

    static WebMp3Player& sharedInstance();

    /// How screens play, or through `KLSoundView` when they want the speaker overlay. The sound ends with `owner`, for
    /// which a screen passes `whileActive()`, and a toast says when it fails. Any other sound gives way; one that is
    /// being fetched for the same wish goes on, and the answer is false.
    bool play(Owner owner, const Audio& audio);
    /// The same, counted as one use of the voice in the usage statistics.
    void playCounted(Owner owner, const QUrl& url);

    /// Plays bytes or an address; nothing at all fails like a sound that cannot be played.
    void play(const Audio& audio);
    /// Downloads the sound whole, then plays it. The last good download is kept, so a second press plays at once.
    void playUrl(const QUrl& url);
    void playData(const QByteArray& mp3);
    /// The packaged sound of a shake. The last download stays.
    void playShake();
    /// Ends the sound or its download without a notice.
    void stop();

    bool isPlaying() const { return player_.isPlaying(); }
    /// Downloading or playing.
    bool isBusy() const { return downloading_ || isPlaying(); }

private:
    /// What a screen has asked for and has not heard to its end.
    struct Wish {
        Audio audio;
        Owner owner;
        Owner::Hook hook;
    };

    WebMp3Player();
    void download(const QUrl& url);
    void forgetDownload();
    void forgetWish();
    void didFinish(bool played);

    AudioPlayer player_;
    QUrl currentUrl_;
    QByteArray mp3Data_;
    bool downloading_ = false;
    std::optional<Wish> wish_;
    Lifetime download_;
};
