#include "readerchrome/skin/NRFontManager.h"

#include "books/MSSettings.h"
#include "ui/view/Fonts.h"

namespace {

const QString kReaderFontName = QStringLiteral("阅读黑体");
const QString kSystemFontName = QStringLiteral("系统字体");

bool isBuiltIn(const QString& name)
{
    return name == kReaderFontName || name == kSystemFontName;
}

} // namespace

NRFontManager& NRFontManager::sharedManager()
{
    static NRFontManager manager;
    return manager;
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
    return fontWithFace(currentFontDesc(), style).value_or(style);
}

void NRFontManager::initFontArray()
{
    fontArray_ = {{.name = kReaderFontName, .desc = kReaderFace},
                  {.name = kSystemFontName, .desc = kSystemFace, .path = QString("")}};
    if (!find(&Entry::desc, currentFontDesc()))
        MSSettings::setValueForFontDesc(kSystemFace);
}

const NRFontManager::Entry* NRFontManager::find(QString Entry::*field, const QString& value) const
{
    const auto found = std::ranges::find(fontArray_, value, field);
    return found == fontArray_.end() ? nullptr : &*found;
}

QString NRFontManager::currentFontDesc() const
{
    return MSSettings::valueForFontDesc();
}

void NRFontManager::setCurrentFontByName(const QString& name)
{
    if (name == currentFontName())
        return;
    if (!isBuiltIn(name)) {
        unRigisterFontWithFontName(currentFontName());
        registerFontWithFontName(name);
    }
    MSSettings::setValueForFontDesc(getFontDescFromName(name));
}

bool NRFontManager::isSystemFont(const QString& name)
{
    return name == kSystemFontName;
}

QString NRFontManager::getNameFromDesc(const QString& desc) const
{
    const Entry* entry = find(&Entry::desc, desc);
    return entry ? entry->name : kSystemFontName;
}

QString NRFontManager::getFontDescFromName(const QString& name) const
{
    const Entry* entry = find(&Entry::name, name);
    return entry ? entry->desc : kSystemFace;
}

std::optional<QString> NRFontManager::getFontNamehByFontDesc(const QString& desc) const
{
    const Entry* entry = desc == kSystemFace ? nullptr : find(&Entry::desc, desc);
    return entry ? std::optional(entry->name) : std::nullopt;
}

std::optional<QString> NRFontManager::getFontPathByFontDesc(const QString& desc) const
{
    const Entry* entry = find(&Entry::desc, desc);
    return entry && !isBuiltIn(entry->name) ? entry->path : std::nullopt;
}

void NRFontManager::setFontDesc(const QString& desc, const QString& fontName)
{
    if (const auto found = std::ranges::find(fontArray_, fontName, &Entry::name); found != fontArray_.end())
        found->desc = desc;
}

void NRFontManager::registerFontWithFontName(const QString& name)
{
    if (isBuiltIn(name) || registered_.contains(name))
        return;
    const auto path = getFontPathByFontDesc(getFontDescFromName(name));
    if (!path || !QFileInfo(*path).isFile()) {
        qWarning("Failed to load font. Data at path is null");
        return;
    }
    const QString family = Fonts::registerFile(*path);
    if (family.isEmpty()) {
        qWarning().noquote() << "Failed to load font:" << *path;
        return;
    }
    registered_.insert(name, *path);
    setFontDesc(family, name);
}

void NRFontManager::unRigisterFontWithFontName(const QString& name)
{
    if (registered_.contains(name) && !Fonts::unregisterFile(registered_.take(name)))
        qWarning().noquote() << "Failed to unload font:" << name;
}
