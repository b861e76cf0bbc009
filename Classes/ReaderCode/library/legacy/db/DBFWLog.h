#pragma once

#include <QDebug>

#include <atomic>

/// Names the statements that a DBFWTableBasic could not carry out; the database itself tells only why. Off at first.
///
/// Nothing calls it yet.
class DBFWLog {
public:
    static void openLog() { opened_ = true; }
    static void closeLog() { opened_ = false; }
    static bool isLogOpened() { return opened_; }

    static void log(const QString& message)
    {
        if (opened_)
            qWarning().noquote() << message;
    }

private:
    static inline std::atomic<bool> opened_ = false;
};

/// The log is all that there is to configure.
using DBFWConfigure = DBFWLog;
