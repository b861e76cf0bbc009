#include "ui/controls/private/MissedKeys.h"

#include "core/MainQueue.h"

#include <private/qguiapplication_p.h>
#include <qpa/qplatforminputcontext.h>
#include <qpa/qplatformintegration.h>

namespace {
bool othersWait = false;
} // namespace

bool MissedKeys::offer(const QKeyEvent& key)
{
    // Keys that had come by now are handed out before anything that is posted.
    if (!std::exchange(othersWait, true))
        MainQueue::post(Owner::app(), [] { othersWait = false; });
    QPlatformInputContext* method = QGuiApplicationPrivate::platformIntegration()->inputContext();
    return method && method->filterEvent(&key);
}

bool MissedKeys::offerIfWaiting(const QKeyEvent& key)
{
    return othersWait && offer(key);
}
