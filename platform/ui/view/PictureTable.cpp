/*
 * Reads a tab-separated table once into a map from names to pictures, and draws each picture by
 * interpreting the steps of its row. A picture keeps its steps as text, which is split and carried
 * out anew at each drawing. Steps run from left to right over shared state: some change the
 * rectangle, the corners or the figure, others paint with what has been set so far, so their order
 * matters. A lookup tries the whole name first, then the name without its ending, which selects a
 * disabled or pressed variant.
 */
#include "ui/view/PictureTable.h"

#include "core/Paths.h"
#include "ui/controls/Spinner.h"
#include "ui/view/Backdrop.h"
#include "ui/view/TextBlock.h"

#include <QFile>
#include <QPainter>
#include <QSvgRenderer>

namespace {

/// A name of the colour table or six hexadecimal digits, and perhaps a percentage.
QColor parseColor(const QStringList& words)
{
    static const QHash<QString, QColor> named{
        {"accent", Color::accent},       {"bar", Color::bar},           {"black", Color::black},
        {"card", Color::card},           {"danger", Color::danger},     {"gold", Color::gold},
        {"idle", Color::idle},           {"page", Color::page},         {"secondary", Color::secondary},
        {"separator", Color::separator}, {"softBlue", Color::softBlue}, {"text", Color::text},
        {"white", Color::white}};
    const QString name = words.value(0);
    const QColor color = named.contains(name) ? named[name] : QColor('#' + name);
    // "black 30%" gives black at opacity 0.3; without a percentage the colour stays as it is.
    return words.value(1).endsWith('%') ? Color::withOpacity(color, words[1].chopped(1).toDouble() / 100) : color;
}

/// Carries out the steps of one row, back to front.
class Drawing {
public:
    Drawing(QPainter& painter, const QRectF& rect, QColor tint, const QStringList& steps)
        : painter_(painter), rect_(rect), tint_(tint), steps_(steps)
    {
        // The shadow must fit into the picture too.
        if (steps.contains("shadow")) {
            // Looked up before any step runs, so "shadow" works at any place in the row. A picture
            // of 60 by 60 leaves 52 by 52 for the steps.
            shape_.shadow = Shadows::roundButton;
            rect_ -= QMarginsF(4, 4, 4, 4);
        }
    }

    void draw()
    {
        // The first word of a step is its verb, the rest are its arguments. What takeShape() does
        // not know goes to paint().
        for (const QString& step : steps_) {
            QStringList words = step.split(' ');
            const QString verb = words.takeFirst();
            if (!takeShape(verb, words))
                paint(verb, words);
        }
    }

private:
    bool takeShape(const QString& verb, const QStringList& words)
    {
        static const QHash<QString, int> sides{{"left", TopLeftCorner | BottomLeftCorner},
                                               {"right", TopRightCorner | BottomRightCorner},
                                               {"top", TopCorners},
                                               {"bottom", BottomCorners}};
        if (verb == "band") {
            // Centres a strip of the given height: 40 in a rectangle 100 high takes 30 off the top
            // and the bottom.
            const double margin = (rect_.height() - words[0].toDouble()) / 2;
            rect_ -= QMarginsF(0, margin, 0, margin);
        } else if (verb == "inset") {
            // In the order left, top, right, bottom.
            rect_ -= QMarginsF(words[0].toDouble(), words[1].toDouble(), words[2].toDouble(), words[3].toDouble());
        } else if (verb == "rounded" || verb == "pill") {
            // A pill takes its radius from the present height, so a band or an inset must come
            // before it.
            shape_.radius = verb == "pill" ? rect_.height() / 2 : words[0].toDouble();
            // The last word may name a side: "rounded 8 top" rounds the top corners. In "rounded
            // 8" it is the number, which is no side, so all corners are rounded.
            shape_.corners = sides.value(words.value(words.size() - 1), AllCorners);
        } else if (verb == "triangle" && words[0] == "up") {
            figure_.addPolygon(
                QList{rect_.bottomLeft(), rect_.bottomRight(), QPointF(rect_.center().x(), rect_.top())});
        } else if (verb == "triangle") {
            // Any word but "up" and "down" puts the tip at the bottom left, which fills the top
            // left half of the rectangle.
            const QPointF tip = words[0] == "down" ? QPointF(rect_.center().x(), rect_.bottom()) : rect_.bottomLeft();
            figure_.addPolygon(QList{rect_.topLeft(), rect_.topRight(), tip});
        } else if (verb == "ring") {
            stroke([&](QPainterPath& path) { path.addEllipse(rect_ - QMarginsF(2.5, 2.5, 2.5, 2.5)); }, 1.4);
        } else if (verb == "slash") {
            // Rises from left to right: in a square of 30 the line runs from (10, 25) to (20, 5).
            const QPointF half(rect_.width() / 6, -rect_.height() / 3);
            stroke([&](QPainterPath& path) { path.addPolygon(QList{rect_.center() - half, rect_.center() + half}); },
                   1);
        } else if (verb == "brackets") {
            stroke([this](QPainterPath& path) { traceBrackets(path); }, 2.5);
        } else {
            // The constructor has dealt with the shadow already; here it only has to count as
            // known.
            return verb == "shadow";
        }
        return true;
    }

