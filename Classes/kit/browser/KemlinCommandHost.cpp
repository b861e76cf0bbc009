#include "kit/browser/KemlinCommandHost.h"

#include "settings/Servers.h"
#include "ui/web/WebView.h"

namespace {

/// By name in lower case, as the host of a link arrives.
QHash<QString, KemlinCommandHost::Factory>& classes()
{
    static auto* const known = new QHash<QString, KemlinCommandHost::Factory>;
    return *known;
}

} // namespace

void KemlinCommandHost::registerClass(const QString& className, Factory make)
{
    classes().insert(className.toLower(), std::move(make));
}

KemlinCommandHost::KemlinCommandHost(ViewController& host, WebView& page) : host_(host), page_(page)
{
    page_.addScript("function kemlinCommandDone() { if (window.Kemlin?.queue) Kemlin.queue.ready = true; }");
}

KemlinCommand* KemlinCommandHost::getCommandInstance(const QString& className)
{
    const QString key = className.toLower();
    if (!commandObjects_.contains(key) && classes().contains(key))
        commandObjects_[key] = classes()[key](host_, page_);
    return commandObjects_.contains(key) ? commandObjects_[key].get() : nullptr;
}

bool KemlinCommandHost::execute(const InvokedUrlCommand& command)
{
    if (!page_.showsOwnPage() && !Servers::isOwn(page_.url()))
        return false;
    KemlinCommand* object = getCommandInstance(command.className);
    if (!object || !object->perform(command)) {
        qWarning() << "page command not offered:" << command.methodName << "of" << command.className;
        return false;
    }
    page_.call(&page_, "kemlinCommandDone");
    return true;
}
