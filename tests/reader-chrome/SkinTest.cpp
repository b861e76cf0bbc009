/*
 * Checks how colours, pictures, fonts and sizes are looked up by code name in the current skin,
 * and what happens when the skin lacks them. The skin and the chosen font are shared state:
 * changing them goes through the managers and shows up in MSSettings, which the tests read back.
 * The lookups take either the packaged lists or a map handed in, so odd entries can be tried
 * without a skin of their own. The font tests go on to fonts loaded from files, where choosing
 * another font releases the former file.
 */
#include "books/MSSettings.h"
#include "readerchrome/skin/NRSkinManager.h"
#include "readerchrome/util/HexColor.h"
#include "readerready/FontChoice.h"
#include "readerready/MoreViewUtil.h"
#include "readerready/SkinStyling.h"
#include "testui/WindowTest.h"
#include "ui/controls/ImageView.h"
#include "ui/screens/NavigationBar.h"
#include "ui/view/Fonts.h"

#include <QStandardPaths>

using namespace person;

namespace {

using Skins = WindowTest;

TEST(HexColors, BothFormsAreRead)
{
    const QColor orange(255, 136, 0);
    // This parser wants exactly six digits, with an optional 0X and blanks around them. A leading
    // # or a wrong length gives the clear colour, while six characters that are no hex digits give
    // black.
    const std::pair<const char*, QColor> skins[] = {{"ff8800", orange},        {" 0Xff8800\n", orange},
                                                    {"#FF8800", Color::clear}, {"FF880", Color::clear},
                                                    {"FF88000", Color::clear}, {"GG0000", Color::black}};
    for (const auto& [text, color] : skins)
        EXPECT_EQ(colorWithHexString(text).rgba(), color.rgba()) << text;
    // The page parser differs: the # is optional and three digits are doubled, so F80 becomes
    // FF8800, which is 255, 136, 0. What it can't read gives an invalid colour instead of a clear
    // one.
    const std::pair<const char*, QColor> pages[] = {
        {"#F80", orange}, {"f80", orange}, {"#FF8800", orange}, {"", {}}, {"red", {}}};
    for (const auto& [text, color] : pages)
        EXPECT_EQ(ViewUtil::parserFromString(text), color) << text;
}

TEST_F(Skins, EveryPackagedValueIsThereByDayAndByNight)
{
    NRSkinManager& skins = NRSkinManager::sharedManager();
    for (const QString& skin : {NRSkinManager::kDefault, NRSkinManager::kNight}) {
        const QVariantMap images = NRSkinManager::dictionaryForPlistName("skinImages", skin);
        const QVariantMap colors = NRSkinManager::dictionaryForPlistName("skinColors", skin);
        ASSERT_FALSE(images.isEmpty() || colors.isEmpty());
        for (const auto& [code, name] : images.asKeyValueRange()) {
            EXPECT_FALSE(skins.imageForName(name.toString()).isNull()) << code.toStdString();
            EXPECT_FALSE(SkinStyling::defaultImageWithCodeName(code).isNull()) << code.toStdString();
        }
        for (const auto& [code, value] : colors.asKeyValueRange()) {
            EXPECT_TRUE(SkinStyling::defaultColorWithCodeName(code).isValid()) << code.toStdString();
            // An entry may be left blank, but one that names a colour must come out fully opaque.
            EXPECT_TRUE(value.toString().isEmpty() || skins.colorWithCodeName(code, colors).alpha() == 255);
        }
    }
}

TEST_F(Skins, WhatASkinLacksComesFromTheDefaultExceptSizes)
{
    NRSkinManager& skins = NRSkinManager::sharedManager();
    EXPECT_EQ(SkinStyling::sizeWithCodeName("shadowKdpNavigationTitle"), QSizeF(0, 1));
    skins.changeSkin(NRSkinManager::kNight);
    EXPECT_EQ(MSSettings::valueForSkinName(), "Night");
    // Shows that the night skin has a value of its own here, so the lookup isn't simply answering
    // from the default.
    EXPECT_NE(skinColor("colorKdbkPageSlideBackground"),
              SkinStyling::defaultColorWithCodeName("colorKdbkPageSlideBackground"));
    EXPECT_TRUE(skinColor("colorKdpNavigationTitleShadow").isValid());
    EXPECT_FALSE(SkinStyling::imageCompatibleWithCodeName("imageKdpCheckmark").isNull());
    EXPECT_EQ(SkinStyling::boldFontWithCodeName("fontKdpNavigationTitle")->weight, QFont::Normal);
    // The same name gave (0, 1) under the default skin. A missing size becomes zero and is not
    // borrowed, unlike the colours and pictures above.
    EXPECT_EQ(SkinStyling::sizeWithCodeName("shadowKdpNavigationTitle"), QSizeF(0, 0));
    // A name that neither skin knows gives an invalid colour and a null picture.
    EXPECT_TRUE(!skinColor("none").isValid() && skinImage("none").isNull());
    EXPECT_EQ(SkinStyling::get568hImageName("a@2x.png"), "a-568h@2x.png");

    const QVariantMap values{{"red", QVariantMap{{"color", "FF0000"}}},
                             {"bold", QVariantMap{{"size", 15}, {"bold", true}}},
                             {"named", QVariantMap{{"size", 15}, {"name", "ReaderSans"}}}};
    // The entry has a color but no alpha, and the result is red with an alpha of 0.
    EXPECT_EQ(skins.colorWithCodeName("red", values).rgba(), qRgba(255, 0, 0, 0));
    EXPECT_EQ(SkinStyling::fontWithCodeName("bold", values)->weight, QFont::Bold);
    EXPECT_EQ(SkinStyling::fontWithCodeName("named", values)->family, TextStyle::Family::Serif);
}

TEST_F(Skins, DressANavigationBar)
{
    NavigationBar& bar = *show(makeScreen<ViewController>())->navigationBar();
    SkinStyling::setCurrentBackgroundColorOfNavigationBar(bar, false);
    SkinStyling::setDefaultSkinTitle("甲", bar);
    SkinStyling::setCurrentSkinTitle("乙", bar);
    SkinStyling::setCurrentSkinTitle("灯塔", "第一章", bar);
    // A title of two lines reads back as its first line, and the earlier titles are gone from the
    // bar.
    EXPECT_EQ(SkinStyling::currentSkinTitleOfNavigationBar(bar), "灯塔");
    EXPECT_TRUE(sees("第一章") && !sees("甲") && !sees("乙"));

    bool tapped = false;
    const Picture back = skinImage("imageKdbkPageIndicatorBackground");
    bar.setRightItem(SkinStyling::barButtonItemWithTitle("完成", back, back.pressed(), [&] { tapped = true; }));
    bar.setLeftItem(SkinStyling::skinCheckMarkImageView());
    // The button is as wide as its bold text plus 24, give or take 1 for rounding.
    EXPECT_NEAR(bar.rightItem()->width(),
                24 + SkinStyling::sizeWithString("完成", Type::detail.bold(), {99, 99}).width(), 1);
    EXPECT_EQ(bar.leftItem()->size(), skinImage("imageKdpCheckmark").size());
    bar.layoutIfNeeded();
    tap(bar.rightItem());
    EXPECT_TRUE(tapped);
}

TEST_F(Skins, TheChosenFontIsStoredAndAnUnknownOneGivesWayToTheSystems)
{
    FontChoice& fonts = FontChoice::shared();
    EXPECT_EQ(fonts.currentFontName(), "阅读黑体");
    EXPECT_EQ(ViewUtil::fontWithSize(15)->family, TextStyle::Family::Serif);
    fonts.setCurrentFontByName("系统字体");
    // Settings hold the font's description, not the name shown to the reader.
    EXPECT_EQ(MSSettings::valueForFontDesc(), "Helvetica");
    EXPECT_EQ(fonts.getFontNamehByFontDesc("Helvetica"), std::nullopt);
    // Moves the stored value off Helvetica first, so that the unknown name below has something to
    // change.
    fonts.setCurrentFontByIndex(0);
    EXPECT_EQ(MSSettings::valueForFontDesc(), "ReaderSans");
    fonts.setCurrentFontByName("楷体");
    EXPECT_EQ(MSSettings::valueForFontDesc(), "Helvetica");

    MSSettings::setValueForFontDesc("Gone");
    // A stored font that doesn't exist gives no style at all until initFontArray replaces it with
    // Helvetica.
    EXPECT_EQ(ViewUtil::fontWithSize(15), std::nullopt);
    fonts.initFontArray();
    EXPECT_EQ(MSSettings::valueForFontDesc(), "Helvetica");
}

TEST_F(Skins, AFontFileGivesItsFaceAndIsLetGoForTheNext)
{
    // Needs DejaVu Serif among the system's fonts, as locate returns an empty path when the file
    // isn't found.
    const QString file =
        QStandardPaths::locate(QStandardPaths::GenericDataLocation, "fonts/truetype/dejavu/DejaVuSerif.ttf");
    FontChoice& fonts = FontChoice::shared();
    // The second path is the test program itself: a file that exists but holds no font.
    fonts.setFontArray({{.name = "衬线", .desc = "serif", .path = file},
                        {.name = "坏的", .desc = "broken", .path = QCoreApplication::applicationFilePath()}});
    fonts.setCurrentFontByName("衬线");
    // The family read from the file is stored in place of the description "serif". The broken file
    // below yields no family, so its own description stays.
    EXPECT_EQ(MSSettings::valueForFontDesc(), "DejaVu Serif");
    fonts.setCurrentFontByName("坏的");
    EXPECT_EQ(MSSettings::valueForFontDesc(), "broken");
    // Unregistering fails because choosing the next font has already let this file go.
    EXPECT_FALSE(Fonts::unregisterFile(file));
}

} // namespace
