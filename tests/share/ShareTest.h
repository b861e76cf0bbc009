#pragma once

#include "share/ShareTargets.h"
#include "share/base/PeerApps.h"
#include "standin/protocols/PeerService.h"
#include "testapp/AppTest.h"

class KemlinSimpleWebviewController;

/// A desktop on which every peer app is installed, and which only notes what it is asked to open.
class FakeDesktop : public PeerApps {
public:
    FakeDesktop() { replace(this); }
    ~FakeDesktop() override { replace(nullptr); }

    QStringList schemes = standin::PeerService::kSchemes;
    QStringList opened;
    bool refuses = false;

private:
    bool hasHandler(const QString& scheme) const override { return schemes.contains(scheme); }

    bool launch(const QString& link) override
    {
        if (!refuses)
            opened.append(link);
        return !refuses;
    }
};

/// The app, configured for the stand-in's services and peers.
class ShareTest : public OnlineAppTest {
protected:
    using Arrival = standin::SharingService::Arrival;
    using Verdict = standin::PeerService::Verdict;
    using Outcome = ShareOutcome::Kind;

    ShareTest();

    /// Launches with `configuration`.
    void start();
    void showMenu(const ShareItem& item);
    /// Starts a share whose reports are added to `outcomes`.
    void shareTo(const QString& sharerName, const ShareItem& item);
    /// On a service's page.
    void consent(bool agree = true);
    /// Lets the peer app deal with the link that it was last opened by. Answers the link that it came back with.
    QString answerAsPeer(Verdict verdict);

    /// Shows a page in the browser, as that of a feed item if there is an id.
    KemlinSimpleWebviewController* browse(const QString& address, const QString& infoId = {});

    static bool wasCounted(const QString& event, const QString& value = {});
    QList<Arrival> arrivals();
    /// Waits for the one report of the one share under way, and forgets it.
    Outcome outcome();

    static QString formText();
    static void rewriteForm(const QString& text);

    static ShareItem textItem(const QString& text = "hello & 你好 + 100%");
    static ShareItem linkItem(const QString& url = "https://example.org/a%20b?c=d&e=f");
    static ShareItem pictureItem();
    /// It compresses badly.
    static QImage noise(int side);

    QJsonObject configuration;
    FakeDesktop desktop;
    QList<ShareOutcome> outcomes;
};
