#include "shell/features/Features.h"
#include "translate/KemlinTransViewController.h"

namespace {

class TranslationFeature : public Feature {
public:
    using Feature::Feature;

    void launch() override
    {
        app.tabViewController().setRoot(Tab::Translation, [] { return makeScreen<KemlinTransViewController>(); });
    }
};

} // namespace

std::unique_ptr<Feature> makeTranslationFeature(KemlinDictAppDelegate& app)
{
    return std::make_unique<TranslationFeature>(app);
}
