#pragma once

#include "kit/screens/BSBaseViewController.h"

class TextField;

/// Where a person names the server that the app asks.
class ServerSettingsController : public BSBaseViewController {
protected:
    void viewDidLoad() override;
    void viewDidAppear(bool animated) override;

private:
    void save();

    TextField* field_ = nullptr;
};
