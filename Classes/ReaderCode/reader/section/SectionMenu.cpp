#include "reader/section/SectionMenu.h"

#include "core/Clock.h"
#include "reader/section/NRBookSectionView.h"
#include "reader/section/NRBookWebView.h"
#include "reader/section/SectionNotes.h"
#include "readermodel/NRBookInfo.h"
#include "ui/screens/Toast.h"

#include <QClipboard>
#include <QGuiApplication>

using MSSettings::HighlightColor;

namespace {

/// These are written into the book's saved pages.
QString valueOf(HighlightColor color)
{
    constexpr const char* kValues[] = {"#f9e199", "#c3defa", "#fac3de", "#bee1a6", "#faabab", "#b1bbf7"};
    return kValues[std::clamp(int(color), 1, 6) - 1];
}

} // namespace

SectionMenu::SectionMenu(NRBookSectionView& view, NRBookInfo& book, SectionActionDelegate& actions)
    : view_(view), book_(book), actions_(actions), handles_(view.add<SelectionHandles>())
{
    handles_->fillSuperview();
    handles_->onMove = std::bind_front(&SectionMenu::moveEnd, this);
}

// ---- Selection and menu

void SectionMenu::select(QPointF from, QPointF to, bool byWords, bool isComplete)
{
    hide();
    hasSelection_ = true;
    changeSelection("select", {onPage(from), onPage(to), byWords}, isComplete);
}

void SectionMenu::moveEnd(Gesture::Phase phase, SelectionHandles::End end, QPointF to)
{
    // The touch has closed the menu, which would take the selection along.
    if (phase == Gesture::Phase::Began)
        menu_.renewLifetime();
    if (phase == Gesture::Phase::Cancelled)
        close();
    else if (phase == Gesture::Phase::Began)
        view_.document().change(lifetime_, "takeEnd", {end == SelectionHandles::End::Start});
    else
        changeSelection("moveEnd", {onPage(to)}, phase == Gesture::Phase::Ended);
}

void SectionMenu::changeSelection(const QString& function, const QJsonArray& arguments, bool isComplete)
{
    view_.document().change(menu_, function, arguments, [=, this](const QJsonValue& answer) {
        const QList<QRectF> rects = SectionReport::rectsFrom(answer["rects"]);
        selectedText_ = answer["text"].toString().trimmed();
        selectionRect_ = view_.rectOnPage(rects);
        QList<QRectF> lines;
        for (const QRectF& rect : rects)
            lines.append(view_.rectOnPage({rect}));
        lines.removeIf([](const QRectF& line) { return line.isEmpty(); });
        handles_->placeAt(lines);
        if (!isComplete)
            return;
        if (selectedText_.isEmpty() || lines.isEmpty())
            return close();
        show(MenuType::Selection, {}, selectionRect_.adjusted(0, -SelectionHandles::kHead, 0, SelectionHandles::kHead));
        handles_->setHidden(false);
    });
}

QJsonValue SectionMenu::onPage(QPointF inWindow) const
{
    const QPointF point = view_.bookWebView().mapFromScene(inWindow);
    return QJsonArray{point.x(), point.y()};
}

void SectionMenu::showForHighlight(const QString& tag)
{
    show(book_.isBookMemoExistedWithIndexId(tag) ? MenuType::Note : MenuType::Highlight, tag, rectOfHighlight(tag));
}

QRectF SectionMenu::rectOfHighlight(const QString& tag) const
{
    return view_.rectOnPage(view_.document().report().rectsOfHighlight(tag));
}

void SectionMenu::show(MenuType type, const QString& bound, const QRectF& target)
{
    menu_.renewLifetime();
    isShowing_ = true;
    const auto items =
        BookMenu::items(BookMenu::actionsShown(type), [this, bound](MenuAction action) { menuAction(action, bound); });
    // Later, so that the touch or the key that has closed the menu still finds what it stood for.
    EditMenu::show(menu_, target, items)->onDismissed = [this] { MainQueue::post(menu_, [this] { close(); }); };
}

void SectionMenu::hide()
{
    menu_.renewLifetime();
    isShowing_ = false;
    handles_->setHidden(true);
}

