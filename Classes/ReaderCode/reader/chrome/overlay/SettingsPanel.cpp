/*
 * Builds four rows of controls and reports each choice through a callback, which the owner has to
 * set before the panel is used. Positions carry meaning: a swatch's index is cast to a theme and a
 * page mode segment's index to a page mode, so their order has to follow the enums. In the other
 * direction showSettings brings the stored values back into the controls. The constructor sets no
 * colours; refreshSkin does, and ends by showing the settings again.
 */
#include "readerchrome/overlay/SettingsPanel.h"

#include "kit/widgets/PBCustomSegmentedControl.h"
#include "readerchrome/skin/SkinPalette.h"
#include "readerchrome/util/ViewUtil.h"
#include "ui/controls/Button.h"
#include "ui/controls/ImageView.h"
#include "ui/controls/Label.h"
#include "ui/controls/Slider.h"

namespace {

constexpr double kMargin = 20;
constexpr double kRow = 34;
constexpr double kRowPitch = 48;
constexpr double kTop = 12;
/// Where the controls of a row with a caption begin.
constexpr double kControls = 110;
constexpr QSizeF kSwatch{40, 30};
constexpr double kSwatchGap = 10;
/// From a swatch to the outside of the ring that marks it.
constexpr double kRing = 3.5;

// One segment of the font size control: the level that is reported and stored, and its caption.
// The level is not the segment's index.
struct FontSize {
    int level;
    const char* title;
};
/// A level also has its type in style-iphone.css, its estimate of pages in CatalogBuilder.cpp and its factor for
/// picture books in PictureBookMarkup.cpp. Only level 3 is free: books on the shelf have no pages for one outside 2
/// to 6.
constexpr FontSize kFontSizes[] = {{2, "小"}, {4, "中"}, {5, "大"}, {6, "极大"}};

struct Paper {
    const char* picture;
    const char* name;
};
/// In the order of MSSettings::Theme.
constexpr Paper kPapers[] = {{"book_themeicon_yangpi", "羊皮纸"},
                             {"book_themeicon_green", "绿色"},
                             {"book_themeicon_white", "白色"},
                             {"book_themeicon_pink", "粉色"}};

/// A level that is not offered shows as the first.
int toolsIndexOfFontSize(int level)
{
    // Level 5 is found at index 2; level 3 is not in the table and gives 0, the segment of level
    // 2.
    const auto* found = std::ranges::find(kFontSizes, level, &FontSize::level);
    return found == std::end(kFontSizes) ? 0 : int(found - kFontSizes);
}

} // namespace

SettingsPanel::SettingsPanel() : line_(addHairline(Qt::TopEdge))
{
    // A gap of 12 and four rows of 48 make 204. The small corrections below put the rows at 12,
    // 56, 106 and 154.
    resize({Metric::screenWidth, kTop + 4 * kRowPitch});
    addBrightness(kTop);
    addFontSizes(kTop + kRowPitch - 4);
    addThemes(kTop + 2 * kRowPitch - 2);
    addPageModes(kTop + 3 * kRowPitch - 2);
}

void SettingsPanel::addBrightness(double top)
{
    dim_ = add<ImageView>();
    dim_->setFrame(kMargin, top, Metric::barIcon, kRow);
    bright_ = add<ImageView>();
    bright_->setFrame(width() - kMargin - Metric::barIcon, top, Metric::barIcon, kRow);
    sliderLight_ = add<Slider>();
    sliderLight_->setAccessibleName("亮度");
    // The rectangle is given by two opposite corners, each 12 inside the icon next to it, so the
    // slider fills the space between them at the full height of the row.
    sliderLight_->setFrame({dim_->frame().topRight() + QPointF(12, 0), bright_->frame().bottomLeft() - QPointF(12, 0)});
    sliderLight_->onChanged = [this](double level) { onBrightness(level); };
}

void SettingsPanel::addFontSizes(double top)
{
    segmentControlFontSize_ = add<PBCustomSegmentedControl>();
    segmentControlFontSize_->setFrame(kMargin, top, width() - 2 * kMargin, kRow);
    for (int index = 0; const FontSize& size : kFontSizes)
        segmentControlFontSize_->insertSegmentWithSegmentInfo({.title = size.title, .style = Type::meaning}, index++);
    // The control speaks in indexes and the owner in levels: index 1 is reported as level 4.
    segmentControlFontSize_->onChanged = [this](int index) { onFontSize(kFontSizes[index].level); };
}

