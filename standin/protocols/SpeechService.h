#pragma once

#include "standin/StandIn.h"

namespace standin {

/// Speaks words and sentences as MP3 at /dictvoice and /speech.
class SpeechService {
public:
    explicit SpeechService(StandIn& server);

    /// `voice` is one of espeak-ng's, such as "en-gb". Empty on failure.
    static QByteArray speak(const QString& text, const QString& voice);
};

} // namespace standin
