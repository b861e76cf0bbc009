/*
 * Takes one share from start or resume to a single report to shareDelegate. After preparation and
 * login the form is shown, and tryToSend passes the share to the target's send or, without a
 * network, to the offline queue. Targets report back through the authDid and sendDid methods,
 * which lead to end, except that a failure stays in an open form for another try. running() holds
 * each sharer from begin to end and so keeps it alive. A quiet sharer fails where a person would
 * have to act.
 */
#include "share/base/Sharer.h"

#include "core/Reachability.h"
#include "settings/DictSettings.h"
#include "share/KLShareConfigurator.h"
#include "share/base/OfflineQueue.h"
#include "share/base/Refusal.h"
#include "share/screens/ShareForm.h"
#include "ui/screens/Toast.h"
#include "ui/view/ImageCache.h"
#include "util/KLUtils.h"

using namespace std::chrono_literals;
using Outcome = ShareOutcome::Kind;

namespace {

constexpr QSize kFetchedPicture(1280, 1280);
constexpr auto kLongestShortening = 5s;
constexpr auto kLongestWaitForPeer = 10min;

std::vector<std::shared_ptr<Sharer>>& running()
{
    static auto* const sharers = new std::vector<std::shared_ptr<Sharer>>;
    return *sharers;
}

void noteSharing()
{
    const bool sharing = std::ranges::any_of(running(), [](const auto& sharer) { return !sharer->quiet; });
    DictSettings::sharedInstance().isSharing.set(sharing);
}

QString describe(const Http::Response& response)
{
    using enum Http::Error;
    // A response without a network error is put in words by its refusal: an error text is shown as
    // it stands, a bare 403 gets the general words for a refusal, and a bare 500 those for a
    // service in trouble.
    const auto refusal = refusalIn(response);
    switch (response.error) {
    case None: return !refusal ? "对方服务暂时出了问题" : refusal->isEmpty() ? "对方拒绝了请求" : *refusal;
    case Timeout: return "对方迟迟没有回应";
    case Certificate: return "无法确认对方的身份";
    default: return "网络异常，请稍后再试";
    }
}

} // namespace

// ---- The steps

void Sharer::begin(ShareItem given)
{
    // Goes through a copy, since sendDidCancel takes the sharer out of running(). A new share that
    // is not quiet replaces those still waiting for the person; those already sending go on.
    for (const auto& other : std::vector(running())) {
        if (!quiet && !other->quiet && !other->sending_)
            other->sendDidCancel();
    }
    item = std::move(given);
    running().push_back(shared_from_this());
    noteSharing();
}

void Sharer::start(ShareItem given)
{
    // Comes before the checks because end reports only for a sharer in running(); a failure before
    // this would reach nobody.
    begin(std::move(given));
    if (!isAvailable() || item.kind == ShareItem::Kind::File)
        return sendDidFail();
    if (!isPicture() || !item.image.isNull())
        return share();
    ImageCache::shared().load(this, item.imageUrl, kFetchedPicture, [this](const QImage& picture) {
        item.image = picture;
        if (picture.isNull())
            sendDidFail("图片没有加载出来");
        else
            share();
    });
}

void Sharer::resume(ShareItem given, const QString& written)
{
    begin(std::move(given));
    status = written;
    if (quiet)
        tryToSend();
    else
        showForm();
}

void Sharer::cancelAll()
{
    for (const auto& sharer : std::vector(running()))
        sharer->giveUp();
}

void Sharer::share()
{
    if (prepareItem())
        proceed();
}

void Sharer::proceed()
{
    whenAuthorized([this] {
        if (item.kind == ShareItem::Kind::UserInfo)
            end({Outcome::Finished});
        else
            show();
    });
}

void Sharer::whenAuthorized(std::function<void()> action)
{
    if (isAuthorized())
        return action();
    if (quiet)
        return sendDidFail("需要重新授权");
    pendingAction_ = std::move(action);
    promptAuthorization();
}

void Sharer::authDidFinish()
{
    hideActivity();
    if (const auto form = form_.lock())
        form->setSending(true);
    // Taken out before it runs, so a second report does not run it again and the action can itself
    // leave a new one.
    if (const auto action = std::exchange(pendingAction_, nullptr))
        action();
}

void Sharer::authDidCancel()
{
    hideActivity();
    if (const auto form = form_.lock())
        form->setSending(false);
    else
        sendDidCancel();
}

void Sharer::showForm()
{
    const auto form = makeScreen<ShareForm>(this, title(), status, item.image, textLimit());
    form->onSend = Owner(this).guard([this](const QString& text) {
        status = text;
        tryToSend();
    });
    form->onCancel = [this] { giveUp(); };
    form_ = form;
    form->show();
}

void Sharer::tryToSend()
{
    // A new try makes the last failure void; otherwise sendDidCancel would still report it when
    // the form is closed.
    shownFailure_.reset();
    if (!validate())
        return sendDidFail("文字太长了");
    if (!canShareOffline() || Reachability::isConnected())
        return whenAuthorized([this] { send(); });
    // A quiet share comes from the offline queue, where its file still lies; adding it again would
    // make a second one.
    if (quiet)
        return sendDidFail();
    OfflineQueue::add(this, {name(), item, status, DictSettings::sharedInstance().authUserId()}, [this](bool kept) {
        if (!kept)
            return sendDidFail("网络异常，请稍后再试");
        end({Outcome::Queued});
        Toast::show("已保存，联网后自动发送", Toast::kLasting);
    });
}

