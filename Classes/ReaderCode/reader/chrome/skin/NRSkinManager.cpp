#include "readerchrome/skin/NRSkinManager.h"

#include "books/MSSettings.h"
#include "core/Paths.h"
#include "core/PropertyList.h"
#include "readerchrome/skin/NRFontManager.h"
#include "readerchrome/util/HexColor.h"
#include "ui/view/PictureTable.h"

namespace {

bool isDictionary(const QVariant& value)
{
    return value.typeId() == QMetaType::QVariantMap;
}

bool isTallRetinaScreen()
{
    return Metric::scale() == 2 && Metric::screenHeight == 568;
}

/// The first of the names that is a picture.
Picture firstImageOf(const QStringList& names)
{
    for (const QString& name : names) {
        if (PictureTable::shared().has(name))
            return Picture::named(name);
    }
    return {};
}

} // namespace

NRSkinManager::Skin::Skin(const QString& name)
    : images(dictionaryForPlistName("skinImages", name)), fonts(dictionaryForPlistName("skinFonts", name)),
      colors(dictionaryForPlistName("skinColors", name)), others(dictionaryForPlistName("skinOthers", name))
{
}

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
    current_ = Skin(skinName());
}

QVariantMap NRSkinManager::dictionaryForPlistName(const QString& kind, const QString& skinName)
{
    const auto path = Files::inside(Paths::resources("reader/skins"), kind + skinName + ".plist");
    const QVariant read = path ? PropertyList::read(*path) : QVariant();
    return isDictionary(read) || skinName == kDefault ? read.toMap() : dictionaryForPlistName(kind, kDefault);
}

const QVariantMap& NRSkinManager::holderOf(const QString& code, QVariantMap Skin::*kind) const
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
    return firstImageOf({name});
}

Picture NRSkinManager::imageWithCodeName(const QString& code) const
{
    return firstImageOf({imageNameWithCodeName(code), default_.images.value(code).toString()});
}

Picture NRSkinManager::defaultImageWithCodeName(const QString& code) const
{
    return imageForName(default_.images.value(code).toString());
}

QString NRSkinManager::get568hImageName(QString name)
{
    if (const qsizetype scale = name.indexOf('@'); scale >= 0)
        return name.insert(scale, "-568h");
    if (!isTallRetinaScreen())
        return name;
    return name.insert(name.contains('.') ? name.indexOf('.') : name.size(), "-568h@2x");
}

Picture NRSkinManager::imageCompatibleWithCodeName(const QString& code) const
{
    if (!isTallRetinaScreen())
        return imageWithCodeName(code);
    const QString name = imageNameWithCodeName(code);
    const QString standard = default_.images.value(code).toString();
    return firstImageOf({get568hImageName(name), name, get568hImageName(standard), standard});
}

// ---- Colours

QColor NRSkinManager::colorWithCodeName(const QString& code, const QVariantMap& dictionary)
{
    const QVariant value = dictionary.value(code);
    if (isDictionary(value))
        return colorWithHexString(value.toMap().value("color").toString(), value.toMap().value("alpha").toDouble());
    return value.isValid() ? colorWithHexString(value.toString()) : QColor();
}

QColor NRSkinManager::colorWithCodeName(const QString& code) const
{
    return colorWithCodeName(code, holderOf(code, &Skin::colors));
}

QColor NRSkinManager::defaultColorWithCodeName(const QString& code) const
{
    return colorWithCodeName(code, default_.colors);
}

// ---- Fonts

std::optional<TextStyle> NRSkinManager::fontWithCodeName(const QString& code, const QVariantMap& dictionary)
{
    const auto plain = boldFontWithCodeName(code, dictionary);
    const QVariantMap fields = dictionary.value(code).toMap();
    if (const QString face = fields.value("name").toString(); plain && !face.isEmpty())
        return NRFontManager::fontWithFace(face, *plain);
    return plain && fields.value("bold").toBool() ? plain->bold() : plain;
}

std::optional<TextStyle> NRSkinManager::defaultFontWithCodeName(const QString& code) const
{
    return fontWithCodeName(code, default_.fonts);
}

TextStyle NRSkinManager::fontWithCodeName(const QString&) const
{
    return NRFontManager::sharedManager().inCurrentFace(NRFontManager::systemFontOfSize(20));
}

std::optional<TextStyle> NRSkinManager::boldFontWithCodeName(const QString& code, const QVariantMap& dictionary)
{
    const QVariant value = dictionary.value(code);
    const double size = (isDictionary(value) ? value.toMap().value("size") : value).toDouble();
    return size >= 1 ? std::optional(NRFontManager::systemFontOfSize(size)) : std::nullopt;
}

std::optional<TextStyle> NRSkinManager::boldFontWithCodeName(const QString& code) const
{
    return boldFontWithCodeName(code, holderOf(code, &Skin::fonts));
}

// ---- Others

QSizeF NRSkinManager::sizeWithCodeName(const QString& code, const QVariantMap& dictionary)
{
    const QVariantMap fields = dictionary.value(code).toMap();
    return {fields.value("x").toDouble(), fields.value("y").toDouble()};
}

QSizeF NRSkinManager::sizeWithCodeName(const QString& code) const
{
    return sizeWithCodeName(code, current_.others);
}

int NRSkinManager::activityIndicatorViewStyle() const
{
    const QString code = "otherKdpActivityIndicatorViewStyle";
    return holderOf(code, &Skin::others).value(code).toInt();
}
