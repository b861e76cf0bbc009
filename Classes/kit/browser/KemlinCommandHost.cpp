#include "kit/browser/KemlinCommandHost.h"

#include "settings/Servers.h"

namespace {

/// Only a page that does not wait for its answers gets this far ahead.
constexpr size_t kMostWaiting = 4096;

const char kReceivers[] = R"(
function kemlinAnswer(name, values) { if (typeof window[name] === 'function') window[name](...values) }
function kemlinCommandDone() { if (window.Kemlin?.queue) Kemlin.queue.ready = true })";

bool mayCommand(const WebView& page)
{
    return page.showsOwnPage() || Servers::isOn(Server::Store, page.url()) ||
           Servers::isOn(Server::StoreTest, page.url());
}

} // namespace

QHash<QString, KemlinCommandHost::Factory>& KemlinCommandHost::classes()
{
    static auto* const known = new QHash<QString, Factory>;
    return *known;
}

KemlinCommandHost::KemlinCommandHost(WebView& page, KemlinCommandDelegate* delegate)
    : page_(page), delegate_(delegate ? *delegate : noDelegate_)
{
    page_.addScript(kReceivers);
}

bool KemlinCommandHost::take(const WebView::Link& link)
{
    if (!InvokedUrlCommand::isCommandLink(link.text))
        return false;
    if (link.isFromPage && !link.isFromFrame && mayCommand(page_) && waiting_.size() < kMostWaiting) {
        waiting_.push_back({link.text, page_.currentPage()});
        if (waiting_.size() == 1)
            runNext();
    }
    return true;
}

void KemlinCommandHost::runNext()
{
    const Waiting command = waiting_.front();
    const KemlinCommand::Done done = [this, host = Owner(lifetime_)] {
        MainQueue::post(host, [this] { endCommand(); });
    };
    // Its answer would go to another page, which may be a stranger's.
    if (!command.page.alive())
        return done();
    execute(command.link, done);
}

void KemlinCommandHost::endCommand()
{
    if (const Owner page = waiting_.front().page; page.alive())
        page_.call(page, "kemlinCommandDone");
    waiting_.pop_front();
    if (!waiting_.empty())
        runNext();
}

void KemlinCommandHost::execute(const QString& link, const KemlinCommand::Done& done)
{
    const auto command = InvokedUrlCommand::newFromUrl(link);
    if (!command) {
        delegate_.commandFailed(KemlinCommand::kMalformed);
        return done();
    }
    KemlinCommand* object = getCommandInstance(command->className);
    if (!object || !object->perform(*command, done)) {
        const QString selector = command->methodName + (command->options.isEmpty() ? ":" : ":withDict:");
        qWarning() << "page command not offered:" << selector << "of" << command->className;
        done();
    }
}

KemlinCommand* KemlinCommandHost::getCommandInstance(const QString& className)
{
    const QString key = className.toLower();
    if (!commandObjects_.contains(key) && classes().contains(key))
        commandObjects_[key] = classes()[key](page_, delegate_);
    return commandObjects_.contains(key) ? commandObjects_[key].get() : nullptr;
}
