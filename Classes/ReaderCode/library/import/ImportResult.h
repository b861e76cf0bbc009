#pragma once

#include "books/model/Column.h"

enum class ImportError {
    UnsupportedType,
    /// The book id or the display name cannot name a place in the library.
    BadName,
    /// The source is missing or cannot be opened.
    Unreadable,
    Damaged,
    /// It names files outside itself.
    Unsafe,
    /// Its pages are encrypted for another shop's reader.
    Encrypted,
    TooLarge,
    NoPages,
    /// Most often a full disk.
    CannotWrite,
};

/// The shelf entry of an imported book, or why there is none. After a failure the library is as it was.
class ImportResult {
public:
    ImportResult(Column column) : column_(std::move(column)) {}
    ImportResult(ImportError error) : error_(error) {}

    explicit operator bool() const { return !error_; }
    const Column& column() const { return column_; }
    std::optional<ImportError> error() const { return error_; }
    /// For people; empty on success.
    QString reason() const;

private:
    Column column_;
    std::optional<ImportError> error_;
};

/// What becomes of the source file.
enum class ImportMode {
    Copy,
    /// It is used up: removed once the book is on the shelf, or when the given entry is there already. A download's
    /// own folder goes with it, unless another book file is in there. After a failure it stays.
    Move,
    /// Moved, but the given entry replaces the one on the shelf, and is not marked as local or given the display name.
    Replace,
};

struct ImportOptions {
    ImportMode by = ImportMode::Copy;
    /// An entry to fill in. Its entryId is the book id; without one that is the file's name, less ".epub".
    Column column;
    /// The entry's title, and the name of the file in the library.
    QString displayName;
};
