#pragma once

#include "kit/screens/BSBaseViewController.h"

class AccountRow;
class SettingItemCell;
class SettingsList;

/// The settings tab.
class KLMoreViewController : public BSBaseViewController {
protected:
    void viewDidLoad() override;
    void viewWillAppear(bool animated) override;
    void registerNotifications() override;
    void scrollToTop() override;

private:
    void addPlaces();
    void addSwitches();
    void addService();
    /// Nothing is added for an empty route.
    void addRoute(const QString& icon, const QString& title, const std::function<void(ViewController&)>& route);
    void showValues();
    void showCacheSize();
    void clearCache();

    SettingsList* list_ = nullptr;
    AccountRow* account_ = nullptr;
    SettingItemCell* offline_ = nullptr;
    SettingItemCell* wordBook_ = nullptr;
    /// Shown while the note app is installed.
    SettingItemCell* notes_ = nullptr;
    SettingItemCell* cache_ = nullptr;
    SettingItemCell* server_ = nullptr;
    /// They lead nowhere without that server.
    QList<SettingItemCell*> mobileSiteRows_;
};
