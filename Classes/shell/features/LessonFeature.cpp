#include "lesson/EpubReaderViewController.h"
#include "shell/features/Features.h"
#include "storebridge/BSPageCommands.h"

namespace {

class LessonFeature : public Feature {
public:
    using Feature::Feature;

    void launch() override
    {
        KemlinCommandHost::registerClass<BSPageCommands>("BSPageCommands");
        routes().openLesson = EpubReaderViewController::open;
    }
};

} // namespace

std::unique_ptr<Feature> makeLessonFeature(KemlinDictAppDelegate& app)
{
    return std::make_unique<LessonFeature>(app);
}
