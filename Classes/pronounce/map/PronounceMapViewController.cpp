/*
 * Turns recordings into map pins, keeps a bubble over the selected one and plays its recording
 * when the bubble is tapped. The constructor reads annotations_ once; parseShownAnnotations() then
 * filters them, groups them at low zoom into shownAnnotations_ and hands the map one pin for each.
 * Pins are matched to points by index, so list and pins have to change together. A rebuild hides
 * the bubble and leaves it to the caller to select a pin again. Choosing in one menu resets the
 * other, so at most one filter is in force.
 */
#include "pronounce/map/PronounceMapViewController.h"

#include "core/Clock.h"
#include "pronounce/map/PinFilterMenu.h"
#include "pronounce/map/PinView.h"
#include "pronounce/map/PronounceBubble.h"
#include "stats/DictStatistics.h"
#include "ui/screens/Toast.h"

namespace {

constexpr double kZoomAfterFilter = 4;
/// From this level on every recording has a pin of its own.
constexpr double kUngroupedZoom = 5;
constexpr std::chrono::milliseconds kPauseBeforeZoom{200};

} // namespace

PronounceMapViewController::PronounceMapViewController(QList<RecordingSection> sections)
    : sections_(std::move(sections))
{
    setHidesTabBar(true);
    for (const RecordingSection& section : sections_) {
        for (const Recording& recording : section.recordings) {
            if (const auto point = KLPronouncePoint::readData(recording))
                annotations_.append(*point);
        }
    }
}

void PronounceMapViewController::viewDidLoad()
{
    BSBaseViewController::viewDidLoad();
    setTitle("全球发音");
    view()->setClipsToBounds(true);
    mapView_ = view()->add<MapView>();
    mapView_->fillSuperview();
    popView_ = view()->add<PronounceBubble>(*mapView_);
    popView_->onTap = [this] { pronounce(); };
    addMenus();

    mapView_->onTapped = [this] {
        hideMenus();
        showBubble(true);
    };
    // Moving the map just shifts the bubble; the pins are rebuilt when a zoom ends, as grouping
    // depends on the zoom level.
    mapView_->onRegionChanged = [this] {
        hideMenus();
        placeBubble();
    };
    mapView_->onZoomEnded = [this] { zoomDidEnd(); };
}

void PronounceMapViewController::viewWillAppear(bool animated)
{
    BSBaseViewController::viewWillAppear(animated);
    setAnnotations();
}

void PronounceMapViewController::viewDidAppear(bool animated)
{
    BSBaseViewController::viewDidAppear(animated);
    begin_ = Clock::seconds();
}

void PronounceMapViewController::viewDidDisappear(bool animated)
{
    BSBaseViewController::viewDidDisappear(animated);
    if (const double begin = std::exchange(begin_, 0)) {
        DictStatistics::logBasicTimingEventWithType(EventType::Show, Clock::seconds() - begin, "phonetic_function_time",
                                                    "map");
    }
}

// ---- Filters

void PronounceMapViewController::addMenus()
{
    int highest = 0;
    for (const KLPronouncePoint& point : annotations_)
        highest = std::max(highest, point.data->votes);
    langPopView_ = view()->add<PinFilterMenu>("全部语言", PinFilter::byLanguage(sections_));
    votePopView_ = view()->add<PinFilterMenu>("全部得票", PinFilter::byVotes(highest));

    const auto connect = [this](PinFilterMenu* menu, PinFilterMenu* other, const QString& event) {
        menu->setHidden(annotations_.isEmpty());
        menu->onToggled = [other](bool) { other->hide(); };
        // The copy capture holds a QString of its own, since the one that event refers to is gone
        // once connect() has returned. reset() does not call onChosen, so the two menus cannot set
        // each other off.
        menu->onChosen = [=, this] {
            other->reset();
            filterDidChange(*menu, event);
        };
    };
    connect(langPopView_, votePopView_, "phonetic_map_language_filter");
    connect(votePopView_, langPopView_, "phonetic_map_vote_filter");
}

void PronounceMapViewController::viewDidLayoutSubviews()
{
    const QRectF left(0, view()->height() - Metric::inputBar, view()->width() / 2, Metric::inputBar);
    langPopView_->setFrame(left);
    votePopView_->setFrame(left.translated(left.width(), 0));
}

