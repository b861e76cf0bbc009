#pragma once

#include "kit/screens/BSBaseViewController.h"

class SettingItemCell;

/// Whether new words join the review plan, and how many may do so in a day.
class WordBookSettingsViewController : public BSBaseViewController {
public:
    WordBookSettingsViewController();

private:
    void viewDidLoad() override;
    void chooseQuota(int words);
    void markQuota();

    QMap<int, SettingItemCell*> quotaRows_;
};
