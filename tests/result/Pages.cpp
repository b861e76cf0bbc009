#include "Pages.h"

#include "core/Json.h"
#include "result/DictResultWebView.h"
#include "testui/Person.h"
#include "ui/lists/ScrollView.h"
#include "ui/screens/Window.h"
#include "ui/web/WebView.h"

namespace {

template <class T>
QList<T*> allInside(View* view)
{
    QList<T*> found;
    if (auto* wanted = dynamic_cast<T*>(view))
        found.append(wanted);
    for (View* subview : view->subviews())
        found += allInside<T>(subview);
    return found;
}

[[noreturn]] void giveUp(const QString& what)
{
    person::takePicture("failure");
    throw std::runtime_error((what + "\nShowing: " + person::everythingSeen().join(" | ")).toStdString());
}

} // namespace

DictResultWebView* pages::waitFor(const QString& name)
{
    DictResultWebView* found = nullptr;
    const auto look = [&] {
        for (auto* page : allInside<DictResultWebView>(Window::shared()->visibleScreen()->view())) {
            if (page->accessibleName() == name && page->isShowing() && page->isDrawn())
                found = page;
        }
        return found != nullptr;
    };
    if (!waitUntil(look))
        giveUp("Never drawn: " + name);
    return found;
}

QJsonValue pages::evaluate(DictResultWebView* page, const QString& script)
{
    WebView* web = allInside<WebView>(page).first();
    return answerOf<QJsonValue>([&](auto done) { web->call(Owner::app(), "eval", {script}, done); });
}

QString pages::text(const QString& name)
{
    return evaluate(waitFor(name), "document.body.innerText").toString();
}

void pages::waitForText(const QString& name, const QString& part)
{
    if (!waitUntil([&] { return text(name).contains(part); }))
        giveUp(name + " never held " + part + ", but: " + text(name));
}

void pages::tap(const QString& name, const QString& selector)
{
    DictResultWebView* page = waitFor(name);
    const QJsonValue box = evaluate(page, "{ const element = document.querySelector(" + Json::write(selector) +
                                              "); element.scrollIntoView({block: 'nearest'});"
                                              "element.getBoundingClientRect().toJSON() }");
    if (!box.isObject())
        giveUp(name + " has no " + selector);
    const QPointF middle =
        QRectF(box["x"].toDouble(), box["y"].toDouble(), box["width"].toDouble(), box["height"].toDouble()).center();
    person::waitForRest();
    for (View* around = page; around; around = around->superview()) {
        if (auto* list = dynamic_cast<ScrollView*>(around))
            list->setContentOffset({0, page->mapToItem(list->content(), middle).y() - list->height() / 3});
    }
    answerOf<bool>(
        [&](auto done) { allInside<WebView>(page).first()->whenDrawn(Owner::app(), [done] { done(true); }); });
    person::waitForRest();
    person::tapAt(page->mapToScene(middle));
}

QList<QPointer<QObject>> pages::webViews()
{
    const QList<WebView*> views = allInside<WebView>(Window::shared()->visibleScreen()->view());
    return {views.begin(), views.end()};
}
