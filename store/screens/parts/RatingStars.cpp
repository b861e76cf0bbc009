/*
 * Draws a rating as a strip of full, half and empty stars, judging each place by itself. The view
 * is one star high, and `draw` takes the star's width from that height.
 */
#include "store/parts/RatingStars.h"

#include "ui/view/Picture.h"

RatingStars::RatingStars(double starSize)
{
    setAccessibleRole(QAccessible::Graphic);
    setDrawsContent(true);
    resize({kCount * starSize, starSize});
}

void RatingStars::setRating(double rating)
{
    if (std::exchange(rating_, rating) != rating)
        setNeedsDisplay();
}

RatingStars::Star RatingStars::starAt(int place) const
{
    // A rating of 4.3 fills star 4, as 4.3 > 3.8, and halves star 5, as 4.3 > 4.2 but not > 4.8.
    return rating_ > place - 0.2 ? Star::Full : rating_ > place - 0.8 ? Star::Half : Star::Empty;
}

void RatingStars::draw(QPainter& painter)
{
    for (int place = 1; place <= kCount; ++place) {
        const Star star = starAt(place);
        Picture::named(star == Star::Full   ? "icon_star01"
                       : star == Star::Half ? "icon_star03"
                                            : "icon_star02")
            .draw(painter, {(place - 1) * height(), 0, height(), height()});
    }
}

QString RatingStars::shownText() const
{
    return QString("评分 %1").arg(rating_, 0, 'f', 1);
}
