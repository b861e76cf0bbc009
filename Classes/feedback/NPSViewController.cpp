/*
 * Asks one question, takes a score from a list of eleven rows and sends it. choose() keeps score_
 * and the marks of the rows in step and enables the submit button, which stays enabled, so several
 * requests can be under way at once; takeAnswer() acts on the first answer and drops the rest. A
 * score that was taken leads to an offer to write an opinion, and the score goes along to that
 * form. Any other outcome closes the page and is told afterwards.
 */
#include "feedback/NPSViewController.h"

#include "feedback/FeedbackViewController.h"
#include "kit/widgets/ExceptionView.h"
#include "kit/widgets/SettingItemCell.h"
#include "kit/widgets/SettingsList.h"
#include "ui/controls/Button.h"
#include "ui/controls/Label.h"
#include "ui/screens/Alert.h"
#include "ui/screens/Toast.h"
#include "ui/view/Animation.h"
#include "util/KLUtils.h"

using namespace std::chrono_literals;

namespace {

// The first half speeds up and the second slows down, so the two quarter turns look like one turn
// of half a second.
constexpr Timing kTurnAway{250ms, QEasingCurve::InQuad};
constexpr Timing kTurnUp{250ms, QEasingCurve::OutQuad};

QString labelOf(int score)
{
    switch (score) {
    case 10: return "10分（非常愿意）";
    case 5: return "5分（也许会）";
    case 0: return "0分（绝对不会）";
    default: return QString::number(score);
    }
}

} // namespace

NPSViewController::NPSViewController()
{
    setHidesTabBar(true);
}

void NPSViewController::viewDidLoad()
{
    BSBaseViewController::viewDidLoad();
    setTitle("满意度调查");
    submitBtn_ = NavigationBar::iconButton(Picture::named("icon_submit"), "提交", [this] { submitButtonPressed(); });
    submitBtn_->setEnabled(false);
    navigationBar()->setRightItem(submitBtn_);

    npsTable_ = view()->add<SettingsList>();
    npsTable_->fillSuperview();
    npsTable_->addRow(makeQuestion());
    // Built from 10 down to 0, so the best score stands at the top; rows_ finds a row by its score
    // and not by its place.
    for (int score = 10; score >= 0; --score) {
        rows_[score] = npsTable_->addLink({}, labelOf(score), [this, score] { choose(score); });
        rows_[score]->setIndicator(SettingItemCell::Indicator::RadioOff);
    }
}

View* NPSViewController::makeQuestion()
{
    auto* row = new View;
    row->resize({view()->width() - 2 * Metric::cardMargin, 70});
    auto* label = row->add<Label>("您在多大程度上愿意向您的朋友推荐Kemlin词典？", Type::meaning.bold(), Color::ink);
    label->setNumberOfLines(0);
    label->setFrame(row->bounds().adjusted(Metric::margin, 0, -Metric::margin, 0));
    return row;
}

void NPSViewController::scrollToTop()
{
    npsTable_->scrollToTop();
}

void NPSViewController::choose(int score)
{
    // The old mark goes before the new one is set, so choosing the same row twice leaves it on. At
    // the first choice score_ is still 0, and row 0 is turned off without having been on.
    rows_[std::exchange(score_, score)]->setIndicator(SettingItemCell::Indicator::RadioOff);
    rows_[score]->setIndicator(SettingItemCell::Indicator::RadioOn);
    submitBtn_->setEnabled(true);
}

void NPSViewController::submitButtonPressed()
{
    // The callback hangs on submission_ as well as on the screen, so renewing submission_ silences
    // the requests still open while the screen lives on. The score is copied, since another may be
    // chosen before the answer comes.
    MobileSite::send(
        this, MobileSite::NPSEvent{score_},
        Owner(submission_).guard([this, score = score_](MobileSite::Outcome outcome) { takeAnswer(outcome, score); }));
}

void NPSViewController::takeAnswer(MobileSite::Outcome outcome, int score)
{
    // Of several submissions, only the first answer counts.
    submission_.renewLifetime();
    if (outcome != MobileSite::Outcome::Taken) {
        dissmissSelfAnimated();
        // The screen is on its way out, so the wait belongs to the app, and the callback holds the
        // outcome but not the screen.
        return MainQueue::after(Owner::app(), 500ms, [outcome] {
            if (outcome == MobileSite::Outcome::Failed)
                showExceptionView();
            else
                Toast::show(KLUtils::unansweredBy("服务器"), Toast::kLasting);
        });
    }
    Alert::show(this, "谢谢参与调查！", "我们希望了解您的意见和建议。",
                {{"关闭", Choice::Role::Cancel, [this] { dissmissSelfAnimated(); }},
                 {"提意见", Choice::Role::Default, [this, score] { switchToFeedbackView(score); }}});
}

// The form is the back of the survey's page.
void NPSViewController::switchToFeedbackView(int score)
{
    Animation::run(
        this, kTurnAway, [this] { frameView()->setFlip(-90); },
        [this, score](bool) {
            // Both pages are edge-on at this moment, which hides the exchange. The survey is set
            // upright again for when the user comes back to it, and the form starts at 90 degrees
            // to finish the turn.
            const auto form = makeScreen<FeedbackViewController>(score);
            push(form, false);
            frameView()->setFlip(0);
            form->frameView()->setFlip(90);
            Animation::run(*form, kTurnUp, [&] { form->frameView()->setFlip(0); });
        });
}
