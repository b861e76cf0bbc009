#pragma once

#include "core/MainQueue.h"
#include "lookup/KLDictWord.h"

#include <QObject>

/// Looks up what is copied in other programs while the app is in the background. Main thread only.
///
/// Only the built-in dictionary is asked, and only what it knows is announced: a clipboard may hold secrets.
class ClipboardLookup {
public:
    std::function<void(const KLDictWord&)> onFound;

    /// Does nothing while the setting is off or something is being shared. What is on the clipboard now is left alone.
    void start();
    void stop();

private:
    void poll();

    QString lastText_;
    /// The context of the connection to the clipboard.
    std::unique_ptr<QObject> watcher_;
    Timer timer_;
    Timer change_;
};