void SettingsPanel::addThemes(double top)
{
    addCaption("背景", top);
    for (const Paper& paper : kPapers) {
        // Read before the swatch is appended, so it is the swatch's own place in the list, counted
        // from 0.
        const int index = int(themes_.size());
        auto* swatch = add<Button>(Picture::named(paper.picture), paper.name);
        swatch->setAccessibleRole(QAccessible::RadioButton);
        // The button is larger than the swatch by the ring on each side, 47 by 37, so that the
        // border runs around the paper and not over it.
        swatch->resize(kSwatch.grownBy({kRing, kRing, kRing, kRing}));
        // Worked out from the bare swatch, so the ring does not shift the row: index 1 has its
        // centre at 110 + 50 + 20 = 180.
        swatch->setCenter({kControls + index * (kSwatch.width() + kSwatchGap) + kSwatch.width() / 2, top + kRow / 2});
        swatch->setCornerRadius(4 + kRing);
        // A tap on the paper already marked is dropped, so onTheme hears only of a change. The
        // mark moves before the owner is told.
        swatch->onTap = [this, swatch, index] {
            if (swatch->isSelected())
                return;
            showTheme(index);
            onTheme(MSSettings::Theme(index));
        };
        themes_.append(swatch);
    }
}

void SettingsPanel::addPageModes(double top)
{
    addCaption("翻页", top);
    segmentControlPageMode_ = add<PBCustomSegmentedControl>();
    segmentControlPageMode_->setFrame(kControls, top + 2, width() - kMargin - kControls, kRow - 4);
    // Inserted at the enum's own value, so that onChanged can cast the index straight back.
    // showSettings counts on 0 for this mode and 1 for the other.
    segmentControlPageMode_->insertSegmentWithSegmentInfo({"仿真"}, int(MSSettings::PageMode::PageByPage));
    segmentControlPageMode_->insertSegmentWithSegmentInfo({"滑动"}, int(MSSettings::PageMode::SectionBySection));
    segmentControlPageMode_->onChanged = [this](int index) { onPageMode(MSSettings::PageMode(index)); };
}

void SettingsPanel::addCaption(const QString& text, double top)
{
    captions_.append(add<Label>(text, Type::value));
    // The caption is 70 wide and ends at 90, leaving a margin before the controls at 110.
    captions_.last()->setFrame(kMargin, top, kControls - 2 * kMargin, kRow);
}

void SettingsPanel::showSettings()
{
    sliderLight_->setValue(ViewUtil::brightnessValue(1));
    segmentControlFontSize_->setSelectedSegmentIndex(toolsIndexOfFontSize(MSSettings::valueForBookFontSize()));
    const bool slides = MSSettings::valueForBookPageMode() == MSSettings::PageMode::SectionBySection;
    segmentControlPageMode_->setSelectedSegmentIndex(slides ? 1 : 0);
    showTheme(int(MSSettings::valueForBookTheme()));
}

// Marks one swatch and clears the others, so at most one is selected; an index outside the list
// leaves none marked.
void SettingsPanel::showTheme(int index)
{
    const QColor accent = SkinPalette().accent;
    for (int each = 0; each < themes_.size(); ++each) {
        themes_[each]->setSelected(each == index);
        themes_[each]->setBorder(each == index ? accent : Color::clear, 1.5);
    }
}

void SettingsPanel::refreshSkin()
{
    const SkinPalette skin;
    setBackgroundColor(skin.bar);
    line_->setBackgroundColor(skin.line);
    dim_->setPicture(Picture::icon("sun_min").tinted(skin.icon));
    bright_->setPicture(Picture::icon("sun_max").tinted(skin.icon));
    skin.dress(*sliderLight_);
    skin.dress(*segmentControlFontSize_);
    skin.dress(*segmentControlPageMode_);
    for (Label* caption : std::as_const(captions_))
        caption->setTextColor(skin.idle);
    // Bright paper would glare from the dark panel.
    for (Button* swatch : std::as_const(themes_))
        swatch->setAlpha(MSSettings::valueForNight() ? 0.8 : 1);
    // Also needed for colour: the ring takes its accent in showTheme, and without this call it
    // would keep the one from the previous skin.
    showSettings();
}
