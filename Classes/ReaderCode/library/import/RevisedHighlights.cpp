#include "books/import/RevisedHighlights.h"

#include "books/model/BookPosition.h"
#include "books/page/BlockWriter.h"

#include <QMap>

namespace {

/// The letters that are remembered on each side.
constexpr qsizetype kNeighbours = 24;
/// Fewer letters than these could stand anywhere in a book.
constexpr qsizetype kLeastEvidence = 20;

struct FormerText {
    struct Span {
        qsizetype from;
        qsizetype to;
        QString style;
    };

    QString letters;
    /// By the tag of the highlight.
    QMap<QString, Span> spans;

    void read(MarkupNode node)
    {
        const qsizetype from = letters.size();
        letters += QString::fromUtf8(node.content()).simplified().remove(' ');
        for (MarkupNode child = node.firstChild(); child; child = child.nextSibling())
            read(child);

        QString tag = node.attribute(node.hasAttribute("data-highlight") ? "data-highlight" : "id");
        if (!tag.startsWith(BookMemo::kHighlightPrefix) || letters.size() == from)
            return;
        tag.replace("%20", " ");
        spans[tag] = spans.value(tag, {.from = from, .style = node.attribute("style")});
        spans[tag].to = letters.size();
    }
};

/// The text of a page that was written by us, where "<", ">" and "&" never mean themselves.
struct PageText {
    struct Source {
        qsizetype from;
        qsizetype to;
        /// Where the text between two tags, which it belongs to, begins and ends.
        qsizetype runFrom;
        qsizetype runTo;
        bool isInLink;
    };

    QString letters;
    /// One for each letter.
    QList<Source> sources;

    explicit PageText(QStringView page)
    {
        int links = 0;
        for (qsizetype tag = page.indexOf(u"<body"); tag >= 0;) {
            const QStringView rest = page.sliced(tag);
            links += int(rest.startsWith(u"<a ") || rest.startsWith(u"<a>")) - int(rest.startsWith(u"</a>"));
            const qsizetype text = page.indexOf('>', tag) + 1;
            tag = text > 0 ? page.indexOf('<', text) : -1;
            if (tag > text)
                readRun(page, text, tag, links > 0);
        }
    }

    void readRun(QStringView page, qsizetype from, qsizetype to, bool isInLink)
    {
        static const QHash<QStringView, QChar> entities{{u"&amp;", '&'}, {u"&lt;", '<'}, {u"&gt;", '>'}};
        for (qsizetype at = from, next = from; at < to; at = next) {
            next = page[at] == '&' ? std::clamp(page.indexOf(';', at) + 1, at + 1, to) : at + 1;
            const QChar letter = page[at] == '&' ? entities.value(page.sliced(at, next - at), ' ') : page[at];
            if (!letter.isSpace()) {
                letters += letter;
                sources.append({at, next, from, to, isInLink});
            }
        }
    }
};

qsizetype commonStart(QStringView one, QStringView other)
{
    return std::ranges::mismatch(one, other).in1 - one.begin();
}

qsizetype commonEnd(QStringView one, QStringView other)
{
    return std::mismatch(one.rbegin(), one.rend(), other.rbegin(), other.rend()).first - one.rbegin();
}

/// As the reader's script makes them: the first piece has the id, and links do not nest.
std::pair<QString, QString> tagsOfPiece(const QString& tag, const QString& style, bool isFirst, bool isInLink)
{
    QByteArray start = isInLink ? "<mark" : "<a";
    if (isFirst)
        BlockWriter::appendAttribute(start, "id", tag);
    if (!isInLink)
        BlockWriter::appendAttribute(start, "href", tag);
    BlockWriter::appendAttribute(start, "data-highlight", tag);
    BlockWriter::appendAttribute(start, "style", style);
    return {QString::fromUtf8(start + '>'), isInLink ? "</mark>" : "</a>"};
}

} // namespace

