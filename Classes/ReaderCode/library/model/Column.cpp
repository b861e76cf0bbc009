/*
 * Ties book types to file extensions and icon names in one table, searched by extension for a file
 * name and by type for an icon. The other methods test the status of a shelf entry and edit the
 * values attached to it.
 */
#include "books/model/Column.h"

#include <QFileInfo>

#include <algorithm>

namespace {

struct KnownType {
    BookFileType type;
    const char* extension;
    const char* icon;
};

constexpr KnownType kKnownTypes[] = {
    {BookFileType::Epub, "epub", "home_epub"}, {BookFileType::Txt, "txt", "home_txt"},
    {BookFileType::Doc, "doc", "home_doc"},    {BookFileType::Docx, "docx", "home_doc"},
    {BookFileType::Ppt, "ppt", "home_ppt"},    {BookFileType::Pptx, "pptx", "home_ppt"},
    {BookFileType::Pdf, "pdf", "home_pdf"},
};

} // namespace

std::optional<BookFileType> bookFileTypeOf(const QString& fileName)
{
    // Only what follows the last dot counts, in lower case like the table, so "Notes.v2.TXT" gives
    // Txt.
    const auto known = std::ranges::find(kKnownTypes, QFileInfo(fileName).suffix().toLower(), &KnownType::extension);
    return known == std::end(kKnownTypes) ? std::nullopt : std::optional(known->type);
}

bool Column::isBookColumn() const
{
    return roskEntryStatus.type == RoskEntryStatus::kBook || roskEntryStatus.type == RoskEntryStatus::kOtherBook;
}

QString Column::iconName() const
{
    const auto known = std::ranges::find(kKnownTypes, fileType, &KnownType::type);
    return known == std::end(kKnownTypes) ? QString() : known->icon;
}

void Column::setUserData(const QString& key, const QVariant& data)
{
    // A valid value under a null key is dropped; an empty key that is not null is stored.
    if (!data.isValid())
        userData.remove(key);
    else if (!key.isNull())
        userData.insert(key, data);
}
