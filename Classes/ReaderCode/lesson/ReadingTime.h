#pragma once

#include <QString>

#include <optional>

/// How long a lesson is read, for the statistics. Any call may come twice without counting anything twice.
class ReadingTime {
public:
    explicit ReadingTime(QString bookId) : bookId_(std::move(bookId)) {}

    /// Starts a reading, or goes on with it.
    void readResume();
    void readInterupt();
    /// Logs the reading, if there is one.
    void readEnd();

private:
    const QString bookId_;
    std::optional<double> startTime_;
    std::optional<double> duration_;
};
