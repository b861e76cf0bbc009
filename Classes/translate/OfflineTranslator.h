#pragma once

#include "core/SerialQueue.h"
#include "translate/Translation.h"

namespace trans {
class TransEngineApi;
}

/// The offline engine on its worker, with the Chinese–English pack. It follows the installed packs: one that is
/// replaced or deleted is let go of. Main thread only.
class OfflineTranslator {
public:
    using Progress = std::function<void(int sentencesDone, int sentenceCount)>;

    /// Starts to load the pack, if there is one.
    OfflineTranslator();
    ~OfflineTranslator();

    static bool hasTransData();

    /// Ending the owner's lifetime abandons the work after the sentence at hand.
    void translate(Owner owner, const QString& text, const LanguagePair& pair, Progress progress,
                   std::function<void(const Translation&)> done);
    /// Ends the translations under way early: each answers with the sentences that it has finished.
    void stop() { running_.renewLifetime(); }

private:
    void reloadEngine();

    /// Used on the worker alone.
    const std::unique_ptr<trans::TransEngineApi> engine_;
    SerialQueue worker_{"translation engine"};
    Lifetime running_;
    Lifetime lifetime_;
};
