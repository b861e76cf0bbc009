#pragma once

#include "core/Database.h"

#include <QJsonObject>

/// The usage events that wait for upload.
class KLDatabase {
public:
    struct Log {
        qint64 id = 0;
        /// Empty when the stored bytes cannot be read.
        QJsonObject content;
    };

    /// Beyond this many the oldest give way, so that a long time offline does not let the file grow.
    static constexpr int kMostLogs = 1000;

    explicit KLDatabase(const QString& path);

    bool insertLog(const QJsonObject& content);
    int logsCount();
    /// Oldest first.
    std::vector<Log> logs();
    /// All of them or none.
    bool deleteLogs(const std::vector<qint64>& ids);

private:
    Database database_;
};
