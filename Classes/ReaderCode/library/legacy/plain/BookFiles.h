#pragma once

#include "books/model/BookCatalog.h"

/// The files of one copy of a book, by their names alone: no catalog is asked. Where there is no full book, the pages
/// are those of the trial copy. No path leads out of the book's folder: there is none then.
///
/// Nothing calls it yet: it names files as older book libraries did.
class BookFiles {
public:
    using Path = std::optional<QString>;

    explicit BookFiles(QString bookId, CatalogType type = CatalogType::Full);

    /// Nothing when it is not there.
    Path folder() const;
    QString getBookEpubPath() const { return besideFolder(".epub"); }
    QString getBookContainerPath() const { return besideFolder(".roskbookcontainer"); }

    Path getCatalogLocalFilePath(const QString& catalogPath) const;
    /// A section that has not been downloaded shows a page that comes with the app, which `filePath` then names.
    Path getSectionLocalFilePath(const QString& catalogPath, const QString& filePath, bool unavailable = false) const;
    /// The user's copy of a page.
    Path getBookSectionHtmlFilePathForSave(const QString& catalogPath, const QString& sectionPath) const;

    /// The page of a section that names no file: the user's copy, unless that is missing or empty.
    QString numberedPage(int indexId) const;
    QString numberedPageForSave(int indexId) const;

    /// `encoding` is a name that QStringConverter knows. Nothing, or false, when the text does not fit it.
    static std::optional<QString> stringWithContentsOfBookFile(const QString& path, const char* encoding);
    static bool writeStringToBookFile(const QString& path, const QString& text, const char* encoding);

private:
    QString besideFolder(const QString& suffix) const;
    QString numberedPageOf(const QString& prefix, int indexId) const;

    const QString bookId_;
    const CatalogType type_;
};
