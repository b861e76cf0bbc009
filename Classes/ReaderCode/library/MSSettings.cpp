#include "books/MSSettings.h"

#include "core/UserDefaults.h"

namespace {

struct Setting {
    const char* key;
    QVariant standard;

    QVariant value() const
    {
        if (!UserDefaults::standard().contains(key))
            set(standard);
        return UserDefaults::standard().value(key);
    }

    void set(const QVariant& value) const { UserDefaults::standard().set(key, value); }
    void setName(const QString& name) const { set(name.isEmpty() ? QVariant() : name); }
};

const Setting kNight{"kKeyForNight", false};
const Setting kFontName{"kKeyForFontName", "ReaderSans"};
const Setting kSkinName{"kKeyForSkinName", "Default"};
const Setting kPageMode{"kKeyForPageModal", int(MSSettings::PageMode::SectionBySection)};
const Setting kFontSize{"K_BOOKFONT_SIZE", 4};
const Setting kHighlightColor{"K_BOOK_COLOR", int(MSSettings::HighlightColor::Yellow)};
const Setting kTheme{"K_BOOK_THEME", int(MSSettings::Theme::Parchment)};

} // namespace

namespace MSSettings {

bool valueForNight()
{
    return kNight.value().toBool();
}

void setValueForNight(bool night)
{
    kNight.set(night);
}

QString valueForFontDesc()
{
    return kFontName.value().toString();
}

void setValueForFontDesc(const QString& name)
{
    kFontName.setName(name);
}

QString valueForSkinName()
{
    return kSkinName.value().toString();
}

void setValueForSkinName(const QString& name)
{
    kSkinName.setName(name);
}

PageMode valueForBookPageMode()
{
    return PageMode(kPageMode.value().toInt());
}

void setValueForBookPageMode(PageMode mode)
{
    kPageMode.set(int(mode));
}

int valueForBookFontSize()
{
    return kFontSize.value().toInt();
}

void setValueForBookFontSize(int level)
{
    kFontSize.set(level);
}

HighlightColor valueForBookHighlightColor()
{
    return HighlightColor(kHighlightColor.value().toInt());
}

void setValueForBookHighlightColor(HighlightColor color)
{
    kHighlightColor.set(int(color));
}

Theme valueForBookTheme()
{
    return Theme(kTheme.value().toInt());
}

void setValueForBookTheme(Theme theme)
{
    kTheme.set(int(theme));
}

} // namespace MSSettings
