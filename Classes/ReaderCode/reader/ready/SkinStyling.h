#pragma once

#include "ui/view/Picture.h"

#include <QVariantMap>

#include <optional>

class ImageView;
class NavigationBar;
class View;

/// What NRSkinManager's skins say beyond the pictures and colours that the reader draws with: fonts, sizes, the default
/// skin's own values, and a navigation bar dressed in them. Main thread only.
///
/// Nothing calls it yet: the reader's screens have no such bar.
namespace SkinStyling {

// ---- Look-ups. A code name that no skin has answers a null picture, an invalid colour or nothing.

Picture defaultImageWithCodeName(const QString& code);
/// The name of a picture's twin for tall screens, and the look-up that prefers it.
QString get568hImageName(QString name);
Picture imageCompatibleWithCodeName(const QString& code);
QColor defaultColorWithCodeName(const QString& code);

std::optional<TextStyle> fontWithCodeName(const QString& code, const QVariantMap& dictionary);
std::optional<TextStyle> defaultFontWithCodeName(const QString& code);
/// The reader's face at 20 points, whatever the code name.
TextStyle fontWithCodeName(const QString& code);
/// Only the size is taken; in spite of the name, the weight is regular.
std::optional<TextStyle> boldFontWithCodeName(const QString& code, const QVariantMap& dictionary);
std::optional<TextStyle> boldFontWithCodeName(const QString& code);

QSizeF sizeWithCodeName(const QString& code, const QVariantMap& dictionary);
/// Of the current skin alone.
QSizeF sizeWithCodeName(const QString& code);

// ---- Styling. What these make has no owner yet.

QSizeF sizeWithString(const QString& text, TextStyle font, QSizeF limit);
ImageView* skinDisclosureIndicatorImageView();
ImageView* skinCheckMarkImageView();
View* barButtonItemWithTitle(const QString& title, const Picture& normal, const Picture& highlighted,
                             std::function<void()> action);

void setCurrentBackgroundColorOfNavigationBar(NavigationBar& bar, bool forLight);
void setDefaultSkinTitle(const QString& title, NavigationBar& bar);
/// In the skin's colour and shadow.
void setCurrentSkinTitle(const QString& title, NavigationBar& bar);
void setCurrentSkinTitle(const QString& title, NavigationBar& bar, QColor textColor, QColor shadowColor = Color::clear,
                         QSizeF shadowOffset = {0, 0});
/// White, for a dark bar.
void setCurrentSkinTitle(const QString& title, const QString& subTitle, NavigationBar& bar);
QString currentSkinTitleOfNavigationBar(NavigationBar& bar);

} // namespace SkinStyling
