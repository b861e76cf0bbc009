#pragma once

#include "core/Lifetime.h"
#include "kit/browser/InvokedUrlCommand.h"
#include "kit/browser/KemlinCommandDelegate.h"

#include <QJsonArray>
#include <QVariantMap>

class WebView;

/// A class of commands that pages can call. One object serves all the commands of its class from one web view.
class KemlinCommand : public Lifetime {
public:
    using Done = std::function<void()>;

    /// What is said of a command that cannot be read.
    static inline const QString kMalformed = QStringLiteral("页面的指令有误");

    KemlinCommand(WebView& webView, KemlinCommandDelegate& delegate, QVariantMap settings = {});
    virtual ~KemlinCommand() = default;

    /// False when the class has no such method; names are matched without regard to case. Otherwise `done` must be
    /// called, now or later and on any thread: the page's next command waits for it.
    virtual bool perform(const InvokedUrlCommand& command, Done done) = 0;
    virtual void clearCaches() {}

protected:
    /// Calls a function of the page, if it has one of that name.
    void writeJavascript(const QString& function, const QJsonArray& arguments);

    WebView& webView;
    KemlinCommandDelegate& delegate;
    const QVariantMap settings;
};
