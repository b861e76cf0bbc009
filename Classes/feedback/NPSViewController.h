/*
 * Declares the survey page, whose state is the chosen score, the rows that show it and the
 * lifetime that its pending answers hang on.
 */
#pragma once

#include "feedback/MobileSite.h"
#include "kit/screens/BSBaseViewController.h"

class SettingItemCell;
class SettingsList;

/// The satisfaction survey: one question, answered with a score from 0 to 10.
class NPSViewController : public BSBaseViewController {
public:
    NPSViewController();

protected:
    void viewDidLoad() override;
    void scrollToTop() override;

private:
    View* makeQuestion();
    void choose(int score);
    void submitButtonPressed();
    void takeAnswer(MobileSite::Outcome outcome, int score);
    void switchToFeedbackView(int score);

    SettingsList* npsTable_ = nullptr;
    QMap<int, SettingItemCell*> rows_;
    Button* submitBtn_ = nullptr;
    // Means nothing until a row is chosen; the submit button is disabled until then, so this 0 is
    // not sent by itself.
    int score_ = 0;
    Lifetime submission_;
};
