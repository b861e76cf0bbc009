/*
 * Runs a page turn that a pan, a jump or a reload has started, until the grid rests. begin() gets
 * a picture of the old page, covers the grid with it, moves the grid beneath and then gets a
 * picture of the new page; receive() carries on from the stage reached. After that the page
 * follows the finger or settles by itself. The grid has thus moved before the turn is over, so a
 * turn that is given up has to move it back. turnNumber_ tells which turn a late answer belongs
 * to.
 */
#include "grid/turn/PageTurnDriver.h"

#include "grid/GridRoles.h"

using namespace std::chrono_literals;
using Phase = Gesture::Phase;

namespace {

/// A turn whose picture takes longer is not shown.
constexpr auto kPatience = 3s;
/// How far a corner lifts before the page beneath has been pictured: no further than a margin is blank.
constexpr double kPeek = 18;
/// Likewise for a page that comes back, from where its corner has landed.
constexpr QPointF kReturningPeek(60, -18);
/// A page may be taken anywhere. Its corner covers this share of the remaining way to the finger with each step.
constexpr double kCatchUp = 0.35;
constexpr float kRiseOfLastPage = 50;

FlipOrientation orientationFor(bool forward, bool curls)
{
    using enum FlipOrientation;
    return curls ? (forward ? BookR2LBottom : BookL2RBottom) : (forward ? FlipR2L : FlipL2R);
}

} // namespace

PageTurnDriver::PageTurnDriver(GridRoles& grid) : grid_(grid), pictures_(grid.view) {}

PageTurnDriver::~PageTurnDriver()
{
    // Deleting the renderer ends a running settle, which would otherwise report to a driver that
    // is being destroyed.
    if (renderer_)
        renderer_->eaglDelegate = nullptr;
    delete renderer_;
}

View& PageTurnDriver::page() const
{
    return grid_.view.pageView ? *grid_.view.pageView : grid_.view;
}

bool PageTurnDriver::hasColumns() const
{
    return page().width() > page().height();
}

/// A single page comes back the way it went: as a forward curl that is taken back.
bool PageTurnDriver::comesBack() const
{
    return turn_->orientation == FlipOrientation::BookL2RBottom && !hasColumns();
}

// ---- What starts a turn

void PageTurnDriver::followPan(const Touch& touch, Phase phase)
{
    if (phase == Phase::Began)
        return beginPan(touch);
    // The pan may have lost its turn, for example to finishNow(), while the finger was still down.
    if (!turn_ || !turn_->isHeld())
        return;
    turn_->pan->moveTo(touch.in(&page()));
    if (phase != Phase::Changed)
        turn_->pan->release();
    // If the finger leaves while a picture is still awaited, the turn does not settle here;
    // startFollowing() sees to it once the picture has come.
    if (turn_->stage == Turn::Stage::Following && !turn_->isHeld())
        settle();
    else
        followFinger();
}

void PageTurnDriver::beginPan(const Touch& touch)
{
    const bool curls = grid_.view.flipPageModel() == FlipPageModel::BookCurl;
    TurnPan pan(curls, page().size(), page().mapFromScene(touch.start));
    // Checked before finishNow(), so that a rejected pan leaves a running turn alone.
    if (pan.isTooNearSpine())
        return;
    pan.moveTo(touch.in(&page()));
    // The former turn may move the grid as it ends, so the current page must be read after this.
    finishNow();

    const int step = pan.step();
    const int neighbour = grid_.pager.curPage() + step;
    Turn turn{.orientation = orientationFor(step > 0, curls), .pan = pan};
    // Clamping alters a page that does not exist. Then move stays empty, and the delegate hears
    // that the pan went over the end or the beginning.
    if (neighbour == grid_.layout.clampedPage(neighbour))
        turn.move = [this, step] { grid_.pager.jumpTo(grid_.pager.curPage() + step); };
    else if (step > 0)
        grid_.delegate().movePageOverEndOnGridView(grid_.view);
    else
        grid_.delegate().movePageOverBeginOnGridView(grid_.view);
    if (turn.move || turn.isHeld() || !curls)
        begin(std::move(turn));
}

