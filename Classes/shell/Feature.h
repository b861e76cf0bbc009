#pragma once

#include "core/Lifetime.h"

#include <QVariantMap>

#include <vector>

class KemlinDictAppDelegate;

/// "scheme://rest". It is kept as text because what follows the scheme is often no host: a word, or an id.
struct IncomingLink {
    QString text;
    /// In lower case.
    QString scheme;
    /// Without a closing slash.
    QString rest;
};

/// One part of the app as the shell sees it: it fills in its routes, brings its tab, and follows the app's life.
/// Each lives in features/ and is listed in features/Features.cpp.
class Feature : public Lifetime {
public:
    explicit Feature(KemlinDictAppDelegate& app) : app(app) {}
    virtual ~Feature() = default;

    /// Before the window shows: routes, tabs, and only what the first screen needs.
    virtual void launch() {}
    /// After the first frame: everything that can wait.
    virtual void didAppear() {}
    /// Another window is the active one, or none: the time to save, and to listen to the clipboard.
    virtual void didResignActive() {}
    virtual void didBecomeActive() {}
    /// The window is minimised or closed. It has resigned before, and becomes active only after its return.
    virtual void didEnterBackground() {}
    virtual void willEnterForeground() {}
    /// The window has become active on a later day than it was last.
    virtual void dayDidChange() {}
    /// The app has entered the background before this.
    virtual void willTerminate() {}
    /// A link has come from outside. True when it was this feature's.
    virtual bool openLink(const IncomingLink& link) { return false; }
    /// A desktop notice was clicked. True when it was this feature's.
    virtual bool openNotice(const QVariantMap& userInfo) { return false; }

protected:
    KemlinDictAppDelegate& app;
};

/// In the order in which they are told.
std::vector<std::unique_ptr<Feature>> makeFeatures(KemlinDictAppDelegate& app);
