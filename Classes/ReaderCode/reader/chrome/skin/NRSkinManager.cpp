/*
 * Looks up pictures, colours and other values by code name in two sets of dictionaries, the
 * current skin's and the default's. A missing file is replaced while a set is read, a missing key
 * at each look-up through holderOf(), and a picture that cannot be found once more in
 * imageWithCodeName(). changeSkin() replaces the current set only; values handed out earlier stay
 * as they were.
 */
#include "readerchrome/skin/NRSkinManager.h"

#include "books/MSSettings.h"
#include "core/Paths.h"
#include "core/PropertyList.h"
#include "readerchrome/skin/NRFontManager.h"
#include "readerchrome/util/HexColor.h"
#include "ui/controls/TextField.h"
#include "ui/view/PictureTable.h"

namespace {

bool isDictionary(const QVariant& value)
{
    return value.typeId() == QMetaType::QVariantMap;
}

} // namespace

NRSkinManager::Skin::Skin(const QString& name)
    : images(dictionaryForPlistName("skinImages", name)), fonts(dictionaryForPlistName("skinFonts", name)),
      colors(dictionaryForPlistName("skinColors", name)), others(dictionaryForPlistName("skinOthers", name))
{
}

// skinName() reads the setting and no member, so it can be called while current_ is still to be
// built.
NRSkinManager::NRSkinManager() : current_(skinName()), default_(kDefault) {}

NRSkinManager& NRSkinManager::sharedManager()
{
    static NRSkinManager manager;
    return manager;
}

QString NRSkinManager::skinName() const
{
    return MSSettings::valueForSkinName();
}

void NRSkinManager::changeSkin(const QString& name)
{
    MSSettings::setValueForSkinName(name);
    // Reads the name back from the setting, so the set in use is that of the name skinName()
    // reports.
    current_ = Skin(skinName());
}

QVariantMap NRSkinManager::dictionaryForPlistName(const QString& kind, const QString& skinName)
{
    const auto path = Files::inside(Paths::resources("reader/skins"), kind + skinName + ".plist");
    const QVariant read = path ? PropertyList::read(*path) : QVariant();
    // The default skin ends the recursion: if its own file is missing or holds no dictionary,
    // toMap() gives an empty map. For "skinColors" and "Night" the file is skinColorsNight.plist,
    // then skinColorsDefault.plist.
    return isDictionary(read) || skinName == kDefault ? read.toMap() : dictionaryForPlistName(kind, kDefault);
}

const QVariantMap& NRSkinManager::holderOf(const QString& code, QVariantMap Skin::* kind) const
{
    return (current_.*kind).contains(code) ? current_.*kind : default_.*kind;
}

// ---- Pictures

QString NRSkinManager::imageNameWithCodeName(const QString& code) const
{
    return holderOf(code, &Skin::images).value(code).toString();
}

Picture NRSkinManager::imageForName(const QString& name)
{
    return PictureTable::shared().has(name) ? Picture::named(name) : Picture();
}

Picture NRSkinManager::imageWithCodeName(const QString& code) const
{
    // holderOf() stops at the current skin once that has the key, even if the picture it names is
    // not in the table, so the default's name is tried here.
    const Picture current = imageForName(imageNameWithCodeName(code));
    return current.isNull() ? imageForName(default_.images.value(code).toString()) : current;
}

// ---- Colours

QColor NRSkinManager::colorWithCodeName(const QString& code, const QVariantMap& dictionary)
{
    const QVariant value = dictionary.value(code);
    // An entry is either a plain hex string or a dictionary of "color" and "alpha". A dictionary
    // without "alpha" reads as 0, which is fully transparent, while a plain string is opaque.
    if (isDictionary(value))
        return colorWithHexString(value.toMap().value("color").toString(), value.toMap().value("alpha").toDouble());
    return value.isValid() ? colorWithHexString(value.toString()) : QColor();
}

QColor NRSkinManager::colorWithCodeName(const QString& code) const
{
    return colorWithCodeName(code, holderOf(code, &Skin::colors));
}

// ---- Others

int NRSkinManager::activityIndicatorViewStyle() const
{
    const QString code = "otherKdpActivityIndicatorViewStyle";
    // With no entry in either skin this is 0.
    return holderOf(code, &Skin::others).value(code).toInt();
}

void NRSkinManager::setCurrentSkinOfSearchBar(TextField& field) const
{
    field.useSearchLook();
    field.setBackgroundColor(colorWithCodeName("colorKdpSearchBarField"));
    field.setPlaceholderColor(colorWithCodeName("colorKdbkCategoryCellDetail"));
    field.setTextColor(colorWithCodeName("colorKdpSearchBarText"));
    field.setStyle(NRFontManager::sharedManager().inCurrentFace(Type::value));
}
