#pragma once

#include "ui/view/View.h"

/// The dark strip that suggests the offline pack, until the learner has closed or followed it once.
class TransGuideBar : public View {
public:
    /// Hidden at first.
    TransGuideBar();

    /// Shows it unless it has been answered, a pack is installed, or there is no server to get one from.
    void showOfflineTransGuide();

private:
    void dismissForGood();
};
