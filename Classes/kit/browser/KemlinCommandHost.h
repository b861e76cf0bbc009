#pragma once

#include "kit/browser/KemlinCommand.h"
#include "ui/web/WebView.h"

#include <deque>

/// Runs the commands of one web view's pages: only those of own pages and of the store's server, and none of a frame.
///
/// They run in their order, one for each turn of the main loop, so that no flood of them holds up the window. Each
/// ends by setting the page's `Kemlin.queue.ready`, even one that is unknown: the page would wait for ever.
class KemlinCommandHost {
public:
    template <class Command>
    static void registerClass(const QString& className)
    {
        classes().insert(className.toLower(), [](WebView& page, KemlinCommandDelegate& delegate) {
            return std::make_unique<Command>(page, delegate);
        });
    }

    /// Before the view's first load.
    explicit KemlinCommandHost(WebView& page, KemlinCommandDelegate* delegate = nullptr);

    /// False for a link that is no command.
    bool take(const WebView::Link& link);

private:
    using Factory = std::function<std::unique_ptr<KemlinCommand>(WebView&, KemlinCommandDelegate&)>;
    struct Waiting {
        QString link;
        /// The page that has sent it.
        Owner page;
    };

    /// By name in lower case.
    static QHash<QString, Factory>& classes();

    void runNext();
    void endCommand();
    void execute(const QString& link, const KemlinCommand::Done& done);
    KemlinCommand* getCommandInstance(const QString& className);

    WebView& page_;
    KemlinCommandDelegate noDelegate_;
    KemlinCommandDelegate& delegate_;
    std::map<QString, std::unique_ptr<KemlinCommand>> commandObjects_;
    /// The first one is running.
    std::deque<Waiting> waiting_;
    Lifetime lifetime_;
};
