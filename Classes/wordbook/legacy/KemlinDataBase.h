#pragma once

#include "core/Database.h"

/// The base of the oldest stores: one file in a folder, opened on first use.
class KemlinDataBase {
public:
    const QString docPath;
    const QString dbFileName;

    /// Shared, for writers that may outlast the store.
    const std::shared_ptr<Database>& database() const { return file_; }

protected:
    KemlinDataBase(QString folder, QString fileName, const QString& title, Database::Prepare prepare)
        : docPath(std::move(folder)), dbFileName(std::move(fileName)),
          file_(std::make_shared<Database>(docPath + '/' + dbFileName, title, std::move(prepare)))
    {
    }
    ~KemlinDataBase() = default;

private:
    const std::shared_ptr<Database> file_;
};
