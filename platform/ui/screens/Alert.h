#pragma once

#include "ui/view/View.h"

/// One answer to an alert or an action sheet.
struct Choice {
    enum class Role {
        Normal,
        Default,     ///< blue; Return chooses it
        Cancel,      ///< Escape chooses it
        Destructive, ///< red
    };

    QString title;
    Role role = Role::Normal;
    std::function<void()> action;
};

/// A question or a message in front of everything. It goes away with its owner, unanswered.
class Alert : public View {
public:
    /// Without choices it has the single answer "确定".
    static Alert* show(Owner owner, const QString& title, const QString& message, QList<Choice> choices = {});
    /// The choices rise from the bottom edge; the cancelling one stands apart, and a tap outside chooses it.
    static Alert* showSheet(Owner owner, const QString& title, QList<Choice> choices);

    ~Alert() override;

    /// Closes it without an answer.
    void dismiss();

    bool touchBegan(const Touch& touch) override;
    bool wheel(const Wheel&) override { return true; }
    bool keyPressed(const QKeyEvent& key) override;

private:
    Alert(Owner owner, QList<Choice> choices, bool isSheet);

    void buildAlert(const QString& title, const QString& message);
    void buildSheet(const QString& title);
    View* addChoiceButton(View* parent, const Choice& choice, const QRectF& frame);
    void open();
    void choose(Choice choice);
    bool chooseRole(Choice::Role role);

    Owner owner_;
    Owner::Hook hook_ = 0;
    QList<Choice> choices_;
    bool isSheet_;
    bool closing_ = false;
    View* veil_;
    View* panel_;
};
