/*
 * Needs no form: show() goes straight to send(), which ends the share on the spot, as finished if
 * the link opened and as failed if not.
 */
#pragma once

#include "kit/browser/Links.h"
#include "share/base/Sharer.h"

/// Opens the item's link in the system's browser.
class SafariSharer : public Sharer {
public:
    QString name() const override { return "SafariSharer"; }
    QString title() const override { return "Safari"; }
    bool isAvailable() const override { return true; }

private:
    void show() override { send(); }

    void send() override
    {
        if (Links::openInSafari(item.url))
            end({ShareOutcome::Kind::Finished});
        else
            sendDidFail("无法打开浏览器");
    }
};
