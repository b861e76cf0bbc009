/*
 * Works out derived colours, builds fonts from text styles and turns points into device pixels.
 * The pixel ratio is asked for on each call, and is 1 before there is an application.
 */
#include "ui/view/Theme.h"

#include <QGuiApplication>

#include <cmath>

QColor Color::withOpacity(QColor color, double opacity)
{
    color.setAlphaF(static_cast<float>(color.alphaF() * opacity));
    return color;
}

QColor Color::whenPressed(QColor color)
{
    // rgb() leaves out the opacity, so half-transparent white counts as white too.
    if (color.rgb() == white.rgb())
        return withOpacity(color, 0.6);
    // The black has the colour's own opacity, so the result is darker but no more opaque.
    return mixed(color, withOpacity(black, color.alphaF()), 0.3);
}

QColor Color::mixed(QColor from, QColor to, double share)
{
    const auto between = [share](int a, int b) { return qRound(a + (b - a) * share); };
    return {between(from.red(), to.red()), between(from.green(), to.green()), between(from.blue(), to.blue()),
            between(from.alpha(), to.alpha())};
}

QFont TextStyle::font() const
{
    // Only Inter and DejaVu have the phonetic signs.
    static const QStringList sans{"Inter", "Noto Sans CJK SC", "DejaVu Sans"};
    static const QStringList serif{"Noto Serif CJK SC", "Inter", "DejaVu Sans"};
    QFont font(family == Family::Serif ? serif : sans, -1, weight);
    font.setPixelSize(size);
    // Without hinting a text is equally wide at every scale.
    font.setHintingPreference(QFont::PreferNoHinting);
    font.setStyleStrategy(QFont::NoSubpixelAntialias);
    return font;
}

double Metric::scale()
{
    return qGuiApp ? qGuiApp->devicePixelRatio() : 1;
}

double Metric::hairline()
{
    return 1 / scale();
}

double Metric::snapped(double length)
{
    // At scale 2, 10.3 points are 20.6 pixels, which round to 21 and give 10.5.
    return std::round(length * scale()) / scale();
}
