/*
 * Keeps the reader's preferences as typed settings, each with a key and a default, behind plain
 * functions. Getters go through pinned(), and enums are turned into their numbers on the way in
 * and back again on the way out.
 */
#include "books/MSSettings.h"

#include "core/Setting.h"

namespace {

// The keys name values already stored on the device, so renaming one would lose the reader's
// choice and bring back the default.
const Setting<bool> nightSetting{"kKeyForNight", false};
const Setting<QString> fontNameSetting{"kKeyForFontName", "ReaderSans"};
const Setting<QString> skinNameSetting{"kKeyForSkinName", "Default"};
const Setting<int> pageModeSetting{"kKeyForPageModal", int(MSSettings::PageMode::SectionBySection)};
const Setting<int> fontSizeSetting{"K_BOOKFONT_SIZE", 4};
const Setting<int> highlightColorSetting{"K_BOOK_COLOR", int(MSSettings::HighlightColor::Yellow)};
const Setting<int> themeSetting{"K_BOOK_THEME", int(MSSettings::Theme::Parchment)};

} // namespace

namespace MSSettings {

bool valueForNight()
{
    return nightSetting.pinned();
}

void setValueForNight(bool night)
{
    nightSetting.set(night);
}

QString valueForFontDesc()
{
    return fontNameSetting.pinned();
}

void setValueForFontDesc(const QString& name)
{
    // Clearing drops the stored name, and the next read then pins the default of that time.
    name.isEmpty() ? fontNameSetting.clear() : fontNameSetting.set(name);
}

QString valueForSkinName()
{
    return skinNameSetting.pinned();
}

void setValueForSkinName(const QString& name)
{
    name.isEmpty() ? skinNameSetting.clear() : skinNameSetting.set(name);
}

PageMode valueForBookPageMode()
{
    // The stored number is cast straight back, so 1 reads as SectionBySection. Giving the
    // enumerators new numbers would change what earlier choices mean.
    return PageMode(pageModeSetting.pinned());
}

void setValueForBookPageMode(PageMode mode)
{
    pageModeSetting.set(int(mode));
}

int valueForBookFontSize()
{
    return fontSizeSetting.pinned();
}

void setValueForBookFontSize(int level)
{
    // The level is stored as given, without clamping.
    fontSizeSetting.set(level);
}

HighlightColor valueForBookHighlightColor()
{
    return HighlightColor(highlightColorSetting.pinned());
}

void setValueForBookHighlightColor(HighlightColor color)
{
    highlightColorSetting.set(int(color));
}

Theme valueForBookTheme()
{
    return Theme(themeSetting.pinned());
}

void setValueForBookTheme(Theme theme)
{
    themeSetting.set(int(theme));
}

} // namespace MSSettings
