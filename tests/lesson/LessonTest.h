#pragma once

#include "core/Json.h"
#include "lesson/BSWebView.h"
#include "lesson/EpubReaderViewController.h"
#include "testapp/AppTest.h"

/// The whole app, with ways to put a lesson on the device and to look into the page that shows.
class LessonTest : public AppTest {
protected:
    using Content = QMap<QString, QByteArray>;
    static inline const QString kId = "lesson";

    /// The two XML files for pages that lie in OEBPS/, and an empty page for each.
    static Content lessonOf(const QStringList& hrefs);
    static QString folder();
    static void install(const Content& content);

    /// Launches the app if need be. The lesson may fail to load.
    void open();
    /// A lesson of one page, text/a.html, with audio/a.wav beside that folder.
    void openPage(const QByteArray& html, int seconds = 60);

    ViewController& front() { return *app->window().visibleScreen(); }
    /// Waits for it.
    EpubReaderViewController& reader();
    BSMp3PlayerView& player() { return *reader().mp3Player(); }

    /// The value of an expression in the page.
    QJsonValue ask(const QString& expression);
    /// Throws when the expression never holds.
    void waitInPage(const QString& condition);
    /// Sends a command as a page does. `arguments` is script.
    void send(const QString& name, const QString& arguments = {});
    /// The same, and waits for its end.
    void command(const QString& name, const QString& arguments = {});
    /// Taps the first element that fits the selector and holds the text.
    void tapInPage(const QString& selector, const QString& text = {});
    void waitUntilDrawn();
    void takePagePicture(const QString& name);

    /// The usage events of that name which wait for upload.
    static QList<QJsonObject> events(const QString& category, const QString& name);

    int missingReports = 0;
};

class OnlineLessonTest : public LessonTest {
protected:
    TestServer server;
};
