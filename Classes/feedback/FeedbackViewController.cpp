/*
 * Collects an opinion, an optional contact number and an optional name, and sends them with a
 * survey's score if one was given. The submit button goes through sending_ to submit(), which
 * locks the form, starts the timer and sends a copy of what is typed; takeAnswer() then unlocks
 * the form and either keeps or leaves it. The timer doubles as the state: while it is active, an
 * answer is awaited and the form stays locked. If it runs out first, the form is given back and an
 * answer may still come later.
 */
#include "feedback/FeedbackViewController.h"

#include "kit/widgets/ExceptionView.h"
#include "kit/widgets/SettingsList.h"
#include "ui/controls/Button.h"
#include "ui/controls/Label.h"
#include "ui/controls/TextField.h"
#include "ui/controls/TextView.h"
#include "ui/screens/Toast.h"
#include "util/KLUtils.h"

namespace {

/// After this the form is given back, though the request goes on.
constexpr std::chrono::seconds kPatience{10};
constexpr double kOpinionHeight = 120;

/// Its hint is smaller than its text, since the longest would not fit otherwise.
class DetailField : public TextField {
public:
    DetailField()
    {
        setStyle(Type::value);
        placeholderLabel()->setStyle(Type::caption);
    }
};

} // namespace

// A score out of range becomes kNoScore rather than the nearest valid one: 11 and -5 both end as
// -1, and 0 stays a real score.
FeedbackViewController::FeedbackViewController(int score)
    : score_(score >= 0 && score <= 10 ? score : MobileSite::kNoScore)
{
    setHidesTabBar(true);
}

void FeedbackViewController::viewDidLoad()
{
    KemlinHideInputViewContoller::viewDidLoad();
    setTitle("意见反馈");
    if (use_ == Use::Presented)
        navigationBar()->setLeftItem(NavigationBar::textButton("返回", [this] { dismiss(); }));
    submitBtn_ = NavigationBar::iconButton(Picture::named("icon_submit"), "提交", [this] { submitButtonPressed(); });
    submitBtn_->setEnabled(false);
    navigationBar()->setRightItem(submitBtn_);
    clearEditButton()->setHidden(true);

    feedbackTable_ = view()->add<SettingsList>();
    feedbackTable_->fillSuperview();
    feedbackTextView_ = new TextView;
    feedbackTextView_->resize({0, kOpinionHeight});
    feedbackTextView_->setStyle(Type::meaning);
    feedbackTextView_->setInsets({Metric::margin, 10, Metric::margin, 10});
    feedbackTextView_->setAccessibleName("意见或建议");
    feedbackTextView_->setAccessoryView(keyboardFunction());
    // The opinion is the one field that is required, so it alone decides whether the button can be
    // pressed.
    feedbackTextView_->onChanged = [this] { submitBtn_->setEnabled(!KLUtils::isEmpty(feedbackTextView_->text())); };
    feedbackTextView_->onReturn = [this] { submitBtn_->activate(); };
    feedbackTable_->addGroup("您对Kemlin词典的意见或建议（必填）");
    feedbackTable_->addRow(feedbackTextView_);

    emailField_ = addField("您的联系方式：QQ或手机（选填）");
    emailField_->setAccessibleName("联系方式");
    emailField_->setPlaceholder("每周选出5位留下联系方式的用户赠送精美礼品");
    emailField_->onReturn = [this] { contactField_->beginEditing(); };
    contactField_ = addField("您的称呼（选填）");
    contactField_->setAccessibleName("称呼");
    contactField_->onReturn = [this] { hideInput(); };
}

TextField* FeedbackViewController::addField(const QString& caption)
{
    auto* field = new DetailField;
    field->resize({0, Metric::row});
    field->setInsets({Metric::margin, 0, 4, 0});
    field->setShowsClearButton(true);
    field->setAccessoryView(keyboardFunction());
    feedbackTable_->addGroup(caption);
    feedbackTable_->addRow(field);
    return field;
}

void FeedbackViewController::viewDidAppear(bool animated)
{
    KemlinHideInputViewContoller::viewDidAppear(animated);
    // Text that is already there means the user is coming back to it, so the keyboard is not
    // raised again.
    if (feedbackTextView_->text().isEmpty())
        feedbackTextView_->beginEditing();
}

void FeedbackViewController::scrollToTop()
{
    feedbackTable_->scrollToTop();
}

void FeedbackViewController::submitButtonPressed()
{
    hideInput();
    sending_.start(this, [this] { submit(); });
}

void FeedbackViewController::submit()
{
    setSubmitting(true);
    fbTimer_.start(kPatience, [this] {
        setSubmitting(false);
        sending_.noAnswerCame();
    });
    // Ends the wait for any earlier submission, so that its late answer is not taken for the
    // answer to this one.
    submission_.renewLifetime();
    // The callback carries its own copy of the fields, for takeAnswer() to compare with what the
    // form holds by then.
    MobileSite::send(submission_, typed(),
                     [this, sent = typed()](MobileSite::Outcome outcome) { takeAnswer(outcome, sent); });
}

MobileSite::FeedbackEvent FeedbackViewController::typed() const
{
    return {feedbackTextView_->text().trimmed(), emailField_->text().trimmed(), contactField_->text().trimmed(),
            score_};
}

void FeedbackViewController::setSubmitting(bool submitting)
{
    // Nor can the form be left meanwhile: its text would be lost if the request failed.
    view()->userInteractionEnabled = navigationBar()->userInteractionEnabled = !submitting;
    frameView()->isModal = submitting;
    submitting ? displayActivity("正在提交，请稍候...") : hideTip();
}

// An answer after 4 seconds finds the timer active, stops it and unlocks the form. One after 12
// seconds finds that the timer's callback has done this already, and only the outcome is left to
// deal with.
void FeedbackViewController::takeAnswer(MobileSite::Outcome outcome, const MobileSite::FeedbackEvent& sent)
{
    // After the time is up the form has been given back, and no answer said to have come.
    const bool isAwaited = fbTimer_.isActive();
    if (isAwaited) {
        fbTimer_.stop();
        setSubmitting(false);
    }
    if (outcome == MobileSite::Outcome::Unanswered) {
        if (isAwaited)
            sending_.noAnswerCame();
        // Nothing is left to show here: the missing answer has been reported once, either just
        // above or when the time ran out. The form keeps its text.
        return;
    }
    // One that failed at once says nothing of another before it that was never answered.
    if (!isAwaited || outcome == MobileSite::Outcome::Taken)
        sending_.answerCame();
    if (outcome == MobileSite::Outcome::Failed)
        return showExceptionView();
    Toast::show("感谢您的反馈，我们会认真考虑并采纳。", Toast::kLasting);
    // Once the time is up the user can edit the form again. If the text is no longer what was
    // sent, leaving would lose the changes, so the form stays open after the thanks.
    if (typed() != sent)
        return;
    if (use_ == Use::Presented)
        dismiss();
    else if (NavigationController* stack = navigationController())
        stack->popToRoot();
}
