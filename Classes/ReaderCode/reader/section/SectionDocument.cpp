#include "reader/section/SectionDocument.h"

#include "core/SerialQueue.h"
#include "reader/page/SectionPageBuilder.h"
#include "reader/section/NRBookWebView.h"
#include "readerchrome/skin/NRFontManager.h"
#include "readermodel/NRBookInfo.h"

namespace {

QJsonObject lookFor(PageLayout layout)
{
    const bool isSans = NRFontManager::sharedManager().currentFontDesc() == NRFontManager::kSystemFace;
    return {{"theme", MSSettings::valueForNight() ? "night" : NRBookInfo::currentThemeName()},
            {"fontSize", layout.fontSize},
            {"face", isSans ? "sans" : "serif"}};
}

} // namespace

SectionDocument::SectionDocument(NRBookInfo& book, NRBookWebView& webView) : book_(book), webView_(webView)
{
    const Owner owner(lifetime_);
    webView_.onLoadFinished = owner.guard([this] { webViewDidFinishLoad(); });
    webView_.onLoadFailed = owner.guard([this] {
        if (isHandedOver_)
            endLoad(State::Failed);
    });
    webView_.onMessage = owner.guard([this](const QString& name, const QJsonValue&) {
        if (name == "settled" && isHandedOver_)
            measure();
    });
}

// ---- Loading

void SectionDocument::load(const Section& section, PageLayout layout)
{
    load_.renewLifetime();
    state_ = State::Loading;
    // A page that is only loaded again keeps its pages meanwhile, and so the reader's place in them.
    if (section_ != &section || layout_ != layout)
        report_ = {};
    section_ = &section;
    layout_ = layout;
    fullPageImages_.clear();
    isHandedOver_ = false;
    offset_ = 0;
    movesUnderWay_ = 0;
    ++revision_;
    if (unsavedChanges_ == 0)
        build();
}

void SectionDocument::build()
{
    SectionPageBuilder::queue().run(
        load_,
        [builder = SectionPageBuilder(book_), id = section_->id, fontSize = layout_.fontSize] {
            return builder.createHtmlStringForSectionId(id, fontSize);
        },
        [this](std::optional<SectionHtml> page) {
            if (!page)
                return endLoad(State::Failed);
            fullPageImages_ = page->fullPageImages;
            isHandedOver_ = true;
            webView_.loadHtml(page->text, book_.pages()->bookFolder(), book_.bookCatalog().localPath);
        });
}

void SectionDocument::webViewDidFinishLoad()
{
    if (!isHandedOver_)
        return;
    // The web view has brought a dead page back from the text that it was given, which lacks the highlights since.
    if (state_ == State::Ready)
        return load(*section_, layout_);
    webView_.call(load_, "section.setLook", {lookFor(layout_)});
    webView_.call(load_, "section.tellWhenSettled");
}

void SectionDocument::measure()
{
    QStringList ids = section_->originalIds;
    for (const FullPageImage& image : std::as_const(fullPageImages_))
        ids.append(image.tagId);
    const QJsonArray arguments{QJsonValue(QJsonArray::fromStringList(ids))};
    webView_.call(load_, "section.measure", arguments, [this, ids](const QJsonValue& measured) {
        report_ = SectionReport::from(measured, ids);
        endLoad(measured.isObject() ? State::Ready : State::Failed);
    });
}

void SectionDocument::endLoad(State state)
{
    state_ = state;
    if (state == State::Failed) {
        isHandedOver_ = false;
        report_ = {};
    }
    // It may have become night meanwhile.
    refreshLook();
    onLoadEnded();
}

// ---- Speaking to the page

void SectionDocument::refreshLook()
{
    change(load_, "setLook", {lookFor(layout_)});
}

void SectionDocument::moveTo(double offset, bool isLastStep)
{
    if (state_ != State::Ready || offset == offset_ || (movesUnderWay_ > 0 && !isLastStep))
        return;
    offset_ = offset;
    ++revision_;
    ++movesUnderWay_;
    ask(load_, "moveTo", {Metric::snapped(offset)}, [this](const QJsonValue&) { --movesUnderWay_; });
}

void SectionDocument::whenDrawn(Owner owner, std::function<void()> drawn)
{
    if (state_ != State::Ready || drawnRevision_ == revision_)
        return drawn();
    webView_.whenDrawn(load_, [this, revision = revision_, drawn = owner.guard(std::move(drawn))]() mutable {
        drawnRevision_ = revision;
        drawn();
    });
}

void SectionDocument::ask(Owner owner, const QString& function, const QJsonArray& arguments, Answer answer)
{
    if (state_ != State::Ready)
        return answer ? answer(QJsonValue::Undefined) : void();
    webView_.call(load_, "section." + function, arguments, answer ? Answer(owner.guard(std::move(answer))) : Answer());
}

void SectionDocument::change(Owner owner, const QString& function, const QJsonArray& arguments, Answer answer)
{
    ++revision_;
    ask(owner, function, arguments, std::move(answer));
    if (state_ == State::Ready)
        onChanged();
}

void SectionDocument::changeAndSave(const QString& function, const QJsonArray& arguments, Answer answer,
                                    std::function<void()> onFailure)
{
    if (state_ != State::Ready)
        return;
    const auto save = [this, id = section_->id, load = Owner(load_), answer, onFailure](const QJsonValue& result) {
        if (result["blocks"].isString()) {
            SectionPageBuilder::queue().run(
                lifetime_,
                [builder = SectionPageBuilder(book_), blocks = result["blocks"].toString(), id] {
                    return builder.saveHtmlString(blocks, id);
                },
                [onFailure](bool saved) { saved ? void() : onFailure(); });
        } else if (result.isUndefined()) {
            onFailure();
        }
        --unsavedChanges_;
        if (!load.alive())
            return unsavedChanges_ == 0 ? build() : void();
        if (result["links"].isArray())
            report_.links = SectionLink::listFrom(result["links"]);
        if (answer)
            answer(result);
    };
    ++unsavedChanges_;
    ++revision_;
    webView_.call(lifetime_, "section." + function, arguments, save);
    onChanged();
}
