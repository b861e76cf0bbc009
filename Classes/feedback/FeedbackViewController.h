#pragma once

#include "feedback/MobileSite.h"
#include "kit/screens/KemlinHideInputViewContoller.h"
#include "kit/widgets/SendOnce.h"

class SettingsList;
class TextField;
class TextView;

/// The form for an opinion. It stays, with its text, until the server has taken that.
class FeedbackViewController : public KemlinHideInputViewContoller {
public:
    enum class Use { Pushed, Presented };

    /// A survey's score from 0 to 10 goes along with the opinion; any other number is none.
    explicit FeedbackViewController(int score = MobileSite::kNoScore);

    /// Before the view loads. A presented form is the root of a stack of its own.
    void setUse(Use use) { use_ = use; }

    bool allowsSwipeBack() const override { return !fbTimer_.isActive(); }

protected:
    void viewDidLoad() override;
    void viewDidAppear(bool animated) override;
    void scrollToTop() override;

private:
    TextField* addField(const QString& caption);
    void submitButtonPressed();
    void submit();
    MobileSite::FeedbackEvent typed() const;
    void setSubmitting(bool submitting);
    void takeAnswer(MobileSite::Outcome outcome, const MobileSite::FeedbackEvent& sent);

    const int score_;
    Use use_ = Use::Pushed;
    SettingsList* feedbackTable_ = nullptr;
    TextView* feedbackTextView_ = nullptr;
    TextField* emailField_ = nullptr;
    TextField* contactField_ = nullptr;
    Button* submitBtn_ = nullptr;
    SendOnce sending_{"意见", "服务器"};
    Timer fbTimer_;
    Lifetime submission_;
};
