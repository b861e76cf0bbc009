#pragma once

#include "standin/StandIn.h"

namespace trans {
class TransEngineApi;
}

namespace standin {

/// Translates at /translate: between Chinese and English with the app's own engine and pack, and word by word between
/// Chinese and the three other languages. Each line of the text is a paragraph of the reply.
class TranslationService {
public:
    explicit TranslationService(StandIn& server);
    ~TranslationService();

    /// Into Chinese, or out of it into English.
    std::optional<QString> translate(const QString& line);

private:
    Reply answer(const Request& request);
    /// Nothing when the engine has no pack.
    std::optional<QString> translate(const QString& line, const QString& pair);

    const std::unique_ptr<trans::TransEngineApi> engine_;
};

} // namespace standin
