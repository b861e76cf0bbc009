#pragma once

#include "feedback/AppUpdateInfoParser.h"
#include "kit/screens/BSBaseViewController.h"

/// Tells of a newer version, and leads to its download.
class CheckAppUpdateViewController : public BSBaseViewController {
public:
    explicit CheckAppUpdateViewController(AppUpdateInfo info);

protected:
    void viewDidLoad() override;

private:
    View* makeReleaseNote();
    void updateNowPressed();

    const AppUpdateInfo info_;
};
