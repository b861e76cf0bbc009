#pragma once

#include "core/Lifetime.h"

#include <QUrl>

#include <memory>

enum class Vote { Endorse, Oppose };

/// One person's recording of a word.
struct KLPronounceData {
    /// For votes.
    QString selfId;
    /// For the sound.
    QString voiceId;
    QString sex;
    /// "latitude,longitude"
    QString location;
    QString country;
    QString countryName;
    int votes = 0;
    int oppose = 0;
    QString lang;
    QString langName;
    QString headWord;

    /// Its row is unfolded.
    bool showVotes = false;
    bool canVote = true;
    bool canOppose = true;

    /// "女" or "男".
    QString sexName() const;
    /// Without the common parameters, which say who is asking: it may be passed on.
    QUrl pronounceUrl() const;
    void pronounceSelf(Owner owner) const;
};

/// The list and the map share them.
using Recording = std::shared_ptr<KLPronounceData>;

/// The recordings in one language, of one spelling.
struct RecordingSection {
    QString key;
    /// Never empty.
    QList<Recording> recordings;
};
