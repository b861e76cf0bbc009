#include "result/DictResultWebView.h"

#include "core/Paths.h"
#include "result/DictCategory.h"
#include "result/EntryDrawing.h"
#include "ui/controls/Spinner.h"
#include "ui/screens/Window.h"
#include "ui/web/WebView.h"

namespace {

constexpr double kProvisionalHeight = 51;
/// A taller section would exceed the largest texture at double size; no real one comes near.
constexpr double kTallestSection = 8000;

} // namespace

DictResultWebView::DictResultWebView(Form form) : form_(form), spinner_(add<Spinner>())
{
    setBackgroundColor(Color::card);
    setClipsToBounds(true);
}

void DictResultWebView::render(const QString& id, const QJsonValue& model)
{
    if (id == id_ && model == model_)
        return loadHTMLView();
    id_ = id;
    model_ = model;
    drawEntry();
    if (page_)
        send();
    else
        loadHTMLView();
}

void DictResultWebView::clear()
{
    rendering_.renewLifetime();
    ++number_;
    id_.clear();
    model_ = {};
    report_.reset();
    answered_ = true;
    removeDrawing();
    hidePage();
}

void DictResultWebView::hidePage()
{
    drawn_ = false;
    spinner_->stop();
    if (page_)
        page_->setAlpha(0);
}

void DictResultWebView::drawEntry()
{
    if (!WebView::isWarm() && !drawing_ && form_ == Form::Section && DictCategory::isMainCell(id_))
        drawing_ = add<EntryDrawing>(model_, width());
}

void DictResultWebView::removeDrawing()
{
    if (drawing_)
        std::exchange(drawing_, nullptr)->dispose();
}

bool DictResultWebView::isAboutToAnswer() const
{
    return !answered_ && page_ && page_->isLoaded();
}

double DictResultWebView::contentHeight() const
{
    if (report_)
        return report_->height;
    return drawing_ ? drawing_->height() : kProvisionalHeight;
}

void DictResultWebView::loadHTMLView()
{
    if (page_)
        return;
    // Started with a word, the window and the head word must not wait for the web engine.
    if (Window* window = Window::shared(); window && !window->hasDrawn())
        return window->afterFirstFrame(this, [this] { loadHTMLView(); });
    page_ = add<WebView>();
    page_->setAlpha(0);
    page_->setPageColor(Color::clear);
    page_->scrollEnabled = form_ == Form::Full;
    page_->onLink = [this](const WebView::Link& link) {
        if (onLink && isDrawn())
            onLink(link.text);
    };
    page_->onMessage = [this](const QString& name, const QJsonValue& value) {
        if (name == "height" && answered_ && report_ && value["number"].toInt() == number_)
            setContentHeight(value["height"].toDouble());
    };
    // Comes again when the page is brought back after a crash.
    page_->onLoadFinished = [this] {
        if (hasModel())
            send();
    };
    page_->onLoadFailed = [this] { spinner_->stop(); };
    placePage();
    page_->loadFile(Paths::resources("www"), "index.html");
    if (hasModel() && !drawing_)
        spinner_->start();
}

void DictResultWebView::releasePage()
{
    rendering_.renewLifetime();
    hidePage();
    firstNumber_ = 0;
    if (page_)
        std::exchange(page_, nullptr)->dispose();
}

void DictResultWebView::scrollToTop()
{
    if (page_)
        page_->scrollToTop();
}

/// An earlier model of the same word is not called back: it may well be on the screen before this one.
void DictResultWebView::send()
{
    answered_ = false;
    if (!isDrawn() && !drawing_)
        spinner_->start();
    if (!page_->isLoaded())
        return;
    const int number = ++number_;
    if (firstNumber_ == 0)
        firstNumber_ = number;
    page_->call(rendering_, "render", {id_, model_, form_ == Form::Full, number},
                [this, number](const QJsonValue& answer) {
                    answered_ = number == number_;
                    receive(answer);
                });
}

void DictResultWebView::receive(const QJsonValue& answer)
{
    report_ = Report{.height = -1, .wordbook = answer["wordbook"].toString()};
    if (const QJsonValue more = answer["more"]; more.isObject())
        report_->more = MoreButton{more["title"].toString(), more["local"].toBool()};
    setContentHeight(answer["height"].toDouble());
    // Without an answer the page may still hold the model before.
    if (!answer.isObject())
        return hidePage();
    // A new page has no former word to hide, so its picture shows the moment it comes. Over the same text in a drawing
    // it would look bold for that moment.
    if (number_ == firstNumber_ && !drawing_) {
        spinner_->stop();
        page_->setAlpha(1);
    }
    page_->whenDrawn(rendering_, [this] {
        drawn_ = true;
        removeDrawing();
        spinner_->stop();
        page_->setAlpha(1);
        if (onDrawn)
            onDrawn();
    });
}

void DictResultWebView::setContentHeight(double height)
{
    height = std::clamp(height, 0.0, kTallestSection);
    if (std::exchange(report_->height, height) == height)
        return;
    // Now, not when the list gets to it: the picture waits for the size.
    placePage();
    if (onReport)
        onReport();
}

void DictResultWebView::layoutSubviews()
{
    spinner_->setCenter(bounds().center());
    placePage();
}

void DictResultWebView::placePage()
{
    if (!page_)
        return;
    // A section's first picture is drawn before its height is known, and must fill as much as can be seen of the card.
    // Between two words its page keeps its size, which saves it a layout.
    if (form_ == Form::Full)
        page_->setFrame(bounds());
    else if (firstNumber_ == 0)
        page_->setFrame(0, 0, width(), Metric::screenHeight);
    else if (report_)
        page_->setFrame(0, 0, width(), std::max(1.0, contentHeight()));
}
