#pragma once

#include "standin/StandIn.h"

namespace standin {

/// Speaks words and sentences as MP3 at /dictvoice and /speech. Only the former state their length.
class SpeechService {
public:
    explicit SpeechService(StandIn& server);

    /// Nearly all MP3 files say at their start how long they are, and players treat the others differently.
    enum class Length { Stated, Unstated };

    /// `voice` is one of espeak-ng's, such as "en-gb". Empty on failure.
    static QByteArray speak(const QString& text, const QString& voice, Length length = Length::Stated);
    static QByteArray mp3(const QByteArray& wave, Length length);
};

} // namespace standin
