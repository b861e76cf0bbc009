#pragma once

#include "core/Lifetime.h"

#include <QVariantMap>

#include <vector>

class KemlinDictAppDelegate;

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
    virtual void didEnterBackground() {}
    virtual void willEnterForeground() {}
    /// The app has entered the background before this.
    virtual void willTerminate() {}
    /// A desktop notice was clicked. True when it was this feature's.
    virtual bool openNotice(const QVariantMap& userInfo) { return false; }

protected:
    KemlinDictAppDelegate& app;
};

/// In the order in which they are told.
std::vector<std::unique_ptr<Feature>> makeFeatures(KemlinDictAppDelegate& app);
