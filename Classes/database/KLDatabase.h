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

    /// Those that are `cacheable` go with a batch; the others are counted and read apart.
    bool insertLog(const QJsonObject& content, bool cacheable = true);
    int logsCount(bool cacheable = true);
    /// Oldest first.
    std::vector<Log> logs(bool cacheable = true);
    /// Reads the waiting events for nothing but the trial: a damaged file is found out and put aside.
    void testLogs() { logs(); }
    /// All of them or none.
    bool deleteLogs(const std::vector<qint64>& ids);

private:
    Database database_;
};
