/*
 * After noAnswerCame(), start() asks before it sends, and goes on asking until answerCame() clears
 * the flag; agreeing to send again does not clear it.
 */
#include "kit/widgets/SendOnce.h"

#include "ui/screens/Alert.h"
#include "ui/screens/Toast.h"
#include "util/KLUtils.h"

void SendOnce::start(Owner form, std::function<void()> send)
{
    if (!mayHaveArrived_)
        return send();
    Alert::show(form, what_ + "可能已经发出", "重新发送可能会重复",
                {{"取消", Choice::Role::Cancel}, {"重新发送", Choice::Role::Default, std::move(send)}});
}

void SendOnce::noAnswerCame()
{
    mayHaveArrived_ = true;
    Toast::show(KLUtils::unansweredBy(whom_), Toast::kLasting);
}
