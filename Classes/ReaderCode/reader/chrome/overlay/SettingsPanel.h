#pragma once

#include "books/MSSettings.h"
#include "ui/view/View.h"

class Button;
class ImageView;
class Label;
class PBCustomSegmentedControl;
class Slider;

/// Brightness, font size, paper and the way pages turn. It shows what is stored, and reports a choice without storing
/// it.
class SettingsPanel : public View {
public:
    SettingsPanel();

    std::function<void(double level)> onBrightness;
    std::function<void(int level)> onFontSize;
    std::function<void(MSSettings::Theme)> onTheme;
    std::function<void(MSSettings::PageMode)> onPageMode;

    void showSettings();
    void refreshSkin();

private:
    void addBrightness(double top);
    void addFontSizes(double top);
    void addThemes(double top);
    void addPageModes(double top);
    void addCaption(const QString& text, double top);
    void showTheme(int index);

    View* line_;
    ImageView* dim_ = nullptr;
    ImageView* bright_ = nullptr;
    Slider* sliderLight_ = nullptr;
    PBCustomSegmentedControl* segmentControlFontSize_ = nullptr;
    PBCustomSegmentedControl* segmentControlPageMode_ = nullptr;
    QList<Button*> themes_;
    QList<Label*> captions_;
};
