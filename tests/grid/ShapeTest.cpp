/*
 * Checks the geometry of page turns as plain calculation, with no window, grid or clock.
 * `PageCurl` maps points of a page onto the roll, `CurlSettle` and `FlatSettle` yield one pose per
 * step until they are over, and `curlFrame` and `flatFrame` make textured triangles from a pose.
 * `TurnPan` takes finger positions in order and decides the direction, the corner and whether a
 * release should turn. Expected places allow a point of error, whereas end positions are mostly
 * compared exactly.
 */
#include "grid/turn/CurlSettle.h"
#include "grid/turn/FlatSettle.h"
#include "grid/turn/PageCurl.h"
#include "grid/turn/TurnPan.h"

#include <QLineF>

#include <gmock/gmock.h>

using namespace testing;
using enum FlipOrientation;

namespace {

constexpr QSizeF kPage(320, 460);
constexpr FlipOrientation kCorners[] = {BookL2RBottom, BookL2RTop, BookR2LBottom, BookR2LTop};

MATCHER_P(IsNear, point, "")
{
    *result_listener << arg.x() << ", " << arg.y();
    return QLineF(arg, point).length() < 1;
}

bool isSound(const TurnFrame& frame)
{
    return std::ranges::all_of(frame.pieces, [](const TurnFrame::Piece& piece) {
        return std::ranges::all_of(piece.triangles, [](const TurnFrame::Vertex& vertex) {
            // `source` is a texture coordinate from 0 to 1, with a little room for rounding. NaN
            // needs its own test because `contains` rejects by comparing with the edges, which NaN
            // passes; a `place` with NaN already fails the `<`.
            return vertex.place.manhattanLength() < 1e4 && QRectF(-1e-6, -1e-6, 1.001, 1.001).contains(vertex.source) &&
                   !std::isnan(vertex.source.manhattanLength());
        });
    });
}

// Taken by value, since stepping uses the settle up.
std::vector<float> anglesOf(FlatSettle settle)
{
    std::vector<float> angles;
    while (!settle.isOver())
        angles.push_back(settle.step().rota);
    return angles;
}

} // namespace

TEST(Curl, RollsOverACylinderAndStaysBoundAtTheSpine)
{
    const PageCurl small(kPage, {300, 440}, false);
    // The finger is 20 left of and 20 above the corner (320, 460), and √(20² + 20²) is 28.3.
    EXPECT_NEAR(small.lift(), 28.3, 0.1);
    EXPECT_NEAR(small.radius(), 6.4, 0.1);

    const PageCurl held(kPage, {200, 300}, false);
    // Depth 0 at the foot of the spine means that the roll begins there and lifts nothing of the
    // bound edge.
    EXPECT_NEAR(held.depthOf({0, 460}), 0, 1e-6);
    EXPECT_NEAR(held.radius(), 48.9, 0.1);
    EXPECT_THAT(held.placeOf({320, 460}), IsNear(QPointF(182, 276)));

    // Negative depth is the part that still lies flat: a quadrilateral from the spine to a
    // slanting fold that cuts the top at 297 and the bottom at 31.
    EXPECT_THAT(PageCurl(kPage, {103.5, 335}, false).between(-1e5, 0),
                ElementsAre(QPointF(0, 0), IsNear(QPointF(297, 0)), IsNear(QPointF(31, 460)), QPointF(0, 460)));
}

