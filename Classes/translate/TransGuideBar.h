#pragma once

#include "ui/view/View.h"

/// The dark strip that suggests the offline pack, until the learner has closed or followed it once.
class TransGuideBar : public View {
public:
    /// Hidden at first.
    TransGuideBar();

    /// Shows it unless it has been answered or a pack is installed.
    void showOfflineTransGuide();

private:
    void dismissForGood();
};
