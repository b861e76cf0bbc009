#pragma once

#include "ui/view/View.h"

/// A dark strip of commands that points at a rectangle, such as a selection. There is one at a time.
///
/// It closes at a choice, at a key, when its owner goes, and at a touch or a turn of the wheel beside it. Those still
/// reach what lies there, so that a selection's handle can be taken at once; only Escape goes no further.
class EditMenu : public View {
public:
    struct Item {
        QString title;
        std::function<void()> action;
    };

    /// Above `target`, which is in the window, or below it where there is no room. Null without items.
    static EditMenu* show(Owner owner, const QRectF& target, const QList<Item>& items);
    /// The same, clear of the line of text that the pointer is on.
    static EditMenu* showAtPointer(Owner owner, QPointF point, const QList<Item>& items);
    /// Closes the one that shows, if any, without its `onDismissed`.
    static void hide();
    static bool isOpen();
    /// To be asked before a paste. Says so when the program that has copied something does not answer.
    static bool mayPaste();

    ~EditMenu() override;

    /// A person has closed it without a choice.
    std::function<void()> onDismissed;

    bool touchBegan(const Touch&) override { return true; }

protected:
    void draw(QPainter& painter) override;
    bool eventFilter(QObject* watched, QEvent* event) override;

private:
    EditMenu(Owner owner, const QList<Item>& items);

    void layOutItems(const QList<Item>& items);
    void pointAt(const QRectF& target);
    void close();

    Owner owner_;
    Owner::Hook hook_ = 0;
    View* strip_;
    QPointF tip_;
};