void PageTurnDriver::turnTo(int page)
{
    const int distance = page - grid_.pager.curPage();
    if (distance == 0)
        return;
    // The caller counts on the new page at once, and the old one cannot be pictured afterwards.
    if (pictures_.of(grid_.pager.curPage()).isNull()) {
        grid_.pager.jumpTo(page);
        return grid_.pager.comeToRest();
    }
    // The picture of the old page is at hand, so begin() gets as far as the move within this call.
    begin({.orientation = orientationFor(distance > 0, grid_.view.flipPageModel() == FlipPageModel::BookCurl),
           .move = [this, page] { grid_.pager.jumpTo(page); },
           .passCount = std::abs(distance)});
}

void PageTurnDriver::reloadWith(PageAnimation animation, int passCount, int page)
{
    using enum FlipOrientation;
    constexpr std::array kOrientations{FlipU2D, FlipU2DPhysics, FlipD2U,      FlipL2R,
                                       FlipR2L, BookL2RBottom,  BookR2LBottom};
    // Pictures are kept up only where pages turn by them.
    if (!isDrawnTurn(grid_.view.flipPageModel()))
        pictures_.forget();
    // The table follows the order of PageAnimation from FlipDown on; at() throws for a value
    // outside it.
    begin({.orientation = kOrientations.at(size_t(animation) - size_t(PageAnimation::FlipDown)),
           .move = [this, page] { grid_.editor.replaceCells(page); },
           .passCount = passCount});
}

void PageTurnDriver::begin(Turn turn)
{
    abandon();
    turn_ = std::move(turn);
    awaitPicture();
}

// ---- The two pictures

void PageTurnDriver::awaitPicture()
{
    if (const QImage picture = pictures_.of(grid_.pager.curPage()); !picture.isNull())
        return receive(picture);
    // A request repeated within the same wait does not extend the patience that is already
    // running.
    if (!patience_.isActive())
        patience_.start(kPatience, [this] { finishNow(); });
    pictures_.take([this, number = turnNumber_](const QImage& picture) {
        if (number == turnNumber_)
            receive(picture);
    });
}

void PageTurnDriver::receive(const QImage& picture)
{
    patience_.stop();
    if (picture.isNull() || !page().superview())
        return finishNow();
    if (turn_->stage == Turn::Stage::AwaitingTop) {
        cover(picture);
        return turn_->move ? moveBeneath() : showWhatLiesBeyond();
    }
    comesBack() ? renderer_->reloadTopTextureWithImage(picture) : renderer_->reloadBottomTextureWithImage(picture);
    startFollowing();
}

void PageTurnDriver::moveBeneath()
{
    // In a stage that awaits nothing, so that what the move brings about asks for no picture yet.
    turn_->stage = Turn::Stage::Following;
    const int number = turnNumber_;
    // Run from a copy, as the move may end this turn and destroy the function with it. The number
    // has changed in that case, and turn_ must not be touched any more.
    std::function(turn_->move)();
    if (number != turnNumber_)
        return;
    turn_->stage = Turn::Stage::AwaitingBottom;
    // Comes before awaitPicture(), which may find the picture at once and go straight on to
    // following or settling.
    turn_->isHeld() ? followFinger() : peek();
    awaitPicture();
}

// Reached without a move, which beginPan() alone leaves empty, so there is a pan to ask. A flat
// turn uncovers the plain ground.
void PageTurnDriver::showWhatLiesBeyond()
{
    const QString& path = turn_->pan->step() > 0 ? grid_.view.afterLastTexturePath : grid_.view.beforeFirstTexturePath;
    renderer_->reloadBottomTextureWithImage(isCurl(turn_->orientation) ? pictureAt(path) : QImage());
    startFollowing();
}

