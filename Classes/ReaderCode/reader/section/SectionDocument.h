#pragma once

#include "books/model/BookCatalog.h"
#include "core/Lifetime.h"
#include "reader/page/PictureBookMarkup.h"
#include "reader/section/SectionReport.h"

#include <QJsonArray>

class NRBookInfo;
class NRBookWebView;

/// A section inside its web view: loads it, has it measured, and speaks to the script there.
///
/// Whatever is asked of a document is forgotten, unanswered, when the next load begins.
class SectionDocument {
public:
    enum class State { Empty, Loading, Ready, Failed };
    using Answer = std::function<void(const QJsonValue&)>;

    SectionDocument(NRBookInfo& book, NRBookWebView& webView);

    /// The state has become Ready or Failed. It comes again after the page's process has died.
    std::function<void()> onLoadEnded;
    /// What the page shows has changed by one of the calls below.
    std::function<void()> onChanged;

    void load(const Section& section, PageLayout layout);
    State state() const { return state_; }
    /// Null while empty.
    const Section* section() const { return section_; }
    PageLayout layout() const { return layout_; }
    const SectionReport& report() const { return report_; }
    const QList<FullPageImage>& fullPageImages() const { return fullPageImages_; }
    Owner whileLoaded() const { return load_; }

    /// Takes on the colours of the reader's settings.
    void refreshLook();
    /// Shows the row of pages from `offset` on. A step of a movement is left out while the page is still busy with the
    /// one before.
    void moveTo(double offset, bool isLastStep);
    /// Calls back at once when nothing has changed since the last time.
    void whenDrawn(Owner owner, std::function<void()> drawn);

    /// Calls a function of resources/reader/script.js that only answers.
    void ask(Owner owner, const QString& function, const QJsonArray& arguments, Answer answer);
    /// One that changes what is shown.
    void change(Owner owner, const QString& function, const QJsonArray& arguments, Answer answer = {});
    /// One that changes the highlights. The page is then saved, before any later load; `onFailure` is told otherwise.
    void changeAndSave(const QString& function, const QJsonArray& arguments, Answer answer,
                       std::function<void()> onFailure);

private:
    void build();
    void webViewDidFinishLoad();
    void measure();
    void endLoad(State state);

    NRBookInfo& book_;
    NRBookWebView& webView_;
    State state_ = State::Empty;
    const Section* section_ = nullptr;
    PageLayout layout_;
    SectionReport report_;
    QList<FullPageImage> fullPageImages_;
    /// Whether the web view has been given the section that is wanted.
    bool isHandedOver_ = false;
    /// Changes whose markup is still on its way here.
    int unsavedChanges_ = 0;
    double offset_ = 0;
    int movesUnderWay_ = 0;
    int revision_ = 0;
    int drawnRevision_ = -1;
    Lifetime load_;
    Lifetime lifetime_;
};
