#pragma once

#include "kit/screens/BSBaseViewController.h"

class Button;

/// The base of screens with text input: it offers the bar with "清空" and the button that ends editing.
class KemlinHideInputViewContoller : public BSBaseViewController {
protected:
    /// To be set as the accessory view of the screen's text inputs. It belongs to an on-screen keyboard: without
    /// one it would only cover what lies at the bottom of the screen.
    View* keyboardFunction();
    Button* clearEditButton();

    virtual void clearEdit() {}
    virtual void hideInput();

private:
    View* bar_ = nullptr;
    Button* clear_ = nullptr;
};
