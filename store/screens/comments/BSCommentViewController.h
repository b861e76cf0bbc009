#pragma once

#include "kit/screens/BSBaseViewController.h"
#include "kit/widgets/SendOnce.h"
#include "storecore/model/BSComment.h"

class Button;
class TextView;

/// Writes a comment on an item, with stars if wanted, or on a verified account; or answers another one.
class BSCommentViewController : public BSBaseViewController {
public:
    BSCommentViewController(QString bookId, std::optional<BSComment> answered, bool isVerifiedAccount);

protected:
    void viewDidLoad() override;
    void viewWillAppear(bool animated) override;

private:
    /// Answers its height.
    double addRatingRow();
    void clickStar(int score);
    void actionComment();
    void send();

    const QString bookId_;
    const std::optional<BSComment> answered_;
    const bool isVerifiedAccount_;
    /// 0 until a star is tapped.
    int score_ = 0;
    SendOnce sending_{"评论", "书城"};
    QList<Button*> stars_;
    TextView* commentContent_ = nullptr;
    Button* btnSend_ = nullptr;
};
