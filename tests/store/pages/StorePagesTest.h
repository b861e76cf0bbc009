#pragma once

#include "standin/protocols/StoreService.h"
#include "storecore/model/Book.h"
#include "testapp/AppTest.h"
#include "testui/SystemOpener.h"
#include "ui/screens/NavigationController.h"

/// The whole app with the stand-in's shop. Books that it opens, and addresses for the system's browser, are noted.
class StorePagesTest : public OnlineAppTest {
protected:
    static constexpr auto kApi = "/carvile/api";
    static constexpr auto kDownloads = "/carvile/downloadlib";
    static constexpr auto kComments = "/carvile/act?m=comment";
    /// Has everything in it that could cut a query short.
    static inline const QString kUser = "a&b=c+d#e";
    static inline const QString kAccount = kUser + "@example.org";

    void SetUp() override;

    template <class Screen, class... Arguments>
    Screen& push(Arguments&&... arguments)
    {
        const auto screen = makeScreen<Screen>(std::forward<Arguments>(arguments)...);
        top().navigationController()->push(screen);
        person::waitForRest();
        return *screen;
    }
    ViewController& top() { return *app->window().visibleScreen(); }
    template <class Screen>
    [[nodiscard]] bool arrivesOn()
    {
        const bool arrived = waitUntil([this] { return dynamic_cast<Screen*>(&top()) != nullptr; });
        person::waitForRest();
        return arrived;
    }
    void back();
    /// As a list would: the item is fetched, stored and shown.
    void openItem(const QString& id);
    void logIn();
    void scrollToEnd();

    /// There is one that `waitForPayPage` has not given yet.
    bool hasPayPage() const { return browser_.opened().size() > payPagesSeen_; }
    /// The page that the system's browser has been sent to, behind the login's hand-over.
    QUrl waitForPayPage();
    /// Sends the page's form, and follows its link back into the app.
    void submitPayPage(const QUrl& page, const Percent::Fields& form = {});

    standin::StoreService& shop();
    /// The parameters of each call of an API method so far.
    QList<QJsonObject> callsOf(const QString& method) const;
    void answer(const QString& path, const QJsonValue& json);
    static DownloadStatus statusOf(const QString& id);
    [[nodiscard]] static bool reaches(const QString& id, DownloadStatus status);
    /// Once covers and pages have been drawn; nothing unless pictures are wanted.
    static void takeFinishedPicture(const QString& name);

    QStringList opened;

private:
    SystemOpener browser_;
    qsizetype payPagesSeen_ = 0;
};
