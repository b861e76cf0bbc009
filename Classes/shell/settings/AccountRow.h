#pragma once

#include "ui/controls/Control.h"

class Label;
class RemoteImageView;

/// The first row of the settings tab: who is logged in, or the invitation to log in.
class AccountRow : public Control {
public:
    static inline const QString kInvitation = "登录后实现单词本数据多端同步";

    AccountRow();

    void showAccount();

protected:
    void stateChanged() override;
    QString shownText() const override;

private:
    RemoteImageView* portrait_;
    Label* name_;
    Label* detail_;
};
