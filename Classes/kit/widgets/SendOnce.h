#pragma once

#include "core/Lifetime.h"

#include <QString>

#include <functional>

/// For a form whose text should not arrive twice. When no answer comes, the person hears that it may have arrived, and
/// is asked before it goes out again.
class SendOnce {
public:
    /// `what` goes to `whom`, as "评论" does to "书城".
    SendOnce(QString what, QString whom) : what_(std::move(what)), whom_(std::move(whom)) {}

    /// Calls `send`, unless the person is asked and says no.
    void start(Owner form, std::function<void()> send);
    void noAnswerCame();
    /// The answer was only late.
    void answerCame() { mayHaveArrived_ = false; }

private:
    const QString what_;
    const QString whom_;
    bool mayHaveArrived_ = false;
};
