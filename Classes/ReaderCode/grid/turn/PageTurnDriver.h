#pragma once

#include "grid/FlipPageModel.h"
#include "grid/turn/EAGLView.h"
#include "grid/turn/PagePictures.h"
#include "grid/turn/TurnPan.h"
#include "ui/view/Covered.h"

#include <QPointer>

class GridRoles;

/// Plays a grid's drawn turns: lays a picture of the page over the grid, moves the grid beneath it, pictures the new
/// page, and lets the renderer follow the finger and settle.
///
/// Pictures come later than they are asked for. Meanwhile the pan goes on being noted, its end included.
class PageTurnDriver : private EAGLViewProtocol {
public:
    explicit PageTurnDriver(GridRoles& grid);
    ~PageTurnDriver() override;

    void followPan(const Touch& touch, Gesture::Phase phase);
    void turnTo(int page);
    void reloadWith(PageAnimation animation, int passCount, int page);

    bool isTurning() const { return turn_.has_value(); }
    /// Leaves the grid where the turn would have, and reports the rest.
    void finishNow();
    /// Leaves the grid where it is, and reports nothing.
    void abandon();

    /// The pictures are stale.
    void pagesChanged();
    /// The grid has been moved by someone else.
    void pageJumped();
    /// Makes sure that the next turn need not wait for its first picture.
    void pictureAhead();

    PagePictures& pictures() { return pictures_; }
    EAGLView* renderer() const { return renderer_; }
    void releaseRenderer();

private:
    struct Turn {
        enum class Stage { AwaitingTop, AwaitingBottom, Following, Settling };

        FlipOrientation orientation;
        /// Brings the grid to the new page. Empty when there is none to turn to.
        std::function<void()> move;
        int passCount = 1;
        std::optional<TurnPan> pan;
        Stage stage = Stage::AwaitingTop;
        /// The share of its way to the finger that the corner has come; 0 without a pan.
        double caughtUp = 0;

        bool isHeld() const { return pan && pan->holdsPage(); }
        bool completes() const { return move && !isHeld() && (!pan || pan->wantsTurn()); }
    };

    void beginPan(const Touch& touch);
    void begin(Turn turn);
    void awaitPicture();
    void receive(const QImage& picture);
    void moveBeneath();
    void showWhatLiesBeyond();
    void cover(const QImage& top);
    void createFlipView();
    void peek();
    void startFollowing();
    void catchUp();
    void followFinger();
    void settle();
    void fallBack();
    void moveBack(const Turn& turn);
    void end();

    void EAGLViewDidFlipFinish(EAGLView&, FlipDirection) override { end(); }
    void EAGLViewDidFlipCancel(EAGLView&, FlipDirection) override { end(); }

    View& page() const;
    bool hasColumns() const;
    bool comesBack() const;

    GridRoles& grid_;
    PagePictures pictures_;
    QPointer<EAGLView> renderer_;
    std::optional<Covered> coveredPage_;
    std::optional<Turn> turn_;
    /// Counts the turns, to tell whether a call to the delegate has ended the one at hand.
    int turnNumber_ = 0;
    Timer patience_;
    FrameTicker catchingUp_;
};
