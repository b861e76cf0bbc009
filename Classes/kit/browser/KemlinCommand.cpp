#include "kit/browser/KemlinCommand.h"

#include "ui/web/WebView.h"

KemlinCommand::KemlinCommand(WebView& webView, KemlinCommandDelegate& delegate, QVariantMap settings)
    : webView(webView), delegate(delegate), settings(std::move(settings))
{
}

void KemlinCommand::writeJavascript(const QString& function, const QJsonArray& arguments)
{
    webView.call(this, "kemlinAnswer", {function, arguments});
}
