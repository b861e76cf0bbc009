#include "kit/Routes.h"
#include "shell/features/Features.h"
#include "shell/settings/KLMoreViewController.h"
#include "shell/settings/KLMsgCenterViewController.h"

namespace {

class SettingsFeature : public Feature {
public:
    using Feature::Feature;

    void launch() override
    {
        app.tabViewController().setRoot(Tab::Settings, [] { return makeScreen<KLMoreViewController>(); });
        routes().openMessageCenter = [](ViewController& from) {
            from.navigationController()->push(makeScreen<KLMsgCenterViewController>());
        };
    }
};

} // namespace

std::unique_ptr<Feature> makeSettingsFeature(KemlinDictAppDelegate& app)
{
    return std::make_unique<SettingsFeature>(app);
}
