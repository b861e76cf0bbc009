#pragma once

#include "kit/screens/BSBaseViewController.h"

/// The app's name and version, and whose open data it is made of.
class AboutViewController : public BSBaseViewController {
protected:
    void viewDidLoad() override;

private:
    View* makeHead();
    void openCarveleDebugMode();
};
