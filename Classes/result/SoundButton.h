#pragma once

#include "ui/controls/Control.h"

class ImageView;
class Label;

/// A small blue icon and a text that may take a few lines: phonetics that speak.
class SoundButton : public Control {
public:
    SoundButton(const QString& icon, std::function<void()> onTap);

    void setText(const QString& text);
    /// Without a sound it is plain text.
    void setSpeaks(bool speaks);

    QSizeF sizeThatFits(QSizeF limit) const override;

protected:
    void layoutSubviews() override;
    void stateChanged() override;
    QString shownText() const override;

private:
    double textLeft() const;

    ImageView* icon_;
    Label* label_;
};