TEST(Curl, HasFiniteVerticesForEveryFingerAndOnEveryWayFromIt)
{
    for (const FlipOrientation corner : kCorners) {
        // The values lie on the page's edges, a hair beside them and far outside. (320, 460) is
        // the lower right corner itself, where a pull from that corner has no length to divide by.
        for (const double x : {-5000.0, -320.0, -319.999, 0.0, 0.001, 160.0, 319.9999, 320.0, 640.0}) {
            for (const double y : {-5000.0, 0.0, 230.0, 460.0, 461.0}) {
                for (const bool either : {false, true}) {
                    SCOPED_TRACE(Message() << int(corner) << " at " << x << ", " << y);
                    const CurlPose start{corner, {x, y}, either};
                    ASSERT_TRUE(isSound(curlFrame(start, kPage, Qt::white, true)));
                    // `either` goes into the pose and also chooses between finishing and
                    // cancelling.
                    CurlSettle settle(start, kPage, either, true);
                    ASSERT_TRUE(isSound(curlFrame(settle.step(), kPage, Qt::white, true)));
                }
            }
        }
    }
}

TEST(Curl, SettlesOnABowOrStraight)
{
    const auto wayOf = [](CurlPose start, bool cancel, bool bowed) {
        std::vector<QPointF> way;
        for (CurlSettle settle(start, kPage, cancel, bowed); !settle.isOver();)
            way.push_back(settle.step().finger);
        return way;
    };
    const auto bowed = wayOf({BookR2LBottom, {320, 460}}, false, true);
    EXPECT_THAT(bowed, SizeIs(15));
    // By the fifth step the finger has risen more than 140 from 460; the next bow, from the top
    // corner, must mirror that by sinking more than 140 from 0.
    EXPECT_LT(bowed[4].y(), 320);
    EXPECT_EQ(bowed.back(), QPointF(-320, 460));
    EXPECT_GT(wayOf({BookL2RTop, {0, 0}}, false, true)[4].y(), 140);
    EXPECT_THAT(wayOf({BookR2LBottom, {100, 460}}, true, false), SizeIs(9));
    // The finger is already at x = 320, so even a bowed way back may not swing sideways.
    EXPECT_THAT(wayOf({BookR2LBottom, {320, 100}}, true, true), Each(Property(&QPointF::x, DoubleEq(320))));
    EXPECT_EQ(wayOf({BookL2RBottom, {50, 400}, true}, false, false).back(), QPointF(320, 460));
}

TEST(FlatFlip, SwingsQuicklyAndLandsSlowly)
{
    const auto finishing = anglesOf(FlatSettle::finishing({FlipR2L}));
    ASSERT_THAT(finishing, SizeIs(22));
    // The gains are 9.6 twice, 14.4, 16.8 three times and then 12, so the page is fastest before
    // it stands upright. Falling back from 100 loses 12 first, then 9.6 a step, then 7.2.
    EXPECT_THAT(std::vector(finishing.begin(), finishing.begin() + 7),
                Pointwise(FloatNear(0.01), {9.6, 19.2, 33.6, 50.4, 67.2, 84.0, 96.0}));
    const auto cancelling = anglesOf(FlatSettle::cancelling({FlipR2L, 100}));
    EXPECT_THAT(std::vector(cancelling.begin(), cancelling.begin() + 5),
                Pointwise(FloatNear(0.01), {88.0, 78.4, 68.8, 59.2, 52.0}));
    EXPECT_EQ(cancelling.back(), 0);
    // With two pages under way the angle runs to 260, beyond the 180 of a half turn.
    EXPECT_EQ(anglesOf(FlatSettle::finishing({.orientation = FlipR2L, .pagePass = 2})).back(), 260);

    const auto refused = anglesOf(FlatSettle::cancellingAfter({FlipL2R, 20}, 50));
    // A refused turn first goes on from 20 to 50, then falls back to 0.
    EXPECT_EQ(refused[1], 50);
    EXPECT_EQ(refused.back(), 0);
    const auto bouncing = anglesOf(FlatSettle::finishing({FlipU2DPhysics}));
    // The bounce overshoots to 200, returns to 162 and comes to rest at 180.
    EXPECT_THAT(bouncing, AllOf(Contains(200), Contains(162)));
    EXPECT_NEAR(bouncing.size(), 44, 2);
    EXPECT_EQ(bouncing.back(), 180);
}

