/*
 * Keeps one shared list of typefaces and translates between an entry's name, its face and its
 * file. The choice itself is stored in MSSettings as a face, so the current name is looked up anew
 * at each call. Choosing a font outside the built-in two registers its file first, which can
 * change the entry's face, and stores the face after that.
 */
#include "readerready/FontChoice.h"

#include "books/MSSettings.h"
#include "readerchrome/skin/NRFontManager.h"
#include "ui/view/Fonts.h"

namespace {

const QString kReaderFontName = QStringLiteral("阅读黑体");
const QString kSystemFontName = QStringLiteral("系统字体");

bool isBuiltIn(const QString& name)
{
    return name == kReaderFontName || name == kSystemFontName;
}

} // namespace

FontChoice& FontChoice::shared()
{
    static FontChoice choice;
    return choice;
}

void FontChoice::initFontArray()
{
    fontArray_ = {{.name = kReaderFontName, .desc = NRFontManager::kReaderFace},
                  {.name = kSystemFontName, .desc = NRFontManager::kSystemFace, .path = QString("")}};
    if (!find(&Entry::desc, MSSettings::valueForFontDesc()))
        MSSettings::setValueForFontDesc(NRFontManager::kSystemFace);
}

// `field` picks the member to compare, and the first match wins. The pointer goes into fontArray_,
// so it must not be kept across a change of the list.
const FontChoice::Entry* FontChoice::find(QString Entry::* field, const QString& value) const
{
    const auto found = std::ranges::find(fontArray_, value, field);
    return found == fontArray_.end() ? nullptr : &*found;
}

QString FontChoice::currentFontName() const
{
    return getNameFromDesc(MSSettings::valueForFontDesc());
}

void FontChoice::setCurrentFontByName(const QString& name)
{
    if (name == currentFontName())
        return;
    if (!isBuiltIn(name)) {
        // The current name comes from the stored face, so the old font has to be released before
        // the new face is stored.
        unRigisterFontWithFontName(currentFontName());
        registerFontWithFontName(name);
    }
    // Looked up only now, because registering may have put the family from the file into the
    // entry.
    MSSettings::setValueForFontDesc(getFontDescFromName(name));
}

bool FontChoice::isSystemFont(const QString& name)
{
    return name == kSystemFontName;
}

QString FontChoice::getNameFromDesc(const QString& desc) const
{
    const Entry* entry = find(&Entry::desc, desc);
    return entry ? entry->name : kSystemFontName;
}

QString FontChoice::getFontDescFromName(const QString& name) const
{
    const Entry* entry = find(&Entry::name, name);
    return entry ? entry->desc : NRFontManager::kSystemFace;
}

std::optional<QString> FontChoice::getFontNamehByFontDesc(const QString& desc) const
{
    const Entry* entry = desc == NRFontManager::kSystemFace ? nullptr : find(&Entry::desc, desc);
    return entry ? std::optional(entry->name) : std::nullopt;
}

std::optional<QString> FontChoice::getFontPathByFontDesc(const QString& desc) const
{
    const Entry* entry = find(&Entry::desc, desc);
    // The system's entry has an empty path, but as a built-in font it answers nothing here, so no
    // one tries to load it.
    return entry && !isBuiltIn(entry->name) ? entry->path : std::nullopt;
}

void FontChoice::setFontDesc(const QString& desc, const QString& fontName)
{
    if (const auto found = std::ranges::find(fontArray_, fontName, &Entry::name); found != fontArray_.end())
        found->desc = desc;
}

void FontChoice::registerFontWithFontName(const QString& name)
{
    if (isBuiltIn(name) || registered_.contains(name))
        return;
    const auto path = getFontPathByFontDesc(getFontDescFromName(name));
    // On either failure below, the entry keeps its face and no file is recorded, so a later call
    // tries again.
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

void FontChoice::unRigisterFontWithFontName(const QString& name)
{
    // A name that was not registered passes silently. take() forgets the file even if unloading
    // fails, so the name can be registered again.
    if (registered_.contains(name) && !Fonts::unregisterFile(registered_.take(name)))
        qWarning().noquote() << "Failed to unload font:" << name;
}
