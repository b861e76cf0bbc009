/*
 * Builds the picture of a page that a finger curls over, out of textured and tinted polygons.
 * Paper is measured by its depth from the lift line, which is negative where the page still lies
 * flat. It is cut into strips along that depth, and each is bent by `PageCurl`, put in perspective
 * and mirrored back into the view. The layers are added from the bottom up: the next page, the
 * shadow on it, the flat part, the front of the roll and its back. At either end of the turn a
 * single flat picture is enough.
 */
#include "grid/turn/CurlFrame.h"

#include "grid/turn/PageCurl.h"
#include "ui/view/Theme.h"

#include <QLineF>

#include <numbers>

using std::numbers::pi;
using Paint = TurnFrame::Paint;
using Vertex = TurnFrame::Vertex;

namespace {

/// Almost from infinity: the roll must not bulge over the page's edges.
constexpr double kHalfViewAngle = 0.5;
// Farther than a page reaches from the lift line, so a strip up to here ends only at the page's
// own edges.
constexpr double kFar = 1e5;
/// Of a quarter turn round the cylinder, and of a shadow.
constexpr int kSlices = 20;
constexpr int kShadowSlices = 6;

/// The print shines through the back only faintly.
constexpr double kPaperOpacity = 0.87;
constexpr double kCastShadow = 0.66;
constexpr double kDropShadow = 0.27;
/// Where the roll is steepest.
constexpr double kFrontShade = 0.27;
constexpr double kBackShade = 0.17;
/// What is lifted catches the light, which is all that sets it off against dark paper.
constexpr double kSheen = 0.35;
constexpr double kSheenOfDarkPaper = 0.11;

bool isDark(QColor paper)
{
    return paper.lightnessF() < 0.5;
}

/// Black would make tinted paper look dirty.
QColor shadowColorOn(QColor paper)
{
    // Deepens the paper's own tint: a saturation of 0.1 becomes 0.7, and from about 0.15 on it is
    // full. On dark paper the value is 0, hence black.
    return QColor::fromHsvF(paper.hsvHueF(), std::min(1.0f, 7 * paper.hsvSaturationF()), isDark(paper) ? 0 : 0.18f);
}

/// Works in the mirror image in which the corner is the bottom right one.
class CurlPainter {
public:
    // `crest_` and `presence_` are computed from `curl_`, which must stay declared before them. A
    // lift of 12 leaves at most half of the light and shade, and so does a progress of 0.94.
    CurlPainter(const CurlPose& pose, QSizeF page, QColor paper, bool shadows)
        : pose_(pose), page_(page), paper_(paper), umber_(shadowColorOn(paper)), shadows_(shadows),
          curl_(page, mirrored(pose.finger, pose.orientation, page), pose.columnStyle), crest_(pi / 2 * curl_.radius()),
          presence_(std::min({1.0, curl_.lift() / 24, (1 - pose.progress(page)) / 0.12}))
    {
    }

    // Later pieces cover earlier ones, so the order of these calls is the order of the layers.
    // Call it once, as the frame is moved out.
    TurnFrame paint()
    {
        addSlices(Paint::Bottom, {0, kFar}, &CurlPainter::lying);
        if (shadows_)
            addCastShadow();
        addSlices(Paint::Top, {-kFar, 0}, &CurlPainter::lying);
        addFront();
        addBack();
        return std::move(frame_);
    }

private:
    using Depths = std::vector<double>;

    static Depths evenly(double from, double to, int slices)
    {
        Depths depths;
        for (int slice = 0; slice <= slices; ++slice)
            depths.push_back(std::lerp(from, to, double(slice) / slices));
        return depths;
    }

    QPointF inView(QPointF point) const { return mirrored(point, pose_.orientation, page_); }

    Vertex lying(QPointF point) const
    {
        const QPointF place = inView(point);
        return {place, {place.x() / page_.width(), place.y() / page_.height()}};
    }

