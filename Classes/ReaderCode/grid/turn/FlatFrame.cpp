/*
 * Builds the drawing of a flat turn from a single angle. flatFrame() derives the angles of the
 * sheets from that of the leading one, sorts them into a rising and a falling pile, and has
 * addSheet() cut them into pieces from the back to the front. lag() reads the same table of gaps,
 * so that progress and drawing agree.
 */
#include "grid/turn/FlatFrame.h"

#include "ui/view/Theme.h"

#include <numeric>

using Paint = TurnFrame::Paint;
using Vertex = TurnFrame::Vertex;

namespace {

constexpr double kHalfViewAngle = 15;
/// Triangles know no perspective, so a sheet is cut into strips that are too narrow to show it.
constexpr int kStrips = 24;
constexpr double kSheetShade = 0.05;
/// More towards the fold, which also tells one sheet from the next.
constexpr double kFoldShade = 0.14;

/// Degrees between one sheet and the next.
const std::vector<float>& gapsFor(int pagePass)
{
    // A turn that passes n pages, from 2 up, has n gaps and so n + 1 sheets; with 1 there is no
    // gap and one sheet. A row adds up to the lag, such as 40 + 40 = 80 degrees for 2 pages.
    static const std::vector<float> gaps[FlatPose::kMostPagesPassed] = {{},
                                                                        {40, 40},
                                                                        {30, 30, 30},
                                                                        {30, 20, 20, 30},
                                                                        {20, 15, 15, 15, 40},
                                                                        {20, 15, 15, 15, 15, 30},
                                                                        {20, 15, 15, 15, 15, 15, 30}};
    // A count below 1 is read as 1, since setPagePass() limits it at the top alone.
    return gaps[std::clamp(pagePass, 1, FlatPose::kMostPagesPassed) - 1];
}

struct Sheet {
    double angle;
    Paint paint;
    double shade = 0;
};

/// A point of the page: `out` goes from the fold (0) to the edge of the half that swings (1), `along` along the fold.
QPointF shareAt(FlipDirection direction, double out, double along)
{
    switch (direction) {
    case FlipDirection::L2R: return {0.5 - out / 2, along};
    case FlipDirection::U2D: return {along, 0.5 - out / 2};
    case FlipDirection::D2U: return {along, 0.5 + out / 2};
    default: return {0.5 + out / 2, along};
    }
}

void addSheet(TurnFrame& frame, const Sheet& sheet, FlipDirection direction, QSizeF page)
{
    const bool sideways = direction == FlipDirection::L2R || direction == FlipDirection::R2L;
    const double length = (sideways ? page.width() : page.height()) / 2;
    const double angle = qDegreesToRadians(sheet.angle);
    // Before perspective, the outer edge of a page 400 wide at 60 degrees lies 100 from the fold
    // and 173 high. Past 90 degrees the cosine is negative and puts the sheet on the other half;
    // the picture is then read from that half too, as the back of the sheet shows.
    const auto vertexAt = [&](double out, double along) {
        const QPointF share = shareAt(direction, out * std::cos(angle), along);
        return Vertex{inPerspective({share.x() * page.width(), share.y() * page.height()},
                                    out * length * std::sin(angle), page, kHalfViewAngle),
                      shareAt(direction, sheet.angle < 90 ? out : -out, along),
                      withAlpha(Color::black, sheet.shade + kFoldShade * (1 - out) * std::sin(angle))};
    };
    const auto addStrips = [&](Paint paint, int strips) {
        TurnFrame::Piece& piece = frame.add(paint);
        for (int strip = 0; strip < strips; ++strip) {
            const double inner = double(strip) / strips;
            const double outer = double(strip + 1) / strips;
            for (const double along : {0.0, 0.25, 0.5, 0.75}) {
                piece.addFan({vertexAt(inner, along), vertexAt(outer, along), vertexAt(outer, along + 0.25),
                              vertexAt(inner, along + 0.25)});
            }
        }
    };
    // A sheet that lies flat has no depth to distort, so one strip will do. The exact comparison
    // works because clamping yields precisely these angles.
    addStrips(sheet.paint, sheet.angle == 0 || sheet.angle == 180 ? 1 : kStrips);
    // With the leading sheet at 45 degrees, the uncovered page has a shade of 0.5 and the covered
    // one -0.5; at 0 or below no tint is laid.
    if (sheet.shade > 0)
        addStrips(Paint::Tint, 1);
}

} // namespace

float FlatPose::lag() const
{
    const std::vector<float>& gaps = gapsFor(pagePass);
    return std::accumulate(gaps.begin(), gaps.end(), 0.0f);
}

// With 2 pages passed and a rota of 100, the sheets stand at 100, 60 and 20 degrees. The drawing
// order is the uncovered page, 20, 60, the covered page, 100.
TurnFrame flatFrame(const FlatPose& pose, QSizeF page, bool shadows)
{
    const std::vector<float>& gaps = gapsFor(pose.pagePass);
    // A sheet that has not started yet comes in with a negative angle and lies at 0; one that is
    // done waits at rotaMax.
    const auto stopped = [&](float angle) { return double(std::clamp(angle, 0.0f, pose.rotaMax)); };
    const double leading = stopped(pose.rota);

    // In the order in which they lie: under the first, the page that is uncovered; under the last, the covered one.
    std::vector<Sheet> rising{{0, Paint::Bottom, shadows ? 1 - leading / 90 : 0}};
    std::vector<Sheet> falling;
    // Past 180 the leading sheet has swung through the plane, and the covered half is left out.
    if (leading <= 180)
        falling.push_back({180, Paint::Top, shadows ? leading / 90 - 1 : 0});
    float rota = pose.rota;
    for (size_t index = 0; index <= gaps.size(); ++index) {
        const double angle = stopped(rota);
        const double shade = shadows && angle != 0 && angle != 180 ? kSheetShade : 0;
        if (angle < 90)
            rising.insert(rising.begin() + 1, {angle, index == 0 ? Paint::Top : Paint::Middle, shade});
        else
            falling.push_back({angle, index == gaps.size() ? Paint::Bottom : Paint::Middle, shade});
        if (index < gaps.size())
            rota -= gaps[index];
    }

    TurnFrame frame;
    for (const auto* sheets : {&rising, &falling}) {
        for (const Sheet& sheet : *sheets)
            addSheet(frame, sheet, directionOf(pose.orientation), page);
    }
    return frame;
}
