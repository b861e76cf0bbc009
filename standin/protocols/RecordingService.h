#pragma once

#include "standin/StandIn.h"

namespace standin {

class Lexicon;

/// People's recordings of the common words, at /mvoice: whether there are any, which, their sounds, and the votes on
/// them. A word has the same speakers in every run; votes last as long as the stand-in does.
class RecordingService {
public:
    explicit RecordingService(StandIn& server);
    ~RecordingService();

private:
    struct Recording {
        QString word;
        /// Into the tables of places and of voices.
        int place = 0;
        int voice = 0;
        QString location;
        int votes = 0;
        int oppose = 0;
    };

    bool isRecorded(const QString& word);
    void record(const QString& word);
    Reply getInfo(const QString& word);
    Reply getVoice(const Request& request);
    Reply updateVote(const Request& request);
    Recording* find(const QString& id, int firstId);

    /// Opened by the first question.
    std::unique_ptr<Lexicon> lexicon_;
    QList<Recording> recordings_;
};

} // namespace standin
