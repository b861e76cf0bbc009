#pragma once

#include <QColor>
#include <QFont>

#include <chrono>

/// The one table of colours. Blue can be pressed or is on; red is for news, deleting and the chosen row of a dark list.
namespace Color {
inline constexpr QColor ink{0x4E, 0x4C, 0x4A};       ///< head words, meanings, reading text
inline constexpr QColor text{0x50, 0x50, 0x50};      ///< bars, rows, fields, bar icons
inline constexpr QColor quiet{0x75, 0x73, 0x70};     ///< translations of examples, explanations
inline constexpr QColor idle{0x8C, 0x8A, 0x87};      ///< off, but can be pressed
inline constexpr QColor secondary{0xA0, 0xA0, 0xA0}; ///< second lines, values, small arrows
inline constexpr QColor title{0x8F, 0x9D, 0xAE};     ///< section titles, parts of speech, row icons
inline constexpr QColor hint{0xB6, 0xAF, 0xA2};      ///< empty and waiting texts
inline constexpr QColor off{0xC6, 0xC6, 0xC6};       ///< disabled, chevrons
inline constexpr QColor prompt{0xCC, 0xCC, 0xCC};    ///< what an empty field says
inline constexpr QColor accent{0x27, 0x9A, 0xEC};
inline constexpr QColor accentWash{0xE8, 0xF3, 0xFC};
inline constexpr QColor link{0x1B, 0x7A, 0xC4};
inline constexpr QColor softBlue{0x6E, 0xB0, 0xE5}; ///< loudspeakers
inline constexpr QColor buttonBorder{0x6E, 0xBD, 0xE5};
inline constexpr QColor danger{0xF6, 0x4C, 0x47};
inline constexpr QColor gold{0xFA, 0xBE, 0x00};
inline constexpr QColor amber{0x9C, 0x6F, 0x00}; ///< gold, for text
inline constexpr QColor done{0x62, 0x7E, 0x30};
inline constexpr QColor sky{0x22, 0x7D, 0xA6};
inline constexpr QColor lilac{0x8F, 0x5F, 0xA0};
inline constexpr QColor page{0xF0, 0xF0, 0xF0};
inline constexpr QColor card{0xFF, 0xFF, 0xFF};
inline constexpr QColor bar{0xFF, 0xFF, 0xFF};
inline constexpr QColor pressed{0xE0, 0xE0, 0xE0};
inline constexpr QColor separator{0xDA, 0xD5, 0xCB};     ///< on white
inline constexpr QColor pageSeparator{0xD8, 0xD8, 0xD8}; ///< on the page
inline constexpr QColor barSeparator{0xCA, 0xCA, 0xCA};
inline constexpr QColor feedSeparator{0xA0, 0xA0, 0xA0};
inline constexpr QColor darkSeparator{0xFF, 0xFF, 0xFF, 38};
inline constexpr QColor wash{0xF2, 0xF5, 0xF8};     ///< tags
inline constexpr QColor dark{0x38, 0x38, 0x38};     ///< drop-down lists, toasts
inline constexpr QColor veil{0x00, 0x00, 0x00, 90}; ///< behind alerts and sheets
inline constexpr QColor track{0xD8, 0xDC, 0xDF};    ///< the unfilled part of switches, sliders and progress
inline constexpr QColor waiting{0xE6, 0xE6, 0xE6};  ///< a picture that has not come yet
inline constexpr QColor drawing{0xC9, 0xC2, 0xB5};  ///< the drawing of empty and failed screens
inline constexpr QColor water{0xD9, 0xE9, 0xF4};
inline constexpr QColor land{0xFA, 0xF8, 0xF3};
inline constexpr QColor white{0xFF, 0xFF, 0xFF};
inline constexpr QColor black{0x00, 0x00, 0x00};
inline constexpr QColor clear{0x00, 0x00, 0x00, 0x00};

QColor withOpacity(QColor color, double opacity);
/// The look under the finger: 30 % darker, and white 60 % opaque.
QColor whenPressed(QColor color);
QColor mixed(QColor from, QColor to, double share);
} // namespace Color

/// A size and the height of its lines. Lines are as high as this says, never as high as the font wants.
struct TextStyle {
    enum class Family { Sans, Serif };

    int size = 16;
    int lineHeight = 22;
    QFont::Weight weight = QFont::Normal;
    Family family = Family::Sans;

    constexpr TextStyle bold() const { return {size, lineHeight, QFont::Bold, family}; }
    constexpr TextStyle serif() const { return {size, lineHeight, weight, Family::Serif}; }
    constexpr TextStyle withLineHeight(int height) const { return {size, height, weight, family}; }
    QFont font() const;
    bool operator==(const TextStyle&) const = default;
};

/// The one table of type. What is being learned is set in serif, what the app says in sans.
namespace Type {
inline constexpr TextStyle headWord = TextStyle{32, 40}.bold().serif();
inline constexpr TextStyle cardWord = TextStyle{25, 32}.bold().serif();
inline constexpr TextStyle cardMeaning{18, 30};
inline constexpr TextStyle title{18, 24}; ///< screen titles, wordbook words
inline constexpr TextStyle input{17, 22}; ///< suggestions, typed text
inline constexpr TextStyle sentence = input.serif();
inline constexpr TextStyle row{16, 22}; ///< rows, buttons, section titles
inline constexpr TextStyle meaning{15, 23};
inline constexpr TextStyle value{14, 21};   ///< examples, values, small buttons
inline constexpr TextStyle caption{13, 18}; ///< feed cards, captions, translations
inline constexpr TextStyle detail{12, 16};  ///< second lines
inline constexpr TextStyle tag{11, 17};
inline constexpr TextStyle tab{10, 12};
inline constexpr TextStyle clock{11, 20, QFont::DemiBold};
} // namespace Type

/// The one table of sizes, in points.
namespace Metric {
inline constexpr double screenWidth = 320;
inline constexpr double screenHeight = 568;
inline constexpr double statusBar = 20;
inline constexpr double navigationBar = 44;
inline constexpr double toolbar = 48;
inline constexpr double tabBar = 50;
inline constexpr double inputBar = 40;
inline constexpr double row = 44;
inline constexpr double tallRow = 64;
inline constexpr double touchTarget = 44;
inline constexpr double margin = 16;    ///< where text starts in lists and inside cards
inline constexpr double cardMargin = 8; ///< cards from the edge and from each other
inline constexpr double cardRadius = 3;
inline constexpr double buttonRadius = 5;
inline constexpr double button = 36;
inline constexpr double smallButton = 28;
inline constexpr double searchField = 28;
inline constexpr double tabIcon = 24;
inline constexpr double barIcon = 22;
inline constexpr double toolbarIcon = 20;
inline constexpr double chevron = 14;

/// Device pixels to a point.
double scale();
/// The thickness of a line: one device pixel.
double hairline();
/// Text and pages blur when they stand between device pixels.
double snapped(double length);
} // namespace Metric

/// The colours of a slider, a switch or a progress bar.
struct Tint {
    QColor filled = Color::accent;
    QColor track = Color::track;
    QColor thumb = Color::white;
};

struct Shadow {
    double offsetY = 0;
    double blur = 0;
    double opacity = 0;
    bool operator==(const Shadow&) const = default;
};

/// Only what floats has a shadow.
namespace Shadows {
inline constexpr Shadow roundButton{1, 4, 0.18};
inline constexpr Shadow alert{2, 12, 0.16};
inline constexpr Shadow darkList{0, 2, 0.25};
} // namespace Shadows
