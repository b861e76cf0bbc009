#include "core/MainQueue.h"
#include "kit/Routes.h"
#include "media/MediaSystem.h"
#include "pronounce/world/KLGlobalPronounceViewController.h"
#include "shell/features/Features.h"

namespace {

class PronunciationFeature : public Feature {
public:
    using Feature::Feature;

    void launch() override
    {
        routes().openGlobalPronunciation = [](ViewController& from, const QString& word) {
            from.navigationController()->push(makeScreen<KLGlobalPronounceViewController>(word));
        };
    }

    void didAppear() override
    {
        // Before the first sound is wanted, but after the first word: it may keep a core busy for seconds.
        constexpr std::chrono::seconds kFirstWord{5};
        MainQueue::after(this, kFirstWord, [] { MediaSystem::whenReady(Owner::app(), [] {}); });
    }
};

} // namespace

std::unique_ptr<Feature> makePronunciationFeature(KemlinDictAppDelegate& app)
{
    return std::make_unique<PronunciationFeature>(app);
}