void PageTurnDriver::cover(const QImage& top)
{
    createFlipView();
    renderer_->reloadTopTextureWithImage(top);
    // Until the page beneath has been pictured, a lifted corner uncovers plain paper.
    QImage blank(1, 1, QImage::Format_RGB32);
    blank.fill(renderer_->paperColor());
    renderer_->reloadBottomTextureWithImage(blank);
    // Replaces the pose of the former turn before the view comes into sight.
    renderer_->redraw();
    renderer_->setHidden(false);
    coveredPage_.emplace(page());
}

void PageTurnDriver::createFlipView()
{
    GridView& view = grid_.view;
    if (!renderer_) {
        renderer_ = new EAGLView;
        renderer_->setParent(&view);
        renderer_->eaglDelegate = this;
    }
    // Repeated for each turn, since the page may by now be another view or have another frame, and
    // the settings below may have changed.
    page().superview()->addSubview(renderer_);
    renderer_->stackAfter(&page());
    renderer_->setFrame(page().frame());
    // A pan may take the next page at any time, but nothing may scroll away beneath a turn.
    renderer_->userInteractionEnabled = !isDrawnTurn(view.flipPageModel());
    renderer_->clearColorRGB = view.filpViewClearColorRGB;
    renderer_->needShadow = view.needShadow;
    renderer_->midTextruePath = view.excessiveTexturePath;
}

void PageTurnDriver::pagesChanged()
{
    pictures_.forget();
    pageJumped();
}

void PageTurnDriver::pageJumped()
{
    // A jump during a wait changes which page has to be pictured. The comparison needs the stages
    // that await a picture to be declared before the others.
    if (!turn_)
        pictureAhead();
    else if (turn_->stage <= Turn::Stage::AwaitingBottom)
        awaitPicture();
}

void PageTurnDriver::pictureAhead()
{
    if (!turn_ && isDrawnTurn(grid_.view.flipPageModel()) && pictures_.of(grid_.pager.curPage()).isNull() &&
        grid_.layout.numberOfCells > 0)
        pictures_.take({});
}

// ---- Following and settling

/// A curl that plays by itself, too, begins before its second picture has come.
void PageTurnDriver::peek()
{
    constexpr auto kForward = FlipOrientation::BookR2LBottom;
    const QSizeF size = page().size();
    if (comesBack()) {
        // The old page goes beneath and the blank one on top, where the picture of the new page
        // will replace it.
        renderer_->switchTopBottom();
        renderer_->flipBookWithFinger(kForward, landingOf(kForward, size, false) + kReturningPeek, false);
    } else if (isCurl(turn_->orientation)) {
        // 18 along the diagonal, which is about 12.7 each way.
        const QPointF lifted = cornerOf(kForward, size) - QPointF(kPeek, kPeek) * M_SQRT1_2;
        renderer_->flipBookWithFinger(turn_->orientation, mirrored(lifted, turn_->orientation, size), hasColumns());
    }
}

void PageTurnDriver::startFollowing()
{
    turn_->stage = Turn::Stage::Following;
    if (!turn_->isHeld())
        return settle();
    catchingUp_.start([this] { catchUp(); });
    catchUp();
}

void PageTurnDriver::catchUp()
{
    // From 0 this gives 0.35, 0.58 and 0.73, and passes 0.995 with the thirteenth step. From then
    // on the corner stays with the finger.
    turn_->caughtUp += (1 - turn_->caughtUp) * kCatchUp;
    if (turn_->caughtUp > 0.995) {
        turn_->caughtUp = 1;
        catchingUp_.stop();
    }
    followFinger();
}

