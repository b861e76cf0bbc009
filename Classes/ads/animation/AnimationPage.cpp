#include "ads/animation/AnimationPage.h"

#include "core/Paths.h"

namespace {

const char kBridge[] = R"(window.adBridge ??= (() => {
    const handlers = new Map
    const answers = []
    return {
        registerHandler: (name, handler) => { handlers.set(name, handler) },
        callHandler: (name, data, answer) => host.tell(name, { data, ticket: answers.push(answer) - 1 }),
        deliver: (name, data) => { handlers.get(name)?.(data) },
        answer: (ticket, text) => { answers[ticket]?.(text) },
    }
})())";

} // namespace

AnimationPage::AnimationPage(const QString& html)
{
    scrollEnabled = false;
    setPageColor(Color::clear);
    setAccessibleName("动画广告");
    onMessage = [this](const QString& name, const QJsonValue& message) { take(name, message); };
    addScript(kBridge);
    // A folder that never exists gives it an origin and a process that no other page shares, and no files.
    loadHtml(html, Paths::temporary("no-files-for-ads"));
}

void AnimationPage::startAnimation()
{
    const QJsonObject size{{"viewWidth", QString::number(width(), 'f', 6)},
                           {"viewHeight", QString::number(height(), 'f', 6)}};
    call(this, "adBridge.deliver", {"setAnimationViewSize", size});
    call(this, "adBridge.deliver", {"startAnimation"});
}

void AnimationPage::take(const QString& name, const QJsonValue& message)
{
    const QString link = message["data"]["AdContentUrlKey"].toString();
    if (name == "animationDidEnd")
        onAnimationDidEnd();
    else if (name != "adUrlClicked")
        call(this, "adBridge.answer", {message["ticket"].toInt(), "ok"});
    else if (!link.isEmpty())
        onAdUrlClicked(link);
}
