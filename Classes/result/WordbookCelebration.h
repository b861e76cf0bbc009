#pragma once

#include "ui/screens/DismissibleView.h"

/// What follows the saving of a word: it flies down to the wordbook's tab, and a toast confirms it. The very first
/// time, a tip about syncing takes the toast's place. All of it lies over the window and goes with `owner`.
class WordbookCelebration : public DismissibleView {
public:
    static void show(Owner owner, const QString& word);

    ~WordbookCelebration() override;

    void dismiss() override { dispose(); }
    bool keyPressed(const QKeyEvent& key) override;

private:
    explicit WordbookCelebration(Owner owner);

    void fly(const QString& word);
    void land(View* label);
    void showSyncWordBookView();

    Owner owner_;
    Owner::Hook hook_;
};