void PageTurnDriver::followFinger()
{
    if (turn_->stage == Turn::Stage::AwaitingTop || !turn_->isHeld())
        return;
    const bool peeks = turn_->stage == Turn::Stage::AwaitingBottom;
    const TurnPan& pan = *turn_->pan;
    if (!isCurl(turn_->orientation))
        return renderer_->flipToRota(turn_->orientation, peeks ? 0 : pan.angle() * turn_->caughtUp);
    const QPointF corner = cornerOf(pan.orientation(), page().size());
    const QPointF way = pan.controlPoint() - corner;
    // Limits the corner's way to kPeek: a finger 180 away gives 0.1, one nearer than 18 gives 1.
    // catchUp() goes on from this share, so the corner does not jump when the picture comes.
    if (peeks)
        turn_->caughtUp = kPeek / std::max(kPeek, std::hypot(way.x(), way.y()));
    renderer_->flipBookWithFinger(pan.orientation(), corner + way * turn_->caughtUp, hasColumns());
}

void PageTurnDriver::settle()
{
    catchingUp_.stop();
    // Set before fallBack() moves the grid, because a jump in this stage asks for no picture.
    turn_->stage = Turn::Stage::Settling;
    if (!turn_->completes())
        return fallBack();
    // A page that has hardly left its place goes through the air.
    renderer_->isBeizerTans = turn_->caughtUp < 0.5 || !turn_->pan->hasLifted() || turn_->pan->isSteep();
    // Set for each turn, because the end of a settle puts the count back to 1.
    renderer_->setPagePass(turn_->passCount);
    // cover() left the renderer in a flat pose of the default orientation. A page that has not
    // moved since gets its own here, so that it swings the right way.
    if (!isCurl(turn_->orientation) && renderer_->progress() == 0)
        renderer_->flipToRota(turn_->orientation, 0);
    comesBack() ? renderer_->cancelFlip() : renderer_->finishFlip();
}

void PageTurnDriver::fallBack()
{
    renderer_->isBeizerTans = false;
    if (!isCurl(turn_->orientation) && !turn_->pan->hasLifted()) {
        renderer_->flipToRota(turn_->orientation, 0);
        renderer_->cancelFlipAfterTo(kRiseOfLastPage);
    } else {
        renderer_->cancelFlip();
    }
    // The grid goes back at once, beneath the page that is still falling.
    moveBack(*turn_);
}

// By steps: pages may have been inserted since.
void PageTurnDriver::moveBack(const Turn& turn)
{
    if (turn.move && !turn.completes())
        grid_.pager.jumpTo(grid_.pager.curPage() - turn.pan->step());
}

// ---- Ending

void PageTurnDriver::finishNow()
{
    if (!turn_)
        return;
    // A copy, since abandon() clears turn_. Before the first picture the grid has not moved, so a
    // turn that completes moves it now. While the second is awaited or the page follows, it has
    // moved and may have to go back. In the settling stage fallBack() has already done that.
    const Turn turn = *turn_;
    abandon();
    if (turn.stage == Turn::Stage::AwaitingTop && turn.completes())
        turn.move();
    else if (turn.stage == Turn::Stage::AwaitingBottom || turn.stage == Turn::Stage::Following)
        moveBack(turn);
    end();
}

void PageTurnDriver::abandon()
{
    turn_.reset();
    ++turnNumber_;
    coveredPage_.reset();
    patience_.stop();
    catchingUp_.stop();
    if (!renderer_)
        return;
    // Silenced for the moment, so that a settle that is cut short here does not report its end.
    renderer_->eaglDelegate = nullptr;
    renderer_->stopAnimation();
    renderer_->eaglDelegate = this;
    renderer_->setHidden(true);
}

void PageTurnDriver::end()
{
    abandon();
    if (!isDrawnTurn(grid_.view.flipPageModel()))
        releaseRenderer();
    grid_.pager.comeToRest();
}

void PageTurnDriver::releaseRenderer()
{
    // May come back here through end(). By then the turn is gone, so it goes no deeper, and
    // exchange() leaves the renderer to whichever call gets to it first.
    finishNow();
    pictures_.forget();
    if (EAGLView* renderer = std::exchange(renderer_, nullptr)) {
        renderer->eaglDelegate = nullptr;
        renderer->dispose();
    }
}
