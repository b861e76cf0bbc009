#pragma once

#include "ui/view/View.h"

/// Five stars that fill the view's width, as high as each is wide.
class RatingStars : public View {
public:
    enum class Star { Empty, Half, Full };
    static constexpr int kCount = 5;

    explicit RatingStars(double starSize);

    void setRating(double rating);
    /// What the star at `place`, from 1 to 5, shows.
    Star starAt(int place) const;

protected:
    void draw(QPainter& painter) override;
    QString shownText() const override;

private:
    double rating_ = 0;
};
