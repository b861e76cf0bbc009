#pragma once

#include "pronounce/WebMp3Player.h"
#include "ui/view/Animation.h"
#include "ui/view/View.h"

/// The round badge with a loudspeaker that lies over the window while a pronunciation is fetched and played.
class KLSoundView : public View {
public:
    /// Plays `audio` under the badge, and says so in a toast when it fails. While a sound plays or the badge shows, it
    /// does nothing and answers false. The badge goes with `owner`: a screen passes `whileActive()`.
    static bool pronounce(Owner owner, const WebMp3Player::Audio& audio);
    /// Ends the sound and takes the badge away, so that `pronounce` is free.
    static void interrupt();
    /// Only the badge, for 1.6 s, however long the sound takes. False while another shows.
    static bool showBriefly(Owner owner);
    /// Whether a sound plays or the badge shows.
    static bool isBusy();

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
