#include "reader/section/SectionReport.h"

#include <QJsonArray>

namespace {

/// The sign of a footnote is smaller than any finger.
constexpr QMarginsF kFootnoteReach(10, 10, 10, 10);

} // namespace

QList<SectionLink> SectionLink::listFrom(const QJsonValue& links)
{
    static const QHash<QString, Kind> kinds{
        {"highlight", Kind::Highlight}, {"footnote", Kind::Footnote}, {"web", Kind::Web},
        {"picture", Kind::Picture},     {"readOn", Kind::ReadOn},     {"download", Kind::Download},
        {"inside", Kind::Inside}};
    QList<SectionLink> list;
    for (const QJsonValue link : links.toArray()) {
        list.append({kinds.value(link["kind"].toString()), link["value"].toString(), link["title"].toString(),
                     SectionReport::rectsFrom(link["rects"])});
    }
    return list;
}

SectionReport SectionReport::from(const QJsonValue& measured, const QStringList& ids)
{
    SectionReport report{.pages = std::max(1, measured["pages"].toInt()),
                         .links = SectionLink::listFrom(measured["links"])};
    for (qsizetype index = 0; index < ids.size(); ++index)
        report.pageOfId.insert(ids[index], std::clamp(measured["starts"][index].toInt(), 0, report.pages - 1));
    return report;
}

QList<QRectF> SectionReport::rectsFrom(const QJsonValue& rects)
{
    QList<QRectF> list;
    for (const QJsonValue rect : rects.toArray())
        list.append({rect[0].toDouble(), rect[1].toDouble(), rect[2].toDouble(), rect[3].toDouble()});
    return list;
}

const SectionLink* SectionReport::linkAt(QPointF point) const
{
    const SectionLink* found = nullptr;
    for (const SectionLink& link : links) {
        const QMarginsF reach = link.kind == SectionLink::Kind::Footnote ? kFootnoteReach : QMarginsF();
        const bool hit = std::ranges::any_of(link.rects, [&](QRectF rect) { return (rect + reach).contains(point); });
        // A picture that is a link is the link, if that leads anywhere.
        if (hit && !(found && found->kind != SectionLink::Kind::Inside && link.kind == SectionLink::Kind::Picture))
            found = &link;
    }
    return found;
}

QList<QRectF> SectionReport::rectsOfHighlight(const QString& tag) const
{
    QList<QRectF> rects;
    for (const SectionLink& link : links) {
        if (link.kind == SectionLink::Kind::Highlight && link.value == tag)
            rects += link.rects;
    }
    return rects;
}
