/*
 * Offers the camera lookup to any screen through a route.
 */
#include "camera/CameraLookup.h"
#include "kit/Routes.h"
#include "shell/features/Features.h"

namespace {

class CameraFeature : public Feature {
public:
    using Feature::Feature;

    void launch() override
    {
        // The lambda uses `lookup_` through `this`, so the route must not be called after the
        // feature is gone.
        routes().openCamera = [this](ViewController& from) { lookup_.open(from); };
    }

private:
    CameraLookup lookup_;
};

} // namespace

std::unique_ptr<Feature> makeCameraFeature(KemlinDictAppDelegate& app)
{
    return std::make_unique<CameraFeature>(app);
}
