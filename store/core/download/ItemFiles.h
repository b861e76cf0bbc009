#pragma once

#include <QString>

#include <optional>

/// Where an item's files lie. Only a usable id gets one of these, so no id can lead file work astray.
class ItemFiles {
public:
    static std::optional<ItemFiles> of(const QString& bookId);
    /// The folder that packages are downloaded into.
    static QString downPath();

    const QString& bookId() const { return bookId_; }
    /// The downloaded package, until it is installed.
    QString filePath() const;
    /// Where the package is unpacked and checked.
    QString tmpPath() const;
    /// The installed lesson, or the library's folder of the e-book.
    QString folder() const;

    /// Some version is installed, whatever has become of a later download.
    bool isInstalled() const;

private:
    explicit ItemFiles(QString bookId) : bookId_(std::move(bookId)) {}

    QString bookId_;
};