    Vertex rolled(QPointF point) const
    {
        // Only the place is bent. The source stays where the paper lay flat, so the print travels
        // with the paper.
        return {inView(inPerspective(curl_.placeOf(point), curl_.heightOf(point), page_, kHalfViewAngle)),
                lying(point).source};
    }

    /// The back of one of two columns is the other column of the next picture.
    Vertex overleaf(QPointF point) const
    {
        Vertex vertex = rolled(point);
        // Seen from behind, left and right change places: a source of 0.8 becomes 0.2.
        vertex.source.rx() = 1 - vertex.source.x();
        return vertex;
    }

    void addSlices(Paint paint, const Depths& depths, Vertex (CurlPainter::*vertexAt)(QPointF) const,
                   const std::function<QRgb(double depth)>& tint = {})
    {
        TurnFrame::Piece& piece = frame_.add(paint);
        piece.liesInPlace = vertexAt == &CurlPainter::lying;
        std::vector<Vertex> corners;
        for (size_t slice = 1; slice < depths.size(); ++slice) {
            corners.clear();
            for (const QPointF point : curl_.between(depths[slice - 1], depths[slice])) {
                corners.push_back((this->*vertexAt)(point));
                if (tint)
                    corners.back().tint = tint(curl_.depthOf(point));
            }
            piece.addFan(corners);
        }
    }

    /// Even under the roll, and fading beyond it.
    void addCastShadow()
    {
        const double radius = curl_.radius();
        const double start = 0.7 * radius;
        // With a radius of 20 the shadow is full up to a depth of 14 and gone at 38. Being
        // squared, it is down to a quarter at 26.
        const double end = radius + std::max(0.6 * radius, 18.0);
        Depths depths = evenly(start, end, 2 * kShadowSlices);
        depths.insert(depths.begin(), 0);
        addSlices(Paint::Tint, depths, &CurlPainter::lying, [&](double depth) {
            const double near = std::clamp((end - depth) / (end - start), 0.0, 1.0);
            return withAlpha(umber_, kCastShadow * presence_ * near * near);
        });
    }

    void addFront()
    {
        const Depths depths = evenly(0, crest_, kSlices);
        const QColor light = isDark(paper_) ? Color::white : umber_;
        const double most = isDark(paper_) ? kSheenOfDarkPaper / 2 : shadows_ ? kFrontShade : 0;
        // Nothing at the lift line, half at 45 degrees and full at the crest, so the roll joins
        // the flat part without a seam.
        const auto share = [&](double depth) { return most * presence_ * std::pow(std::sin(curl_.angleAt(depth)), 2); };
        addSmoothEdge(depths, [&](double depth) { return Color::mixed(paper_, light, share(depth)); });
        addSlices(Paint::Top, depths, &CurlPainter::rolled);
        addSlices(Paint::Tint, depths, &CurlPainter::rolled,
                  [&](double depth) { return withAlpha(light, share(depth)); });
    }

    void addBack()
    {
        Depths depths = evenly(crest_, 2 * crest_, kSlices);
        // Past the half turn the flap lies flat, upside down, as far as the page goes.
        depths.push_back(kFar);
        const auto steepness = [this](double depth) { return std::pow(std::sin(curl_.angleAt(depth)), 3); };
        const auto shade = [&](double depth) { return shadows_ ? kBackShade * presence_ * steepness(depth) : 0; };
        const QColor lit = Color::mixed(paper_, Color::white, isDark(paper_) ? kSheenOfDarkPaper : kSheen);
        const auto color = [&](double depth) {
            return Color::mixed(Color::mixed(lit, paper_, 0.6 * steepness(depth)), umber_, shade(depth));
        };

        if (shadows_)
            addDropShadow(depths);
        addSmoothEdge(depths, color);
        // With a single column the back shows this page's own print under paper of opacity 0.87,
        // so 13 percent of it shines through. The shade is already mixed into that paper.
        if (!pose_.columnStyle) {
            addSlices(Paint::Top, depths, &CurlPainter::rolled);
            addSlices(Paint::Tint, depths, &CurlPainter::rolled,
                      [&](double depth) { return withAlpha(color(depth), kPaperOpacity); });
            return;
        }
        // Here the picture is opaque and no paper is laid over it, so the shade needs a layer of
        // its own.
        addSlices(Paint::Bottom, depths, &CurlPainter::overleaf);
        if (shadows_) {
            addSlices(Paint::Tint, depths, &CurlPainter::rolled,
                      [&](double depth) { return withAlpha(umber_, shade(depth)); });
        }
    }