void RevisedHighlights::add(MarkupNode block)
{
    FormerText text;
    text.read(block);
    for (const auto& [tag, span] : text.spans.asKeyValueRange()) {
        const qsizetype lead = std::min(span.from, kNeighbours);
        highlights_.push_back({.tag = tag,
                               .style = span.style,
                               .before = text.letters.sliced(span.from - lead, lead),
                               .passage = text.letters.sliced(span.from, span.to - span.from),
                               .after = text.letters.mid(span.to, kNeighbours)});
    }
}

RevisedHighlights::Place RevisedHighlights::Highlight::bestPlaceIn(const QString& letters) const
{
    const QStringView text(letters);
    Place best;
    const auto consider = [&](const Place& place) {
        if (place.evidence > best.evidence && place.evidence >= std::min(kLeastEvidence, fullEvidence()))
            best = place;
    };
    for (qsizetype from = text.indexOf(passage); from >= 0; from = text.indexOf(passage, from + 1)) {
        const qsizetype to = from + passage.size();
        consider(
            {from, to, commonEnd(before, text.first(from)) + passage.size() + commonStart(after, text.sliced(to))});
    }
    if (before.isEmpty() || after.isEmpty())
        return best;
    for (qsizetype lead = text.indexOf(before); lead >= 0; lead = text.indexOf(before, lead + 1)) {
        const qsizetype from = lead + before.size();
        const qsizetype length = text.mid(from, 2 * passage.size() + kNeighbours + after.size()).indexOf(after);
        if (length > 0)
            consider({from, from + length, before.size() + after.size()});
    }
    return best;
}

void RevisedHighlights::search(const QString& sectionId, const QString& page)
{
    const PageText text(page);
    for (Highlight& highlight : highlights_) {
        if (const Place place = highlight.bestPlaceIn(text.letters); place.evidence > highlight.place.evidence) {
            highlight.sectionId = sectionId;
            highlight.place = place;
        }
    }
}

bool RevisedHighlights::isSearching() const
{
    return std::ranges::any_of(highlights_,
                               [](const Highlight& one) { return one.place.evidence < one.fullEvidence(); });
}

QStringList RevisedHighlights::sections() const
{
    QStringList ids;
    for (const Highlight& highlight : highlights_) {
        if (highlight.place.evidence > 0 && !ids.contains(highlight.sectionId))
            ids.append(highlight.sectionId);
    }
    return ids;
}

QStringList RevisedHighlights::mark(const QString& sectionId, QString& page) const
{
    const PageText text(page);
    std::vector<const Highlight*> owners(text.letters.size());
    for (const Highlight& highlight : highlights_) {
        if (highlight.sectionId == sectionId)
            std::fill(owners.begin() + highlight.place.from, owners.begin() + highlight.place.to, &highlight);
    }

    QStringList tags;
    QString marked;
    qsizetype copied = 0;
    for (qsizetype first = 0, end = 0; first < std::ssize(owners); first = end) {
        const Highlight* const owner = owners[first];
        const PageText::Source& head = text.sources[first];
        while (end < std::ssize(owners) && owners[end] == owner && text.sources[end].runFrom == head.runFrom)
            ++end;
        if (!owner)
            continue;
        // The blanks between two pieces belong to the highlight.
        const qsizetype from = first > 0 && owners[first - 1] == owner ? head.runFrom : head.from;
        const qsizetype to = end < std::ssize(owners) && owners[end] == owner ? head.runTo : text.sources[end - 1].to;
        const bool isFirst = !tags.contains(owner->tag);
        const auto [open, close] = tagsOfPiece(owner->tag, owner->style, isFirst, head.isInLink);
        marked += page.sliced(copied, from - copied) + open + page.sliced(from, to - from) + close;
        copied = to;
        if (isFirst)
            tags.append(owner->tag);
    }
    page = marked + page.sliced(copied);
    return tags;
}
