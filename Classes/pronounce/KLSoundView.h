#pragma once

#include "pronounce/WebMp3Player.h"
#include "ui/view/Animation.h"
#include "ui/view/View.h"

/// The round badge with a loudspeaker that lies over the window while a pronunciation is fetched and played.
class KLSoundView : public View {
public:
    /// Plays `audio` for `owner` as `WebMp3Player::play` does, under the badge. False when it does not begin.
    static bool pronounce(Owner owner, const WebMp3Player::Audio& audio);
    /// Ends the sound, whoever plays it, and takes the badge away.
    static void interrupt();
    /// Only the badge, for 1.6 s, however long the sound takes. False while another shows.
    static bool showBriefly(Owner owner);

    ~KLSoundView() override;

private:
    explicit KLSoundView(Owner owner);

    void appear(Timing timing);
    void followSound();
    void leaveUnlessPlaying();
    void leave(Timing timing);
    void hideSoundView();

    Owner owner_;
    Owner::Hook hook_ = 0;
    bool leaving_ = false;
};
