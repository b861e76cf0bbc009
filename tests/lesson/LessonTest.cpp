/*
 * Writes lessons to the device as files, opens them in the running app and looks into their pages
 * by evaluating script there. Everything that concerns the page goes through `ask`: waitInPage
 * repeats it until a condition holds, send wraps a command in it, and tapInPage uses it to learn
 * where to tap. A lesson has to be opened first, as reader() throws when none comes to the front.
 */
#include "LessonTest.h"

#include "core/Files.h"
#include "core/Paths.h"
#include "core/Setting.h"
#include "database/KLDatabase.h"
#include "storecore/download/ItemFiles.h"
#include "testsupport/Loudspeaker.h"

// The href doubles as the id that the spine refers to, and as the title of the page. So
// text/a.html gives the file OEBPS/text/a.html with the title text/a.html, by which tests
// recognise it. Nothing is escaped, so an href must be fit for an XML attribute as it is.
LessonTest::Content LessonTest::lessonOf(const QStringList& hrefs)
{
    Content content{{"META-INF/container.xml", "<container><rootfile full-path='OEBPS/book.opf'/></container>"}};
    QString manifest, spine;
    for (const QString& href : hrefs) {
        manifest += QString("<item id='%1' href='%1'/>").arg(href);
        spine += QString("<itemref idref='%1'/>").arg(href);
        content["OEBPS/" + href] = "<title>" + href.toUtf8() + "</title>";
    }
    // Both texts go into one call of arg, so a percent sign in the manifest cannot be taken for a
    // placeholder.
    content["OEBPS/book.opf"] =
        QString("<package><manifest>%1</manifest><spine>%2</spine></package>").arg(manifest, spine).toUtf8();
    return content;
}

QString LessonTest::folder()
{
    return ItemFiles::of(kId)->folder();
}

// Clears the folder first, so no file of an earlier lesson is left. Empty content therefore means
// a lesson without files.
void LessonTest::install(const Content& content)
{
    Files::remove(folder());
    for (const auto& [name, bytes] : content.asKeyValueRange())
        Files::write(folder() + '/' + name, bytes);
}

void LessonTest::open()
{
    // The first launch's toast would take the place of a lesson's.
    Setting<bool>("mentioned_missing_server").set(true);
    if (!app)
        launch();
    // Counts 1 for a report on the main thread and 100 for one elsewhere, so a test that expects 1
    // checks the thread as well.
    routes().openLesson(front(), {kId, "第一课", [this] { missingReports += MainQueue::isCurrent() ? 1 : 100; }});
}

// The spine also has text/b.html, empty but for its title, so there is a page to turn to. The
// title A stands before the given markup, and the wait for it makes sure that later script runs in
// this page.
void LessonTest::openPage(const QByteArray& html, int seconds)
{
    Content content = lessonOf({"text/a.html", "text/b.html"});
    content["OEBPS/text/a.html"] = "<meta charset='utf-8'><title>A</title>" + html;
    content["OEBPS/audio/a.wav"] = Loudspeaker::tones(seconds);
    install(content);
    open();
    waitInPage("document.title === 'A'");
}

// The wait has checked the type, so the static cast is enough. Do not call this while another
// screen covers the lesson: it would wait in vain and throw.
EpubReaderViewController& LessonTest::reader()
{
    if (!waitUntil([&] { return dynamic_cast<EpubReaderViewController*>(&front()); }))
        throw std::runtime_error("no lesson shows");
    return static_cast<EpubReaderViewController&>(front());
}

QJsonValue LessonTest::ask(const QString& expression)
{
    return answerOf<QJsonValue>([&](auto done) { reader().webview()->call(Owner::app(), "eval", {expression}, done); });
}

// An expression that throws counts as not yet true, so a condition may reach into elements that
// are still to come.
void LessonTest::waitInPage(const QString& condition)
{
    if (!waitUntil([&] { return ask("try { Boolean(" + condition + ") } catch { false }").toBool(); }))
        throw std::runtime_error("never true in the page: " + condition.toStdString());
}

// `ended` is one global of the page, so wait for one command before the next if its end matters.
// The arguments may use `b` for Base64, as in "b('light')"; left empty, they leave a trailing
// comma, which script allows. The final 0 is the result, so the promise is not handed back.
void LessonTest::send(const QString& name, const QString& arguments)
{
    ask(QString("ended = false, b = Kemlin.base64, Kemlin.exec('BSPageCommands.%1', %2).then(() => ended = true), 0")
            .arg(name, arguments));
}

void LessonTest::command(const QString& name, const QString& arguments)
{
    send(name, arguments);
    waitInPage("ended");
}

// An empty text fits any element, as each text includes it. Selector and text are written as JSON,
// which quotes them for the script.
void LessonTest::tapInPage(const QString& selector, const QString& text)
{
    const QString element = QString("[...document.querySelectorAll(%1)].find(one => one.textContent.includes(%2))")
                                .arg(Json::write(selector), Json::write(text));
    waitInPage(element + " && document.getAnimations().length === 0");
    person::waitForRest();
    // A page may still be scrolling by itself.
    QJsonValue place;
    // Done when two readings in a row agree: exchange stores the new box and returns the old one
    // to compare. The first reading meets a null value, so at least two are taken.
    ASSERT_TRUE(waitUntil([&] {
        waitUntilDrawn();
        const QJsonValue now =
            ask(QString("(e => (e.scrollIntoViewIfNeeded(), e.getBoundingClientRect().toJSON()))(%1)").arg(element));
        return std::exchange(place, now) == now;
    }));
    const QJsonValue& box = place;
    const QRectF rect(box["x"].toDouble(), box["y"].toDouble(), box["width"].toDouble(), box["height"].toDouble());
    person::tapAt(reader().webview()->mapToScene(rect.center()));
}

void LessonTest::waitUntilDrawn()
{
    waitInPage("document.getAnimations().length === 0");
    answerOf<bool>([&](auto done) { reader().webview()->whenDrawn(Owner::app(), [done] { done(true); }); });
}

void LessonTest::takePagePicture(const QString& name)
{
    waitUntilDrawn();
    person::takePicture(name);
}

// The category is a key in the log's content and the name its value: ("show", "subbook") finds the
// logs whose "show" is "subbook". settle() comes first, so that events still under way can reach
// the database.
QList<QJsonObject> LessonTest::events(const QString& category, const QString& name)
{
    settle();
    QList<QJsonObject> found;
    for (const KLDatabase::Log& log : KLDatabase(Paths::documents("logs.db")).logs()) {
        if (log.content[category] == name)
            found.append(log.content);
    }
    return found;
}