    // ---- Along the edges of what is rolled

    struct EdgePoint {
        QPointF place;
        QPointF outwards;
        double depth;
    };

    /// The outline of the slices, with a point wherever it crosses from one to the next.
    std::vector<std::pair<QPointF, double>> outline(const Depths& depths) const
    {
        // A straight side of the paper is bent once it is rolled, so it needs a point at each
        // strip's border to keep to the strips.
        std::vector<std::pair<QPointF, double>> points;
        const auto add = [&](QPointF point) {
            const QPointF place = rolled(point).place;
            // A point within 0.05 of the last one is dropped, as so short a way gives no steady
            // direction for a normal.
            if (points.empty() || QLineF(place, points.back().first).length() > 0.05)
                points.emplace_back(place, curl_.depthOf(point));
        };
        const PageCurl::Polygon corners = curl_.between(depths.front(), depths.back());
        for (size_t index = 0; index < corners.size(); ++index) {
            const QPointF here = corners[index];
            const QPointF next = corners[(index + 1) % corners.size()];
            const double from = curl_.depthOf(here);
            const double to = curl_.depthOf(next);
            add(here);
            for (size_t step = 0; step < depths.size(); ++step) {
                const double depth = depths[from < to ? step : depths.size() - 1 - step];
                // Holds only strictly between the ends: from 10 to 40, a depth of 20 gives 10 * 20
                // and adds a point a third of the way along. A side of constant depth does not
                // pass, so `to - from` is not zero in the division.
                if ((depth - from) * (to - depth) > 1e-9)
                    add(here + (next - here) * (depth - from) / (to - from));
            }
        }
        return points;
    }

    /// The outline as a closed run of points with their normals. At a corner the normal swings round.
    std::vector<EdgePoint> edge(const Depths& depths) const
    {
        const auto points = outline(depths);
        const size_t count = points.size();
        // Twice the signed area. Its sign tells which way round the points run, which changes with
        // the mirroring, and so on which side the outside lies.
        double area = 0;
        for (size_t index = 0; index < count; ++index) {
            const QPointF here = points[index].first;
            const QPointF next = points[(index + 1) % count].first;
            area += here.x() * next.y() - here.y() * next.x();
        }
        const auto normalAfter = [&](size_t index) {
            const QPointF way = points[(index + 1) % count].first - points[index].first;
            // With y pointing down and a positive area, the top edge runs to the right and its
            // normal points up.
            return std::atan2(way.y(), way.x()) + (area > 0 ? -pi / 2 : pi / 2);
        };

        std::vector<EdgePoint> run;
        // Fewer than three points enclose nothing: the run stays empty, and so does the fringe
        // made from it.
        for (size_t index = 0; count > 2 && index < count; ++index) {
            const double before = normalAfter((index + count - 1) % count);
            const double swing = std::remainder(normalAfter(index) - before, 2 * pi);
            // One step for each full 15 degrees: a swing of 40 makes 2 steps, with normals at 0,
            // 20 and 40 degrees of it. A smaller swing than 15 gets one normal half-way.
            const int steps = int(std::abs(swing) / (pi / 12));
            for (int step = 0; step <= steps; ++step) {
                const double angle = before + swing * (steps ? double(step) / steps : 0.5);
                run.push_back({points[index].first, {std::cos(angle), std::sin(angle)}, points[index].second});
            }
        }
        if (!run.empty())
            run.push_back(run.front());
        return run;
    }

