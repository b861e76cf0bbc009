#pragma once

#include "ui/controls/Control.h"
#include "ui/view/Picture.h"

#include <QMarginsF>

#include <map>

/// A picture, a title, or both. Pressed and disabled looks follow from the normal one unless they are set.
class Button : public Control {
public:
    enum class Kind {
        Plain,       ///< text or icon alone, as in bars and alerts
        Primary,     ///< the one main action of a page: filled blue, 36 high
        Secondary,   ///< white with a blue border, 28 high in rows
        Destructive, ///< filled red
    };
    enum class State { Normal, Highlighted, Selected, Disabled };
    enum class PicturePlace { Before, After, Above };

    explicit Button(const QString& title = {}, Kind kind = Kind::Plain, std::function<void()> onTap = {});
    /// `name` is what screen readers say for a button without a title.
    Button(const Picture& picture, const QString& name, std::function<void()> onTap = {});

    QString title() const { return shownText(); }
    void setTitle(const QString& title, State state = State::Normal);
    void setTitleColor(QColor color, State state = State::Normal);
    void setPicture(const Picture& picture, State state = State::Normal);
    /// The colour behind the content; `setCornerRadius` rounds it.
    void setFill(QColor color, State state = State::Normal);
    void setKind(Kind kind);
    TextStyle style() const { return style_; }
    void setStyle(TextStyle style);
    void setPicturePlace(PicturePlace place, double gap = 6);
    /// Left, centred (at first) or right.
    void setContentAlignment(Qt::Alignment alignment);
    void setContentInsets(const QMarginsF& insets);

    QSizeF sizeThatFits(QSizeF limit) const override;

protected:
    void draw(QPainter& painter) override;
    void stateChanged() override;
    QString shownText() const override;

private:
    struct Look {
        std::optional<QString> title;
        std::optional<QColor> titleColor;
        std::optional<Picture> picture;
        std::optional<QColor> fill;
        std::optional<QColor> border;
    };

    Look currentLook() const;
    QSizeF contentSize(QSizeF picture, QSizeF title) const;

    std::map<State, Look> looks_;
    Kind kind_ = Kind::Plain;
    TextStyle style_ = Type::row;
    PicturePlace place_ = PicturePlace::Before;
    double gap_ = 6;
    Qt::Alignment alignment_ = Qt::AlignHCenter;
    QMarginsF insets_;
};
