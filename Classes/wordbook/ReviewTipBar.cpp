#include "wordbook/ReviewTipBar.h"

#include "ui/controls/ImageView.h"
#include "ui/controls/Label.h"

ReviewTipBar::ReviewTipBar() : label_(add<Label>(QString(), Type::value))
{
    setFrame(0, 0, Metric::screenWidth, 32);
    setBackgroundColor(Color::page);
    add<ImageView>(Picture::named("review_icon_tip"))->setOrigin({22, 7});
    add<ImageView>(Picture::named("dict_enter_icon"))->setOrigin({width() - 28, 8});
    label_->setFrame(50, 0, width() - 80, height());
    addHairline(Qt::BottomEdge, Color::idle);
}

void ReviewTipBar::setCount(qsizetype dueWords)
{
    label_->setText(QStringLiteral("您有%1个单词需要复习").arg(dueWords));
}

void ReviewTipBar::stateChanged()
{
    Control::stateChanged();
    setBackgroundColor(isHighlighted() ? Color::pressed : Color::page);
}

QString ReviewTipBar::shownText() const
{
    return label_->text();
}