    /// Four corners, and a tick above and below the centre.
    void traceBrackets(QPainterPath& path) const
    {
        // Half the line's width of 2.5, so that its outer edge meets the rectangle's.
        const QRectF box = rect_ - QMarginsF(1.25, 1.25, 1.25, 1.25);
        // The signs turn the arms inwards: down from the top edge and up from the bottom one, and
        // likewise from left and right.
        for (const auto& [y, down] : {std::pair(box.top(), 1), std::pair(box.bottom(), -1)}) {
            for (const auto& [x, right] : {std::pair(box.left(), 1), std::pair(box.right(), -1)})
                path.addPolygon(QList<QPointF>{{x, y + 14 * down}, {x, y}, {x + 14 * right, y}});
            path.addPolygon(QList<QPointF>{{box.center().x(), y}, {box.center().x(), y + 8 * down}});
        }
    }

    void stroke(const std::function<void(QPainterPath&)>& trace, double width)
    {
        QPainterPath line;
        trace(line);
        // Turns the line into an outline that "fill" can paint. It replaces an earlier figure,
        // whereas triangles add to it. The pen's colour has no effect.
        figure_ = QPainterPathStroker(QPen(Color::black, width)).createStroke(line);
    }

    void paint(const QString& verb, const QStringList& words)
    {
        // Without a figure, "fill" paints the ground with its corners and shadow, and ignores the
        // tint. Once there is a figure, it paints that instead, in the tint if there is one.
        if (verb == "fill" && figure_.isEmpty()) {
            Backdrop filled = shape_;
            filled.fill = parseColor(words);
            filled.draw(painter_, rect_);
        } else if (verb == "fill") {
            painter_.fillPath(figure_, ink(words));
        } else if (verb == "hairline") {
            hairline(words);
        } else if (verb == "gradient") {
            // One colour with two opacities: "gradient black 0% 50%" runs from clear at the top to
            // half black at the bottom. Rounded corners are not followed.
            QLinearGradient gradient(rect_.topLeft(), rect_.bottomLeft());
            gradient.setColorAt(0, parseColor({words[0], words[1]}));
            gradient.setColorAt(1, parseColor({words[0], words[2]}));
            painter_.fillRect(rect_, gradient);
        } else if (verb == "glyph" || verb == "icon") {
            icon(verb == "glyph", words);
        } else if (verb == "write") {
            write(words);
        } else if (verb == "dots") {
            const QRectF ring(rect_.center() - QPointF(10, 10), QSizeF(20, 20));
            // The row counts from one, the argument from zero: "dots 1" passes 0.
            Spinner::drawRing(painter_, ring, words[0].toInt() - 1, Color::accent, Color::track);
        } else if (verb == "lines") {
            // Bars 10 high, one every 30, with 40 left free above and below: a height of 200 has
            // them at 40, 70, 100 and 130.
            for (double top = rect_.top() + 40; top < rect_.bottom() - 40; top += 30)
                painter_.fillRect(QRectF(rect_.left() + 20, top, rect_.width() - 40, 10), ink(words));
        } else if (verb == "pin") {
            pin(words[0]);
        } else if (verb == "drawing") {
            QSvgRenderer(Paths::resources(words[0])).render(&painter_, rect_);
        } else {
            qWarning() << "A picture has the unknown step" << verb;
        }
    }

    void hairline(const QStringList& words)
    {
        const double thin = Metric::hairline();
        // After "top" or "bottom" the colour starts at the second word. Otherwise it starts at the
        // first, and the line runs round the whole shape.
        if (words[0] == "top" || words[0] == "bottom") {
            const double top = words[0] == "top" ? rect_.top() : rect_.bottom() - thin;
            painter_.fillRect(QRectF(rect_.left(), top, rect_.width(), thin), parseColor(words.mid(1)));
        } else {
            Backdrop{
                .radius = shape_.radius, .corners = shape_.corners, .border = parseColor(words), .borderWidth = thin}
                .draw(painter_, rect_);
        }
    }

    void icon(bool alone, const QStringList& words)
    {
        // A caption is noticed here only if it is the row's last step.
        const bool captioned = steps_.constLast().startsWith("write");
        const double shorter = std::min(rect_.width(), rect_.height());
        // With a shorter side of 60, a glyph takes 60 and an icon 36. Above a caption the icon
        // takes 30, and its centre moves up by 6.
        const double side = alone ? shorter : shorter * (captioned ? 0.5 : 0.6);
        QRectF place(0, 0, side, side);
        place.moveCenter(rect_.center() - QPointF(0, captioned ? shorter * 0.1 : 0));
        Picture::icon(words[0], side, ink(words.mid(1))).draw(painter_, place);
        hasIcon_ = true;
    }