    /// `vertexAt` is asked for each point of the edge, at shares from 0 on the edge to 1 at the fringe's far side.
    void addFringe(const Depths& depths, int rings, const std::function<Vertex(const EdgePoint&, double)>& vertexAt)
    {
        const std::vector<EdgePoint> run = edge(depths);
        TurnFrame::Piece& piece = frame_.add(Paint::Tint);
        for (size_t index = 1; index < run.size(); ++index) {
            for (int ring = 0; ring < rings; ++ring) {
                const double inner = double(ring) / rings;
                const double outer = double(ring + 1) / rings;
                piece.addFan({vertexAt(run[index - 1], inner), vertexAt(run[index], inner), vertexAt(run[index], outer),
                              vertexAt(run[index - 1], outer)});
            }
        }
    }

    /// Triangles have jagged edges; a fringe of one pixel hides that. There is no edge along the lift line.
    void addSmoothEdge(const Depths& depths, const std::function<QColor(double depth)>& color)
    {
        addFringe(depths, 1, [&](const EdgePoint& point, double share) {
            // At the lift line the angle is near 0 and the fringe shrinks to nothing, since the
            // paper goes on there.
            const double width = curl_.angleAt(point.depth) > 0.01 ? 1.2 * Metric::hairline() : 0;
            return Vertex{point.place + point.outwards * width * share, {}, withAlpha(color(point.depth), 1 - share)};
        });
    }

    /// Of the flap, on the page that it hangs over.
    void addDropShadow(const Depths& depths)
    {
        // A radius of 30 gives 20, and from 42 on it stays at 24.
        const double widest = std::clamp(10 + curl_.radius() / 3, 10.0, 24.0);
        addFringe(depths, kShadowSlices, [&](const EdgePoint& point, double share) {
            // Nothing up to the crest, then more as the paper leans over, and 1 where it lies
            // upside down.
            const double overhang = std::max(0.0, -std::cos(curl_.angleAt(point.depth)));
            return Vertex{point.place + point.outwards * widest * overhang * share,
                          {},
                          withAlpha(umber_, kDropShadow * presence_ * overhang * std::pow(1 - share, 2.4))};
        });
    }

    const CurlPose pose_;
    const QSizeF page_;
    const QColor paper_;
    const QColor umber_;
    const bool shadows_;
    const PageCurl curl_;
    /// The depth at which the page stands upright.
    const double crest_;
    /// Light and shade come and go with the turn, so that neither of its ends jumps.
    const double presence_;
    TurnFrame frame_{.fillsView = true};
};

} // namespace

double CurlPose::progress(QSizeF page) const
{
    // Only the horizontal way counts. With the corner at 400 and the landing at -400, a finger at
    // 200 has done a quarter. A finger that has not left the corner, or whose height is not
    // finite, gives exactly 0, on which `curlFrame` relies.
    const double from = cornerOf(orientation, page).x();
    const double share = (finger.x() - from) / (landingOf(orientation, page, columnStyle).x() - from);
    return share > 0 && std::isfinite(finger.y()) ? std::min(share, 1.0) : 0;
}

TurnFrame curlFrame(const CurlPose& pose, QSizeF page, QColor paper, bool shadows)
{
    const double progress = pose.progress(page);
    if (progress > 0 && progress < 1)
        return CurlPainter(pose, page, paper, shadows).paint();
    // Both ends of the turn are flat: this page at 0, the next one at 1.
    TurnFrame flat{.fillsView = true};
    flat.add(progress == 0 ? Paint::Top : Paint::Bottom)
        .addFan({{{0, 0}, {0, 0}},
                 {{page.width(), 0}, {1, 0}},
                 {{page.width(), page.height()}, {1, 1}},
                 {{0, page.height()}, {0, 1}}});
    return flat;
}
