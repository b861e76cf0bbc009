/*
 * Opens the camera screen in steps, two of which may have to wait: first for the media system,
 * then for the recogniser. `loading_` is set during both waits, so that further taps do nothing.
 * The finished screen is kept in `ocrViewController_`, and later visits skip the second wait.
 */
#include "camera/CameraLookup.h"

#include "camera/KemlinOCRViewController.h"
#include "core/WorkQueues.h"
#include "media/MediaSystem.h"
#include "stats/StatManager.h"
#include "ui/screens/Alert.h"
#include "ui/screens/Toast.h"

namespace {
constexpr auto kLoading = "初始化摄像头查词...";
} // namespace

void CameraLookup::open(ViewController& from)
{
    if (loading_)
        return;
    loading_ = true;
    Toast::showActivity(kLoading);
    // The calling screen is held weakly, so that waiting does not keep it alive.
    MediaSystem::whenReady(lifetime_, [this, from = from.weak_from_this()] {
        loading_ = false;
        Toast::hideActivity();
        // Whoever has gone elsewhere meanwhile does not want to hear of a camera.
        if (const auto screen = from.lock(); screen && screen->isActive())
            openCamera(*screen);
    });
}

void CameraLookup::openCamera(ViewController& from)
{
    if (!StatManager::sharedInstance().OCRSupported(Camera::isPresent())) {
        Alert::show(from, {}, "您无法使用摄像头查词功能。\n\n没有找到摄像头，请连接后再试。");
        return;
    }
    StatManager::sharedInstance().onOCROpen();
    if (ocrViewController_)
        return push(from);

    loading_ = true;
    Toast::showActivity(kLoading);
    lowPriorityQueue().run(lifetime_, Recogniser::load,
                           [this, from = from.weak_from_this()](std::unique_ptr<Recogniser> recogniser) {
                               // The locked pointer lives until the call returns, so the raw one
                               // is valid throughout `didLoad`, or null if the screen is gone.
                               didLoad(std::move(recogniser), from.lock().get());
                           });
}

void CameraLookup::didLoad(std::shared_ptr<Recogniser> recogniser, ViewController* from)
{
    loading_ = false;
    Toast::hideActivity();
    // No screen is kept after a failure, so the next tap loads again.
    if (!recogniser)
        return Toast::show("暂时无法使用摄像头查词", Toast::kLasting);
    // Made and kept even if the caller has gone, so that the loading was not in vain.
    ocrViewController_ = makeScreen<KemlinOCRViewController>(std::move(recogniser));
    if (from)
        push(*from);
}

void CameraLookup::push(ViewController& from)
{
    // Whoever has gone elsewhere while the recogniser was loading does not want a camera switched on.
    if (from.isActive() && from.navigationController())
        from.navigationController()->push(ocrViewController_);
}
