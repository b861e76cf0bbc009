#pragma once

#include "kit/screens/BSBaseViewController.h"

class Button;
class SettingItemCell;

/// Who is logged in and how the wordbook's sync stands, with the ways to sync and to log out.
class AccountViewController : public BSBaseViewController {
public:
    AccountViewController();

protected:
    void viewDidLoad() override;
    void viewWillAppear(bool animated) override;
    void registerNotifications() override;

private:
    View* makeButtons();
    void updateInfo();
    void updateButtons();

    void doSync();
    void syncEnded(bool succeeded);
    void doLogout();
    void logOut(const QString& event);

    SettingItemCell* nickname_ = nullptr;
    SettingItemCell* lastSync_ = nullptr;
    SettingItemCell* syncedWords_ = nullptr;
    Button* sync_ = nullptr;
    Spinner* ring_ = nullptr;
    Button* logout_ = nullptr;
    bool checkingSession_ = false;
    bool sessionExpired_ = false;
};
