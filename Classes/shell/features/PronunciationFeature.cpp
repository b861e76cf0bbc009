#include "kit/Routes.h"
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
};

} // namespace

std::unique_ptr<Feature> makePronunciationFeature(KemlinDictAppDelegate& app)
{
    return std::make_unique<PronunciationFeature>(app);
}
