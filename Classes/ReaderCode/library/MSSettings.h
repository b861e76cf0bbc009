#pragma once

#include <QString>

/// The reader's preferences. Reading one that is absent stores its default, which then outlasts a change of defaults.
namespace MSSettings {

/// The numbers of these three are stored.
enum class PageMode { PageByPage = 0, SectionBySection = 1 };
enum class Theme { Parchment = 0, Green = 1, White = 2, Pink = 3 };
enum class HighlightColor { Yellow = 1, Blue = 2, Pink = 3, Green = 4, Red = 5, Purple = 6 };

bool valueForNight();
void setValueForNight(bool night);

/// An empty name restores the default, here and for the skin.
QString valueForFontDesc();
void setValueForFontDesc(const QString& name);

QString valueForSkinName();
void setValueForSkinName(const QString& name);

PageMode valueForBookPageMode();
void setValueForBookPageMode(PageMode mode);

/// The level of PageLayout.
int valueForBookFontSize();
void setValueForBookFontSize(int level);

HighlightColor valueForBookHighlightColor();
void setValueForBookHighlightColor(HighlightColor color);

Theme valueForBookTheme();
void setValueForBookTheme(Theme theme);

} // namespace MSSettings