    /// A drop that stands on its tip, with a square drawing cut round in its head.
    void pin(const QString& file)
    {
        // The head is a circle as wide as the rectangle, less 1 on either side; the height left
        // below it makes the tip.
        const QRectF head(rect_.topLeft() + QPointF(1, 1), QSizeF(rect_.width() - 2, rect_.width() - 2));
        QPainterPath drop({head.center().x(), rect_.bottom() - 0.5});
        // Angles run anticlockwise from the right. The arc goes from -32 over the top to 212
        // degrees, two points level with each other, and the path joins both to the tip.
        drop.arcTo(head, -32, 244);
        drop.closeSubpath();
        painter_.setPen(QPen(tint_.isValid() ? tint_ : Color::idle, 0.75));
        painter_.setBrush(ink({"white"}));
        painter_.drawPath(drop);

        // As a brush, because a clip has jagged edges.
        constexpr int kPixels = 64;
        const QRectF face = head - QMarginsF(3, 3, 3, 3);
        QImage drawing(kPixels, kPixels, QImage::Format_ARGB32_Premultiplied);
        drawing.fill(Color::white);
        {
            QPainter painter(&drawing);
            QSvgRenderer(Paths::resources(file)).render(&painter);
        }
        QBrush brush(drawing);
        // Maps the 64 pixels onto the face: the scaling applies first, then the shift. Without it
        // the brush would start at the painter's origin and repeat at its own size.
        brush.setTransform(
            QTransform::fromTranslate(face.left(), face.top()).scale(face.width() / kPixels, face.height() / kPixels));
        painter_.setPen(QPen(Color::withOpacity(Color::black, 0.15), 0.5));
        painter_.setBrush(brush);
        painter_.drawEllipse(face);
    }

    void write(const QStringList& words)
    {
        // Below an icon, the text gets the strip from 65 to 95 percent of the height: in 60
        // points, 18 from 39 down, which selects the smallest style. The icon's step must
        // therefore come first.
        const QRectF place = hasIcon_ ? rect_.adjusted(0, rect_.height() * 0.65, 0, -rect_.height() * 0.05) : rect_;
        const TextStyle style = place.height() >= 36 ? Type::row : place.height() >= 26 ? Type::detail : Type::tag;
        TextBlock(words[0], style).draw(painter_, place, ink(words.mid(1)), Qt::AlignCenter);
    }

    /// A tint colours the marks of a picture, not the ground behind them.
    QColor ink(const QStringList& words) const { return tint_.isValid() ? tint_ : parseColor(words); }

    QPainter& painter_;
    QRectF rect_;
    QColor tint_;
    // A reference, so the list must outlive the drawing. The temporary list that the table passes
    // lasts until draw() has returned.
    const QStringList& steps_;
    Backdrop shape_;
    QPainterPath figure_;
    bool hasIcon_ = false;
};

} // namespace

PictureTable::PictureTable()
{
    QFile file(Paths::resources("pictures.tsv"));
    if (!file.open(QIODevice::ReadOnly))
        qWarning() << "The table of pictures is missing:" << file.fileName();
    for (const QString& line : QString::fromUtf8(file.readAll()).split('\n')) {
        const QStringList fields = line.split('\t');
        // Comments and rows without exactly four fields, such as empty lines, are passed over
        // silently.
        if (line.startsWith('#') || fields.size() != 4)
            continue;
        // The fields are name, width, height and steps. A later row with the same name replaces
        // the earlier one.
        pictures_.insert(fields[0], Picture({fields[1].toDouble(), fields[2].toDouble()},
                                            [steps = fields[3]](QPainter& painter, const QRectF& rect, QColor tint) {
                                                Drawing(painter, rect, tint, steps.split(", ")).draw();
                                            }));
    }
}

const PictureTable& PictureTable::shared()
{
    static const PictureTable table;
    return table;
}

Picture PictureTable::picture(const QString& name) const
{
    // The report is made here and not in find(), so that has() can ask without causing one.
    const Picture found = find(name);
    if (found.isNull())
        onMissing(name);
    return found;
}

Picture PictureTable::find(const QString& name) const
{
    const QString bare = name.endsWith(".png") ? name.chopped(4) : name;
    // The whole name goes first, so a row of its own wins over a variant derived from another row.
    if (const auto found = pictures_.constFind(bare); found != pictures_.cend())
        return *found;

    // "play_pressed" is cut into "play" and "pressed". Without an underscore the cut is -1 and
    // left() returns the whole name, which has just failed and fails again.
    const qsizetype cut = bare.lastIndexOf('_');
    const QString ending = bare.mid(cut + 1);
    if (const auto found = pictures_.constFind(bare.left(cut)); found != pictures_.cend()) {
        if (ending == "normal")
            return *found;
        if (ending == "disable")
            return found->disabled();
        if (ending.startsWith("press") || ending == "highlight")
            return found->pressed();
    }
    // An unknown ending gives a null picture, even if the name before it is in the table.
    return {};
}

QStringList PictureTable::names() const
{
    QStringList names = pictures_.keys();
    // A hash has no order of its own.
    names.sort(Qt::CaseInsensitive);
    return names;
}
