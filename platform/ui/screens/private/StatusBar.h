#pragma once

#include "ui/screens/ViewController.h"

class ImageView;
class Label;

/// The strip at the top of the window: the time, and a sign while there is no network.
class StatusBar : public View {
public:
    StatusBar();

    void setStyle(StatusBarStyle style);
    void setShowsOffline(bool offline);

private:
    void showTime();

    /// Keeps the white time legible where a picture is bright.
    Label* shadow_;
    Label* time_;
    ImageView* offline_;
    Timer minute_;
};
