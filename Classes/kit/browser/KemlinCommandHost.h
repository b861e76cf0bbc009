#pragma once

#include "kit/browser/KemlinCommand.h"

#include <functional>
#include <map>
#include <memory>

class ViewController;
class WebView;

/// Runs the commands of one web view's pages: only those of packaged pages and of the app's own servers.
class KemlinCommandHost {
public:
    using Factory = std::function<std::unique_ptr<KemlinCommand>(ViewController& host, WebView& page)>;

    static void registerClass(const QString& className, Factory make);

    KemlinCommandHost(ViewController& host, WebView& page);

    /// False when nothing ran.
    bool execute(const InvokedUrlCommand& command);

private:
    KemlinCommand* getCommandInstance(const QString& className);

    ViewController& host_;
    WebView& page_;
    std::map<QString, std::unique_ptr<KemlinCommand>> commandObjects_;
};
