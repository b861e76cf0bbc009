/*
 * Gathers the colours that the reader's controls share and applies them to buttons, sliders and
 * segmented controls. The members are read once, in the constructor, so a palette is a picture of
 * the skin at that time and has to be built anew after a change.
 */
#include "readerchrome/skin/SkinPalette.h"

#include "kit/widgets/PBCustomSegmentedControl.h"
#include "readerchrome/skin/NRSkinManager.h"
#include "ui/controls/Button.h"
#include "ui/controls/Slider.h"

SkinPalette::SkinPalette()
    : ground(skinColor("colorKdbkPageSlideBackground")), bar(skinColor("colorkdcmNavBackgroundLight")),
      line(skinColor("colorKdbkBarLine")), icon(skinColor("colorKdbkBarIcon")), idle(skinColor("colorKdbkBarIdle")),
      disabled(skinColor("colorKdbkBarDisabled")), accent(skinColor("colorKdbkAccent"))
{
}

void SkinPalette::dress(Button& button, const Picture& picture) const
{
    // The same picture serves both states, told apart by tint alone.
    button.setPicture(picture.tinted(icon));
    button.setPicture(picture.tinted(disabled), Button::State::Disabled);
}

void SkinPalette::dress(Slider& slider) const
{
    // Track and thumb are looked up now, the accent when the palette was built; an old palette
    // would mix two skins.
    slider.setTint({accent, skinColor("colorKdbkSliderTrack"), skinColor("colorKdbkSliderThumb")});
}

void SkinPalette::dress(PBCustomSegmentedControl& chooser) const
{
    chooser.setColors({.ground = bar,
                       .ink = skinColor("colorOfflineButtonTextNormal"),
                       .chosenGround = accent,
                       .chosenInk = skinColor("colorOfflineButtonTextDisabled"),
                       .line = skinColor("colorKdbkChooserLine")});
}
