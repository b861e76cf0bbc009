#pragma once

#include "store/coins/DownloadHistory.h"
#include "store/coins/RechargeHistory.h"
#include "store/parts/TabbedPage.h"

/// The user's account in the store: what they have downloaded, and their coins.
class KLPayLogViewController : public TabbedPage {
public:
    KLPayLogViewController();

protected:
    void viewDidLoad() override;
    void viewWillAppear(bool animated) override;
    void viewWillDisappear(bool animated) override;
    void registerNotifications() override;
    void didClickTab(int index) override;

private:
    enum Page { DownloadsPage, RechargesPage };

    HistoryRows& shownHistory();

    DownloadHistory downloads_;
    RechargeHistory recharges_;
};
