#pragma once

#include "books/MSSettings.h"
#include "reader/section/BookMenu.h"
#include "reader/section/SelectionHandles.h"

#include <QJsonArray>

class NRBookInfo;
class NRBookSectionView;
class SectionActionDelegate;

/// What is selected in a section view, its highlights, and the menu that acts on either.
class SectionMenu {
public:
    SectionMenu(NRBookSectionView& view, NRBookInfo& book, SectionActionDelegate& actions);

    /// Between two points of the window. A selection that `isComplete` gets the menu.
    void select(QPointF from, QPointF to, bool byWords, bool isComplete);
    const QString& selectedText() const { return selectedText_; }
    void showForHighlight(const QString& tag);

    /// Still true for the touch or key that closes it.
    bool isShowing() const { return isShowing_; }
    /// Takes the menu and the selection away.
    void close();

    /// `bound` is what the menu was shown for: the tag of a highlight, or the text to look up in an encyclopedia.
    void menuAction(MenuAction action, QString bound = {});

private:
    void moveEnd(Gesture::Phase phase, SelectionHandles::End end, QPointF to);
    void changeSelection(const QString& function, const QJsonArray& arguments, bool isComplete);
    QJsonValue onPage(QPointF inWindow) const;
    void show(MenuType type, const QString& bound, const QRectF& target);
    void hide();
    QRectF rectOfHighlight(const QString& tag) const;

    QString newTag() const;
    void jsHighlightSelectedString(std::function<void(const QString& tag, bool isNew)> then);
    void jsRemoveHighlightString(const QString& tag);
    void jsChangeHighlightString(const QString& tag, MSSettings::HighlightColor color);
    void saveHighlights(const QString& function, const QJsonArray& arguments,
                        std::function<void(const QJsonValue&)> answer = {});
    void highlightsNotSaved();

    NRBookSectionView& view_;
    NRBookInfo& book_;
    SectionActionDelegate& actions_;
    SelectionHandles* handles_;
    QString selectedText_;
    QRectF selectionRect_;
    bool hasSelection_ = false;
    bool isShowing_ = false;
    /// Of the menu that shows, or is about to.
    Lifetime menu_;
    Lifetime lifetime_;
};