void SectionMenu::close()
{
    hide();
    selectedText_.clear();
    if (std::exchange(hasSelection_, false))
        view_.document().change(lifetime_, "clearSelection", {});
}

void SectionMenu::menuAction(MenuAction action, QString bound)
{
    const QString text = selectedText_;
    hide();
    switch (action) {
    case MenuAction::Dictionary: return actions_.menuActionDictionary(view_, text, selectionRect_);
    case MenuAction::Baike: return show(MenuType::Encyclopedias, text, selectionRect_);
    case MenuAction::HighlightColor:
    case MenuAction::NoteColor: return show(MenuType::Colors, bound, rectOfHighlight(bound));

    case MenuAction::Copy: QGuiApplication::clipboard()->setText(text); break;
    case MenuAction::Translate: actions_.menuActionTranslate(text); break;
    case MenuAction::Search: actions_.menuActionSearch(text); break;
    case MenuAction::Share: actions_.menuActionShare(text); break;
    case MenuAction::BaikeBaidu: actions_.menuActionBaiduBaike(bound); break;
    case MenuAction::BaikeWiki: actions_.menuActionWikiBaike(bound); break;

    case MenuAction::Highlight: jsHighlightSelectedString([](const QString&, bool) {}); break;
    case MenuAction::Note:
        jsHighlightSelectedString([this](const QString& tag, bool isNew) {
            view_.notes().presentNoteWithTagString(tag, [=, this] { isNew ? jsRemoveHighlightString(tag) : void(); });
        });
        break;
    case MenuAction::HighlightNote: view_.notes().presentNoteWithTagString(bound); break;
    case MenuAction::HighlightRemoveHighlight: jsRemoveHighlightString(bound); break;
    case MenuAction::NoteRemoveNote: view_.notes().removeNote(bound); break;

    case MenuAction::ColorYellow:
    case MenuAction::ColorBlue:
    case MenuAction::ColorPink:
    case MenuAction::ColorGreen:
    case MenuAction::ColorRed:
    case MenuAction::ColorPurple:
        jsChangeHighlightString(bound, HighlightColor(1 + int(action) - int(MenuAction::ColorYellow)));
        break;
    }
    close();
}

// ---- Highlights

/// The time of its making, moved on while a highlight or a note has that second already.
QString SectionMenu::newTag() const
{
    const auto tagAt = [](const QDateTime& time) {
        return BookMemo::kHighlightPrefix + time.toString("yyyy-MM-dd HH:mm:ss");
    };
    QDateTime time = Clock::now();
    while (book_.isBookMemoExistedWithIndexId(tagAt(time)) ||
           !view_.document().report().rectsOfHighlight(tagAt(time)).isEmpty())
        time = time.addSecs(1);
    return tagAt(time);
}

void SectionMenu::jsHighlightSelectedString(std::function<void(const QString& tag, bool isNew)> then)
{
    const QString tag = newTag();
    saveHighlights("setHighlightAt", {tag, valueOf(MSSettings::valueForBookHighlightColor())},
                   [tag, then](const QJsonValue& answer) {
                       if (answer["tag"].isString())
                           then(answer["tag"].toString(), answer["tag"] == tag);
                   });
}

void SectionMenu::jsRemoveHighlightString(const QString& tag)
{
    saveHighlights("removeHighlightAt", {tag});
}

void SectionMenu::jsChangeHighlightString(const QString& tag, HighlightColor color)
{
    saveHighlights("changeHighlightAt", {tag, valueOf(color)});
    view_.notes().changeNoteColor(tag, color);
    MSSettings::setValueForBookHighlightColor(color);
}

void SectionMenu::saveHighlights(const QString& function, const QJsonArray& arguments,
                                 std::function<void(const QJsonValue&)> answer)
{
    actions_.highlightsWillChange();
    view_.document().changeAndSave(function, arguments, std::move(answer), [this] { highlightsNotSaved(); });
}

/// The page goes back to what is stored, so that it never shows a highlight that the next opening will lack.
void SectionMenu::highlightsNotSaved()
{
    Toast::show("高亮没能保存，请检查存储空间", Toast::kLasting);
    view_.notes().discardNote();
    SectionDocument& document = view_.document();
    document.load(*document.section(), document.layout());
}
