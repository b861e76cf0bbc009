#include "core/NotificationCenter.h"
#include "core/Reachability.h"
#include "feedback/AppUpdateInfoManager.h"
#include "feedback/CheckAppUpdateViewController.h"
#include "feedback/FeedbackViewController.h"
#include "feedback/NPSViewController.h"
#include "feedback/RatingPrompt.h"
#include "kit/Routes.h"
#include "kit/widgets/ExceptionView.h"
#include "shell/features/Features.h"
#include "util/Notifications.h"

using namespace std::chrono_literals;

namespace {

constexpr auto kUpdateCheckDelay = 12s;
constexpr auto kRestPoll = 2s;

/// Says so when there is nowhere to send feedback.
bool canGiveFeedback()
{
    if (!MobileSite::isConfigured())
        Toast::show("还没有设置服务器，暂时无法反馈");
    return MobileSite::isConfigured();
}

void presentFeedback(ViewController& from)
{
    if (!canGiveFeedback())
        return;
    const auto form = makeScreen<FeedbackViewController>();
    form->setUse(FeedbackViewController::Use::Presented);
    from.present(makeScreen<NavigationController>(form));
}

/// The feedback form, the survey, the update check and the rating prompt.
class FeedbackFeature : public Feature {
public:
    using Feature::Feature;

    void launch() override
    {
        routes().presentFeedback = presentFeedback;
        routes().openFeedback = [](ViewController& from) {
            if (canGiveFeedback())
                from.navigationController()->push(makeScreen<FeedbackViewController>());
        };
        routes().openSurvey = [](ViewController& from) {
            from.navigationController()->push(makeScreen<NPSViewController>());
        };
        routes().checkForUpdate = [this](ViewController& from) { checkByHand(from); };
    }

    void didAppear() override
    {
        MainQueue::after(this, kUpdateCheckDelay, [this] { checkByItself(); });
        NotificationCenter::observe(this, Notifications::kSignificantEvent, [this] {
            rating_.userDidSignificantEvent();
            if (rating_.isDue() && !interruption_.isActive())
                whenAtRest([this] { rating_.ask(); });
        });
    }

    void dayDidChange() override { checkByItself(); }

private:
    void checkByHand(ViewController& from)
    {
        check_.renewLifetime();
        interruption_.stop();
        Toast::showActivity("正在检测版本");
        const auto done = [owner = Owner(from), &from](const std::optional<AppUpdateInfo>& info) {
            Toast::hideActivity();
            if (!info)
                showExceptionView();
            else if (!info->isNewer())
                Toast::show("当前版本为最新", 2s);
            else if (owner.alive() && from.isActive())
                from.navigationController()->push(makeScreen<CheckAppUpdateViewController>(*info));
        };
        AppUpdateInfoManager::sharedInstance().checkAppUpdate(check_, done);
    }

    void checkByItself()
    {
        if (!MobileSite::isConfigured() || !Reachability::isWiFi())
            return;
        AppUpdateInfoManager::sharedInstance().checkAppUpdatePeriod(check_, [this](const auto& info) {
            if (!info || !info->isNewer())
                return;
            whenAtRest([this, info] {
                auto& tabs = app.tabViewController();
                tabs.stackAt(tabs.selectedIndex()).push(makeScreen<CheckAppUpdateViewController>(*info));
            });
        });
    }

    /// What nobody has asked for waits until it breaks into no word and no book.
    void whenAtRest(std::function<void()> interrupt)
    {
        interruption_.start(kRestPoll, [this, interrupt] {
            if (app.window().isActive() && app.tabViewController().isAtRest())
                interrupt();
            else
                whenAtRest(interrupt);
        });
    }

    RatingPrompt rating_;
    Timer interruption_;
    Lifetime check_;
};

} // namespace

std::unique_ptr<Feature> makeFeedbackFeature(KemlinDictAppDelegate& app)
{
    return std::make_unique<FeedbackFeature>(app);
}
