/*
 * Gives the tests of the translation tab their common steps, done through the window as a user
 * would do them. openTab comes first, as it starts the app; translate and choosePair then act on
 * it. The page is read by scripts whose answers are waited for, the history and statistics from
 * the app's own databases.
 */
#include "TranslationTab.h"

#include "core/Paths.h"
#include "database/KLDatabase.h"
#include "database/KLDictHistory.h"
#include "testapp/LoggedEvents.h"
#include "ui/controls/TextView.h"
#include "ui/lists/TableView.h"
#include "ui/web/WebView.h"

#include <QClipboard>
#include <QGuiApplication>

using namespace person;

void TranslationTab::openTab()
{
    // Events that cannot be uploaded stay where they can be counted.
    server.fail(kEventUploads, standin::Fault::Refusing);
    // Set before the launch, so that it also holds for whatever is sent while the app starts.
    launch();
    tap("翻译");
    waitFor("在此输入要翻译的文本");
}

void TranslationTab::choosePair(const QString& label)
{
    tapAt({160, 42});
    waitForRest();
    // The row may be scrolled out of sight, so the list is looked at as it is, then after a turn
    // of the wheel one way, then after one the other way.
    for (const double way : {-400.0, 400.0}) {
        if (std::ranges::any_of(findAll(label), [](View* view) { return dynamic_cast<TableViewCell*>(view); }))
            break;
        wheel({160, 150}, way);
        waitForRest();
    }
    const QList<View*> views = findAll(label);
    // The label can also stand outside the list, so only a table cell counts as the row.
    const auto row = std::ranges::find_if(views, [](View* view) { return dynamic_cast<TableViewCell*>(view); });
    tap(row == views.end() ? nullptr : *row);
    waitForRest();
}

void TranslationTab::translate(const QString& text)
{
    tap(&box());
    // Overwrites the clipboard, so a test that checks copied text must do so before its next
    // translate.
    QGuiApplication::clipboard()->setText(text);
    press(Qt::Key_A, Qt::ControlModifier);
    press(Qt::Key_V, Qt::ControlModifier);
    press(Qt::Key_Return, Qt::ControlModifier);
}

void TranslationTab::answerWith(const QString& xml)
{
    // The content goes in unescaped: a caller who wants a literal "&" or "<" must escape it.
    server.route(kPath, [xml](const auto&) { return standin::Reply::xml("<r><tgt>" + xml.toUtf8() + "</tgt></r>"); });
}

TextView& TranslationTab::box()
{
    return dynamic_cast<TextView&>(*waitFor("在此输入要翻译的文本"));
}

QJsonValue TranslationTab::askPage(const QString& script)
{
    if (!waitUntil([] { return find<WebView>() != nullptr; }))
        throw std::runtime_error("no page is showing");
    return answerOf<QJsonValue>([&](auto done) { find<WebView>()->call(Owner::app(), "eval", {script}, done); });
}

QString TranslationTab::pageSaying(const QString& part)
{
    QString said;
    // Keeps the last reading for the error and the result. Both values go into one arg call, so a
    // "%1" in the page's own text is not filled in.
    if (!waitUntil([&] { return (said = askPage("document.body.innerText").toString()).contains(part); }))
        throw std::runtime_error(QString("The page never said \"%1\", but: %2").arg(part, said).toStdString());
    return said.replace(QRegularExpression("\n+"), "\n").trimmed();
}

void TranslationTab::waitForPicture()
{
    waitForRest();
    // Needs a page that is already there; callers wait for its text first.
    answerOf<bool>([](auto done) { find<WebView>()->whenDrawn(Owner::app(), [done] { done(true); }); });
}

void TranslationTab::tapLink(const QString& text)
{
    waitForPicture();
    // The text must match the whole link, punctuation included, and hold no double quote. A
    // wrapped link is tapped in its first line, just inside the corner.
    const QJsonValue place = askPage(
        QString(R"([...document.links].find(a => a.innerText == "%1").getClientRects()[0].toJSON())").arg(text));
    if (!place.isObject())
        throw std::runtime_error("no link says " + text.toStdString());
    tapAt(find<WebView>()->mapToScene({place["x"].toDouble() + 3, place["y"].toDouble() + 8}));
}

QStringList TranslationTab::history()
{
    settle();
    QStringList rows;
    for (const TransHistoryItem& item : KLDictHistory::sharedInstance().getTransHistory())
        rows.append(QString("%1|%2=%3").arg(QString::number(item.language), item.sentense, item.translation));
    return rows;
}

int TranslationTab::logged(const QString& name, const QString& value)
{
    settle();
    int count = 0;
    // The name may stand in any field of an event, but the value is compared with its type alone.
    for (const auto& [id, event] : KLDatabase(Paths::documents("logs.db")).logs())
        count += event.toVariantMap().values().contains(name) && (value.isEmpty() || event["type"] == value);
    return count;
}
