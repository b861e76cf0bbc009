#pragma once

#include "books/import/ImportResult.h"

#include <QStringList>

#include <atomic>
#include <functional>
#include <vector>

class DataEngine;

/// Imports what a download has left in a folder of its own.
class ItunesBookImporter {
public:
    static ItunesBookImporter& defaultImporter();
    /// `pause` passes the time between two looks at the sizes of the files.
    explicit ItunesBookImporter(DataEngine& engine, std::function<void()> pause = sleepBriefly);

    /// The book files directly in a folder, by name.
    static QStringList bookPathsInDir(const QString& folder);

    /// Moves each book file into the library, as ImportMode::Move says, and posts "bookImported" after each, whatever
    /// came of it. A file that is empty or still growing is left for another time. Blocks: use it on a worker.
    std::vector<ImportResult> importBookInDir(const QString& folder);

    /// For good, from the next file on.
    void cancel() { isCancelled_ = true; }

private:
    static void sleepBriefly();
    QStringList settled(QStringList paths) const;

    DataEngine& engine_;
    const std::function<void()> pause_;
    std::atomic<bool> isCancelled_ = false;
};
