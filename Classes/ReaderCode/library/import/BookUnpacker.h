#pragma once

#include "books/db/MainDB.h"
#include "books/epub/OpfPackage.h"
#include "books/import/ImportResult.h"

/// Makes, in a folder of its own, all that the library will hold of a book file. It changes nothing else.
class BookUnpacker {
public:
    /// `entry` has the book's id, file type and file name. `folder` does not exist yet; it will become `finalFolder`.
    BookUnpacker(QString source, Column entry, QString folder, QString finalFolder);

    std::optional<ImportError> run();

    /// With what the book says about itself.
    const Column& entry() const { return entry_; }
    const MainDB::Catalogs& catalogs() const { return catalogs_; }

private:
    std::optional<ImportError> unpackEpub();
    std::optional<ImportError> convertText();
    void listDocument();
    QList<TocEntry> readContents(const OpfPackage& package) const;
    void describe(const OpfPackage& package);
    bool cutLongPages();
    std::optional<ImportError> makeCatalogs();
    bool removeFalsePages() const;
    bool fitStyleSheets() const;
    QByteArray read(const QString& path) const;

    const QString source_;
    Column entry_;
    const QString folder_;
    const QString finalFolder_;
    BookCatalog parsed_;
    MainDB::Catalogs catalogs_;
};
