#pragma once

#include "core/Lifetime.h"
#include "pronounce/world/KLPronounceData.h"

#include <QJsonObject>

#include <set>

/// What the server's answer about a word's recordings says.
struct RecordingsInfo {
    static RecordingsInfo parse(const QJsonObject& answer);

    QString headWord;
    /// The language that the word comes from; empty for English.
    QString sourceZh;
    /// How many people have contributed.
    int total = 0;
    /// The word's own language, then English, then those with the most recordings.
    QList<RecordingSection> sections;
};

/// Fetches the recordings of one word, and sends votes on them.
class WordRecordings {
public:
    enum class Status { NotAsked, Loading, Loaded, Empty, Failed };

    explicit WordRecordings(QString word) : word_(std::move(word)) {}

    /// The status has changed.
    std::function<void()> onChanged;

    Status status() const { return status_; }
    const RecordingsInfo& info() const { return info_; }

    /// Does nothing while a request is under way, or once there are recordings.
    void fetchData();
    /// Counts the vote in `recording` once the server has. Does nothing while the same vote is on its way.
    void voteData(const Recording& recording, Vote vote, std::function<void(bool counted)> done);

private:
    void setStatus(Status status);

    const QString word_;
    Status status_ = Status::NotAsked;
    RecordingsInfo info_;
    std::set<std::pair<Recording, Vote>> votesUnderWay_;
    Lifetime lifetime_;
};
