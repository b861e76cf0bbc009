#pragma once

#include "ui/view/Picture.h"

#include <QVariantMap>

#include <optional>

class ImageView;
class NavigationBar;
class TextField;
class View;

/// The reader's pictures, colours, fonts and sizes by code name, from the property lists in resources/reader/skins.
/// What the current skin lacks, file or key, comes from the default one. Main thread only.
///
/// A code name that no skin has answers a null picture, an invalid colour or nothing.
class NRSkinManager {
public:
    static inline const QString kDefault = QStringLiteral("Default");
    static inline const QString kNight = QStringLiteral("Night");

    static NRSkinManager& sharedManager();

    QString skinName() const;
    /// Tells nobody: whoever changes the skin posts Notifications::kNight.
    void changeSkin(const QString& name);
    /// `kind` is "skinImages", "skinFonts", "skinColors" or "skinOthers".
    static QVariantMap dictionaryForPlistName(const QString& kind, const QString& skinName);

    // ---- Look-ups

    QString imageNameWithCodeName(const QString& code) const;
    static Picture imageForName(const QString& name);
    Picture imageWithCodeName(const QString& code) const;
    Picture defaultImageWithCodeName(const QString& code) const;
    /// The name of a picture's twin for tall screens, and the look-up that prefers it.
    static QString get568hImageName(QString name);
    Picture imageCompatibleWithCodeName(const QString& code) const;

    static QColor colorWithCodeName(const QString& code, const QVariantMap& dictionary);
    QColor colorWithCodeName(const QString& code) const;
    QColor defaultColorWithCodeName(const QString& code) const;

    static std::optional<TextStyle> fontWithCodeName(const QString& code, const QVariantMap& dictionary);
    std::optional<TextStyle> defaultFontWithCodeName(const QString& code) const;
    /// The reader's face at 20 points, whatever the code name.
    TextStyle fontWithCodeName(const QString& code) const;
    /// Only the size is taken; in spite of the name, the weight is regular.
    static std::optional<TextStyle> boldFontWithCodeName(const QString& code, const QVariantMap& dictionary);
    std::optional<TextStyle> boldFontWithCodeName(const QString& code) const;

    static QSizeF sizeWithCodeName(const QString& code, const QVariantMap& dictionary);
    /// Of the current skin alone.
    QSizeF sizeWithCodeName(const QString& code) const;
    /// A ViewUtil::IndicatorStyle.
    int activityIndicatorViewStyle() const;

    // ---- Styling. What these make has no owner yet.

    static QSizeF sizeWithString(const QString& text, TextStyle font, QSizeF limit);
    void setCurrentSkinOfSearchBar(TextField& field) const;
    ImageView* skinDisclosureIndicatorImageView() const;
    ImageView* skinCheckMarkImageView() const;
    static View* barButtonItemWithTitle(const QString& title, const Picture& normal, const Picture& highlighted,
                                        std::function<void()> action);

    void setCurrentBackgroundColorOfNavigationBar(NavigationBar& bar, bool forLight) const;
    void setDefaultSkinTitle(const QString& title, NavigationBar& bar) const;
    /// In the skin's colour and shadow.
    void setCurrentSkinTitle(const QString& title, NavigationBar& bar) const;
    void setCurrentSkinTitle(const QString& title, NavigationBar& bar, QColor textColor,
                             QColor shadowColor = Color::clear, QSizeF shadowOffset = {0, 0}) const;
    /// White, for a dark bar.
    void setCurrentSkinTitle(const QString& title, const QString& subTitle, NavigationBar& bar) const;
    static QString currentSkinTitleOfNavigationBar(NavigationBar& bar);

private:
    struct Skin {
        explicit Skin(const QString& name);

        QVariantMap images;
        QVariantMap fonts;
        QVariantMap colors;
        QVariantMap others;
    };

    NRSkinManager();

    /// The current skin's dictionary of that kind if it has the code name, else the default skin's.
    const QVariantMap& holderOf(const QString& code, QVariantMap Skin::*kind) const;

    Skin current_;
    const Skin default_;
};

/// The current skin's, for short.
inline QColor skinColor(const QString& code)
{
    return NRSkinManager::sharedManager().colorWithCodeName(code);
}

inline Picture skinImage(const QString& code)
{
    return NRSkinManager::sharedManager().imageWithCodeName(code);
}