// ---- Reports

void Sharer::sendDidStart()
{
    sending_ = true;
    if (form_.expired())
        displayActivity("正在发送");
}

void Sharer::waitForPeer()
{
    hideActivity();
    // A form stays, so that its text is still there if the other app refuses it.
    if (const auto form = form_.lock())
        form->showNote("请到" + title() + "里继续");
    // The other app may never answer. Without a form nothing on screen could end the share, so it
    // is cancelled after the wait; with one, the person can close it.
    MainQueue::after(this, kLongestWaitForPeer, [this] {
        if (form_.expired())
            sendDidCancel();
    });
}

// Code 0 is success and -2 a cancel. PeerCall::codeOf gives -1 for a missing or unreadable code,
// which ends as a failure here.
void Sharer::peerDidAnswer(int code)
{
    if (code == 0)
        sendDidFinish();
    else if (code == -2)
        sendDidCancel();
    else
        sendDidFail();
}

void Sharer::sendDidFinish()
{
    end({Outcome::Finished});
    if (!quiet)
        Toast::show("分享成功");
}

void Sharer::sendDidFail(const QString& error)
{
    fail({Outcome::Failed, error}, error.isEmpty() ? "分享失败" : "分享失败：" + error);
}

void Sharer::sendDidFail(const Http::Response& response)
{
    // A failure before sendDidStart, during login for example, is plain, as is a request that
    // cannot have arrived. Otherwise the post may be out already, and the outcome Unanswered keeps
    // the offline queue from calling it unsent.
    if (!sending_ || !response.mayHaveArrived)
        return sendDidFail(describe(response));
    const QString words = KLUtils::unansweredBy(title());
    fail({Outcome::Unanswered, words}, words);
}

void Sharer::fail(const ShareOutcome& outcome, const QString& words)
{
    sending_ = false;
    hideActivity();
    if (const auto form = form_.lock()) {
        shownFailure_ = outcome;
        return form->showFailure(words);
    }
    end(outcome);
    if (!quiet)
        Toast::show(words, Toast::kLasting);
}

void Sharer::sendDidCancel()
{
    // Closing a form that shows a failure reports that failure: after an unanswered send the
    // outcome is Unanswered, not Cancelled.
    end(shownFailure_ && !form_.expired() ? *shownFailure_ : ShareOutcome{Outcome::Cancelled});
}

void Sharer::giveUp()
{
    // Who sends quietly knows by itself what was cut short, and must not ask about it while the app ends.
    if (sending_ && !quiet && canShareOffline())
        end({Outcome::Unanswered});
    else
        sendDidCancel();
}

void Sharer::end(const ShareOutcome& outcome)
{
    const auto self = shared_from_this();
    // Only the first call finds the sharer in the list, so a late answer or a second cancel
    // reports nothing.
    if (!std::erase(running(), self))
        return;
    // The caller is still inside this object.
    MainQueue::post(Owner::app(), [self] {});
    hideActivity();
    endLifetime();
    noteSharing();
    // Comes last, when the sharer is out of the list and its lifetime has ended, because the
    // delegate may start the next share at once, as the offline queue does.
    if (shareDelegate)
        shareDelegate(outcome);
}

void Sharer::displayActivity(const QString& text)
{
    if (quiet)
        return;
    showsActivity_ = true;
    Toast::showActivity(text);
}

void Sharer::hideActivity()
{
    // Takes down only what this sharer has put up, since another one may be showing its own
    // activity.
    if (std::exchange(showsActivity_, false))
        Toast::hideActivity();
}

// ---- What several targets compose alike

QString Sharer::topicTag() const
{
    return item.typeName.isEmpty() ? QString() : '#' + item.typeName + '#';
}

QString Sharer::postOf(const QStringList& words) const
{
    QStringList post = QStringList{topicTag()} + words + QStringList{"@Kemlin词典"};
    // Empty parts would leave double spaces: without a topic, "", "word" and the mention are
    // joined with one space, not with one in front as well.
    post.removeAll(QString());
    return post.join(' ');
}

void Sharer::shortenURL(std::function<void()> next)
{
    const QString host = KLShareConfigurator::shared().host("shortLinkHost");
    shortenURLAt(
        host + "/shorten?" + Percent::query({{"q", item.url}}),
        [](const Http::Response& response) { return response.text().trimmed(); }, std::move(next));
}

void Sharer::shortenURLAt(const QUrl& service, std::function<QString(const Http::Response&)> read,
                          std::function<void()> next)
{
    displayActivity("正在缩短网址");
    Http::send(this, {.url = service, .timeout = kLongestShortening, .cookies = false},
               [this, read, next](const Http::Response& response) {
                   hideActivity();
                   const QString link = response.ok() ? read(response) : QString();
                   // An error page sent with status 200 is no web address, so the long link stays.
                   // `next` runs either way: a failed shortening does not stop the share.
                   if (Http::isWebAddress(QUrl(link, QUrl::StrictMode)))
                       item.url = link;
                   next();
               });
}
