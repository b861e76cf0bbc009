#include "ui/controls/Button.h"

#include "ui/view/TextBlock.h"

Button::Button(const QString& title, Kind kind, std::function<void()> action)
{
    setDrawsContent(true);
    onTap = std::move(action);
    looks_[State::Normal].title = title;
    setKind(kind);
}

Button::Button(const Picture& picture, const QString& name, std::function<void()> action)
    : Button(QString(), Kind::Plain, std::move(action))
{
    setAccessibleName(name);
    setPicture(picture);
    sizeToFit();
}

void Button::setKind(Kind kind)
{
    kind_ = kind;
    const auto dress = [this](State state, std::optional<QColor> title, std::optional<QColor> fill,
                              std::optional<QColor> border = {}) {
        Look& look = looks_[state];
        look.titleColor = title;
        look.fill = fill;
        look.border = border;
    };
    switch (kind) {
    case Kind::Plain:
        dress(State::Normal, Color::text, {});
        dress(State::Highlighted, {}, {});
        dress(State::Disabled, {}, {});
        break;
    case Kind::Primary:
    case Kind::Destructive:
        dress(State::Normal, Color::white, kind == Kind::Primary ? Color::accent : Color::danger);
        dress(State::Highlighted, Color::white, {});
        dress(State::Disabled, Color::white, Color::off);
        break;
    case Kind::Secondary:
        dress(State::Normal, Color::accent, Color::card, Color::buttonBorder);
        dress(State::Highlighted, Color::white, Color::accent, Color::accent);
        dress(State::Disabled, Color::off, Color::card, Color::pageSeparator);
        break;
    }
    style_ = kind == Kind::Secondary ? Type::value : Type::row;
    insets_ = kind == Kind::Plain ? QMarginsF() : QMarginsF(12, 0, 12, 0);
    setCornerRadius(kind == Kind::Plain ? 0 : Metric::buttonRadius);
    stateChanged();
}

void Button::setTitle(const QString& title, State state)
{
    looks_[state].title = title;
    setNeedsDisplay();
}

void Button::setTitleColor(QColor color, State state)
{
    looks_[state].titleColor = color;
    setNeedsDisplay();
}

void Button::setPicture(const Picture& picture, State state)
{
    looks_[state].picture = picture;
    setNeedsDisplay();
}

void Button::setFill(QColor color, State state)
{
    looks_[state].fill = color;
    stateChanged();
}

void Button::setStyle(TextStyle style)
{
    style_ = style;
    setNeedsDisplay();
}

void Button::setPicturePlace(PicturePlace place, double gap)
{
    place_ = place;
    gap_ = gap;
    setNeedsDisplay();
}

void Button::setContentAlignment(Qt::Alignment alignment)
{
    alignment_ = alignment;
    setNeedsDisplay();
}

void Button::setContentInsets(const QMarginsF& insets)
{
    insets_ = insets;
    setNeedsDisplay();
}

Button::Look Button::currentLook() const
{
    Look look = looks_.at(State::Normal);
    const auto apply = [&](State state) {
        const auto found = looks_.find(state);
        if (found == looks_.end())
            return;
        const auto take = [&](auto member) {
            if (found->second.*member)
                look.*member = found->second.*member;
        };
        take(&Look::title);
        take(&Look::titleColor);
        take(&Look::picture);
        take(&Look::fill);
        take(&Look::border);
    };
    if (isSelected())
        apply(State::Selected);
    if (!isEnabled()) {
        look.titleColor = Color::off;
        if (look.picture)
            look.picture = look.picture->disabled();
        apply(State::Disabled);
    } else if (isHighlighted()) {
        look.titleColor = Color::whenPressed(*look.titleColor);
        if (look.picture)
            look.picture = look.picture->pressed();
        if (look.fill)
            look.fill = *look.fill == Color::card ? Color::pressed : Color::whenPressed(*look.fill);
        apply(State::Highlighted);
    }
    return look;
}

void Button::stateChanged()
{
    const Look look = currentLook();
    const bool hasFills = std::ranges::any_of(looks_, [](const auto& entry) { return entry.second.fill.has_value(); });
    if (hasFills)
        setBackgroundColor(look.fill.value_or(Color::clear));
    if (look.border || kind_ != Kind::Plain)
        setBorder(look.border.value_or(Color::clear), look.border ? 1 : 0);
    Control::stateChanged();
}

QString Button::shownText() const
{
    return currentLook().title.value_or(QString());
}

QSizeF Button::contentSize(QSizeF picture, QSizeF title) const
{
    const double gap = picture.isEmpty() || title.isEmpty() ? 0 : gap_;
    if (place_ == PicturePlace::Above)
        return {std::max(picture.width(), title.width()), picture.height() + gap + title.height()};
    return {picture.width() + gap + title.width(), std::max(picture.height(), title.height())};
}

QSizeF Button::sizeThatFits(QSizeF limit) const
{
    const Look look = currentLook();
    QSizeF fitting =
        contentSize(look.picture.value_or(Picture()).size(), measureText(title(), style_)).grownBy(insets_);
    if (kind_ != Kind::Plain)
        fitting.setHeight(kind_ == Kind::Secondary ? Metric::smallButton : Metric::button);
    return fitting.boundedTo(limit);
}

void Button::draw(QPainter& painter)
{
    const Look look = currentLook();
    const Picture picture = look.picture.value_or(Picture());
    const QSizeF pictureSize = picture.size();
    const bool above = place_ == PicturePlace::Above;
    QRectF area = bounds().marginsRemoved(insets_);
    // A centred title gives up its side margins before it is cut.
    if (alignment_ & Qt::AlignHCenter && insets_.left() == insets_.right())
        area.adjust(-insets_.left(), 0, insets_.right(), 0);

    const double beside = above || picture.isNull() ? 0 : pictureSize.width() + gap_;
    const TextBlock text(look.title.value_or(QString()), style_, area.width() - beside, 1);
    QRectF content({}, contentSize(pictureSize, text.size()));
    content.moveCenter(area.center());
    if (alignment_ & Qt::AlignLeft)
        content.moveLeft(area.left());
    else if (alignment_ & Qt::AlignRight)
        content.moveRight(area.right());

    QRectF pictureRect({}, pictureSize);
    QRectF textRect({}, text.size());
    pictureRect.moveCenter(content.center());
    textRect.moveCenter(content.center());
    if (above) {
        pictureRect.moveTop(content.top());
        textRect.moveBottom(content.bottom());
    } else {
        const bool before = place_ == PicturePlace::Before;
        (before ? pictureRect : textRect).moveLeft(content.left());
        (before ? textRect : pictureRect).moveRight(content.right());
    }
    picture.draw(painter, pictureRect);
    text.draw(painter, textRect, *look.titleColor, Qt::AlignCenter);
}