void PronounceMapViewController::hideMenus()
{
    langPopView_->hide();
    votePopView_->hide();
}

void PronounceMapViewController::filterDidChange(const PinFilterMenu& menu, const QString& event)
{
    DictStatistics::logBasicEventWithType(EventType::Action, event, menu.titleText());
    // If the new filter shows nothing, the method returns early, and the pending zoom of an
    // earlier choice must not run after that.
    closingIn_.stop();
    parseShownAnnotations();
    if (shownAnnotations_.isEmpty())
        return;
    // A copy, because shownAnnotations_ may be rebuilt before the timer fires.
    const KLPronouncePoint first = shownAnnotations_.first();
    mapView_->setRegion(first.coordinate, mapView_->zoomLevel(), true);
    closingIn_.start(kPauseBeforeZoom, [this, first] {
        setCurrentAnnotation(first.data, true);
        mapView_->setRegion(first.coordinate, kZoomAfterFilter, true);
    });
}

// ---- Pins and the bubble

void PronounceMapViewController::setAnnotations()
{
    // parseShownAnnotations() reads the zoom level to decide on grouping, so the map goes to its
    // widest view first.
    mapView_->setRegion({}, MapView::kWidestZoom);
    parseShownAnnotations();
    if (shownAnnotations_.isEmpty())
        return;
    mapView_->setRegion(shownAnnotations_.first().coordinate, MapView::kWidestZoom);
    setCurrentAnnotation(shownAnnotations_.first().data, true);
}

void PronounceMapViewController::parseShownAnnotations()
{
    // Starting from the full list each time is what brings pins back when a filter is lifted.
    shownAnnotations_ = annotations_;
    shownAnnotations_.removeIf([this](const KLPronouncePoint& point) {
        return !langPopView_->passes(point.data) || !votePopView_->passes(point.data);
    });
    // At zoom 4, where filterDidChange() ends up, points are still grouped; at 5 they are not.
    if (mapView_->zoomLevel() < kUngroupedZoom) {
        shownAnnotations_ = KLPronouncePoint::grouped(
            shownAnnotations_, [this](Coordinate place) { return mapView_->worldPointFor(place); });
    }
    QList<Coordinate> places;
    for (const KLPronouncePoint& point : shownAnnotations_)
        places.append(point.coordinate);
    mapView_->setPins(places, [this](int pin) { return new PinView(shownAnnotations_[pin]); });
    popView_->setHidden(true);
}

void PronounceMapViewController::setCurrentAnnotation(const Recording& recording, bool animated)
{
    // A recording that is inside a group but not at its head is not found; the selection and the
    // bubble are then left as they are.
    const auto point = std::ranges::find(shownAnnotations_, recording, &KLPronouncePoint::data);
    if (point == shownAnnotations_.end())
        return;
    mapView_->selectPin(point - shownAnnotations_.begin());
    showBubble(animated);
}

const KLPronouncePoint* PronounceMapViewController::currentPoint() const
{
    const std::optional<int> pin = mapView_->selectedPin();
    // Points into shownAnnotations_, so it must not be kept across a rebuild.
    return pin ? &shownAnnotations_[*pin] : nullptr;
}

void PronounceMapViewController::showBubble(bool animated)
{
    if (const KLPronouncePoint* point = currentPoint())
        popView_->open(*point->data, animated);
    else
        popView_->setHidden(true);
    // open() places the bubble by the last tip it knew, so the new pin's place is set right after
    // it.
    placeBubble();
}

void PronounceMapViewController::placeBubble()
{
    if (const KLPronouncePoint* point = currentPoint())
        popView_->standOver(mapView_->pointFor(point->coordinate));
}

void PronounceMapViewController::zoomDidEnd()
{
    // Copied before the rebuild replaces the points. It is null without a selection, and
    // setCurrentAnnotation() then finds no pin for it.
    const Recording selected = currentPoint() ? currentPoint()->data : nullptr;
    parseShownAnnotations();
    setCurrentAnnotation(selected, false);
}

void PronounceMapViewController::pronounce()
{
    if (const KLPronouncePoint* point = currentPoint()) {
        DictStatistics::logBasicEventWithType(EventType::Action, "phonetic_icon_click", "map");
        Toast::show("正在发音...");
        point->data->pronounceSelf(whileActive());
    }
}