TEST(FlatFlip, EndsWithTheNewPageOnTopOfAllThatPassed)
{
    for (const FlipOrientation orientation : {FlipL2R, FlipR2L, FlipU2D, FlipD2U, FlipU2DPhysics}) {
        for (const int pass : {1, 2, 7}) {
            TurnFrame frame;
            // `frame` is overwritten at each step, so the loop leaves the last one for the checks
            // below.
            for (auto settle = FlatSettle::finishing({.orientation = orientation, .pagePass = pass}); !settle.isOver();)
                ASSERT_TRUE(isSound(frame = flatFrame(settle.step(), kPage, true)));
            EXPECT_EQ(frame.pieces.back().paint, TurnFrame::Paint::Bottom);
            // Each vertex lies at its texture coordinate times the page size, so the page is
            // neither mirrored nor turned.
            for (const auto& [place, source, tint] : frame.pieces.back().triangles)
                EXPECT_THAT(place, IsNear(QPointF(source.x() * 320, source.y() * 460)));
        }
    }
}

TEST(TurnPan, KnowsWhatTheFingerWants)
{
    // The first `x` is the touch down, the others are moves. One point back, 200 to 201, is a
    // tremble and still turns, but four such moves to 204 add up to a change of mind. The step is
    // settled early: {100, 110, 20} stays at -1 although the finger ends up left of its start.
    const struct {
        const char* what;
        bool curls;
        QList<double> xs;
        int step;
        bool holds;
        bool wantsTurn;
    } cases[] = {
        {"towards the spine", true, {300, 290, 200}, 1, true, true},
        {"a tremble", true, {300, 290, 200, 201}, 1, true, true},
        {"slowly back", true, {300, 290, 200, 201, 202, 203, 204}, 1, true, false},
        {"back and on again", true, {300, 290, 200, 250, 240}, 1, true, true},
        {"beyond its start", true, {300, 290, 280, 310}, 1, true, false},
        {"beyond its start and on again", true, {300, 290, 280, 310, 290}, 1, true, true},
        {"away from the spine", true, {100, 110, 20}, -1, false, true},
        {"a leap", true, {300, 290, 285, -100}, 1, false, true},
        {"the left half", false, {20, 30, 33, 100}, -1, true, true},
        {"away from the middle", false, {50, 40}, 1, false, true},
    };
    for (const auto& each : cases) {
        TurnPan pan(each.curls, kPage, {each.xs[0], 200});
        for (const double x : each.xs.mid(1))
            pan.moveTo({x, 200});
        EXPECT_EQ(std::tuple(pan.step(), pan.holdsPage(), pan.wantsTurn()),
                  std::tuple(each.step, each.holds, each.wantsTurn))
            << each.what;
    }
    // A flat page turns about its middle, x = 160, and 240 is just 80 from it. The transposed page
    // is 460 wide and curls about 230, 60 from the finger. An upright page that curls accepts even
    // x = 20.
    EXPECT_TRUE(TurnPan(false, kPage, {240, 0}).isTooNearSpine());
    EXPECT_TRUE(TurnPan(true, kPage.transposed(), {290, 0}).isTooNearSpine());
    EXPECT_FALSE(TurnPan(true, kPage, {20, 0}).isTooNearSpine());
}

TEST(TurnPan, LiftsTheCornerThatTheFingerLeaves)
{
    TurnPan pan(true, kPage, {300, 400});
    pan.moveTo({290, 400});
    pan.moveTo({240, 340});
    EXPECT_EQ(pan.orientation(), BookR2LBottom);
    EXPECT_THAT(pan.controlPoint(), IsNear(QPointF(211.2, 378.4)));
    // One point below the start at y = 400 is enough to change to the top corner; back at 400 the
    // bottom one is lifted again.
    pan.moveTo({240, 401});
    EXPECT_EQ(pan.orientation(), BookR2LTop);
    pan.moveTo({320, 400});
    EXPECT_EQ(pan.controlPoint(), QPointF(320, 460));
}
