#pragma once

#include "core/Lifetime.h"

#include <QDate>
#include <QMap>
#include <QStringList>

/// Counts the ads' impressions and reports each of them once, to the server that gave the ads. Those that cannot be
/// sent wait in a file of their day, until the day after. Main thread.
class KLAdLogManager {
public:
    static KLAdLogManager& sharedInstance();

    /// Forgets what is in memory and takes up the files.
    void loadLogs();
    /// The servers have changed: what was counted for another is dropped.
    void followServer();
    void saveLogs();

    /// An impression without an entity cannot be counted.
    void logAndSentWithEntity(const QString& entity, const QString& memberId, const QString& type,
                              const QString& strategy);

private:
    struct Record {
        QString memberId;
        QString type;
        QString strategy;
        /// Milliseconds since 1970, oldest first.
        QStringList times;
    };
    /// By day, then by entity.
    using Logs = QMap<QDate, QMap<QString, Record>>;

    void tryToSentLogs();
    void forget(const Logs& sent);

    Logs logs_;
    bool isSendingLog_ = false;
    Lifetime lifetime_;
};
