/*
 * Keeps the stored typeface to one of two known names and turns text styles into that face. The
 * setting is read at each call, so a new face holds from the next style asked for.
 */
#include "readerchrome/skin/NRFontManager.h"

#include "books/MSSettings.h"

NRFontManager& NRFontManager::sharedManager()
{
    static NRFontManager manager;
    return manager;
}

NRFontManager::NRFontManager()
{
    if (currentFontDesc() != kReaderFace)
        MSSettings::setValueForFontDesc(kSystemFace);
}

QString NRFontManager::currentFontDesc() const
{
    return MSSettings::valueForFontDesc();
}

std::optional<TextStyle> NRFontManager::fontWithFace(const QString& desc, TextStyle style)
{
    if (desc != kReaderFace && desc != kSystemFace)
        return std::nullopt;
    style.family = desc == kReaderFace ? TextStyle::Family::Serif : TextStyle::Family::Sans;
    return style;
}

TextStyle NRFontManager::inCurrentFace(TextStyle style) const
{
    // A name stored since the constructor ran may be neither of the two; the style then stays as
    // it is.
    return fontWithFace(currentFontDesc(), style).value_or(style);
}
