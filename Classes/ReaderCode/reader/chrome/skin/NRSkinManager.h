#pragma once

#include "ui/view/Picture.h"

#include <QVariantMap>

class TextField;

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
    static QColor colorWithCodeName(const QString& code, const QVariantMap& dictionary);
    QColor colorWithCodeName(const QString& code) const;
    /// A ViewUtil::IndicatorStyle.
    int activityIndicatorViewStyle() const;

    void setCurrentSkinOfSearchBar(TextField& field) const;

    /// What a skin says, by code name.
    struct Skin {
        explicit Skin(const QString& name);

        QVariantMap images;
        QVariantMap fonts;
        QVariantMap colors;
        QVariantMap others;
    };

    /// Only the styling in `ready` calls it.
    const Skin& currentSkin() const { return current_; }
    const Skin& defaultSkin() const { return default_; }
    /// The current skin's dictionary of that kind if it has the code name, else the default skin's.
    const QVariantMap& holderOf(const QString& code, QVariantMap Skin::* kind) const;

private:
    NRSkinManager();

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
