/*
 * Lets the user jump between sections: a button near the bottom right opens a list of their
 * titles, and the chosen row's index goes out through onSelect. setTitles feeds both parts,
 * filling the list and hiding the button when there are no titles. onSelect has to be set before a
 * row can be chosen, as calling an empty std::function throws.
 */
#include "result/RapidIndex.h"

#include "kit/widgets/KLDropDown.h"
#include "stats/DictStatistics.h"
#include "ui/controls/Button.h"

namespace {

/// No wider than the margin beside the cards' text and arrows, so that it never covers any.
constexpr QSizeF kTab{21, 44};
constexpr int kMostRowsInSight = 6;

} // namespace

RapidIndex::RapidIndex()
    : indexButton_(add<Button>(Picture::icon("list_bullet", 14, Color::white), "词典目录", [this] { open(); })),
      ddIndex_(add<KLDropDown>(QRectF(), QStringList()))
{
    passesTouches = true;
    indexButton_->setFill(Color::accent);
    indexButton_->setFill(Color::whenPressed(Color::accent), Button::State::Highlighted);
    indexButton_->setCornerRadius(Metric::cardMargin, TopLeftCorner | BottomLeftCorner);
    indexButton_->setShadow(Shadows::roundButton);
    indexButton_->setHidden(true);
    ddIndex_->onSelect = [this](int index) { onSelect(index); };
}

void RapidIndex::setTitles(const QStringList& titles)
{
    // The same titles again leave an open list and its selected row as they are.
    if (titles == titles_)
        return;
    titles_ = titles;
    indexButton_->setHidden(titles.isEmpty());
    if (ddIndex_->isOpen())
        ddIndex_->hide();
    ddIndex_->setItems(titles);
    ddIndex_->setLastSelectdIndex(0);
}

void RapidIndex::layoutSubviews()
{
    indexButton_->setFrame({{width() - kTab.width(), height() - 40 - kTab.height()}, kTab});
}

void RapidIndex::open()
{
    DictStatistics::logBasicEventWithType(EventType::Action, "dict_rapid_index");
    const QSizeF size = KLDropDown::sizeFor(titles_).boundedTo({width(), kMostRowsInSight * Metric::row});
    // The list grows up and to the left from this corner, so its size is taken off to get the top
    // left.
    const QPointF corner(width() - Metric::cardMargin, indexButton_->frame().top() - Metric::cardMargin);
    ddIndex_->setPopFrame({corner - QPointF(size.width(), size.height()), size});
    ddIndex_->show();
}
