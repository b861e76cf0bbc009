#include "books/import/PageCutter.h"

#include "books/markup/Markup.h"

#include <QHash>
#include <QUrl>

#include <unordered_set>

namespace {

using Names = std::unordered_set<std::string_view>;
using PageCutter::Piece;

/// From which weight on a piece may end: before a heading, between any two blocks, and wherever it can.
constexpr qsizetype kBeforeHeading = 30'000;
constexpr qsizetype kBetweenBlocks = 42'000;
constexpr qsizetype kAnywhere = 64'000;
/// What an element costs to lay out, in bytes of text.
constexpr qsizetype kElementWeight = 30;
/// Less text than this is not worth a piece.
constexpr qsizetype kShortestRest = 3'000;
/// The reader shows no longer one in a bubble.
constexpr qsizetype kLongestNote = 6'000;

const Names kHeadings{"h1", "h2", "h3", "h4", "h5", "h6"};
const Names kBlocks{"p",  "div", "section", "article", "aside", "blockquote", "pre",    "ul", "ol",
                    "li", "dl",  "dd",      "table",   "tr",    "figure",     "center", "br", "hr"};
/// Going on in the next piece, they would get a second bullet, a wrong number or a wrong column.
const Names kBetterWhole{"ol", "li", "tr", "figure"};
const Names kAlwaysWhole{"svg", "math"};
const Names kNotes{"p", "li", "dd", "aside", "div"};
/// The styles go into the head of every piece.
const Names kLeftOut{"script", "style", "link", "title", "meta"};

QByteArray escaped(std::string_view text)
{
    return QByteArray(text.data(), text.size()).replace('&', "&amp;").replace('<', "&lt;");
}

/// Without its closing bracket.
QByteArray startTag(MarkupNode element)
{
    QByteArray tag = QByteArray("<").append(element.name());
    for (const auto& [name, value] : element.attributes())
        tag.append(' ').append(name).append("=\"").append(escaped(value).replace('"', "&quot;")).append('"');
    return tag;
}

QByteArray endTag(MarkupNode element)
{
    return QByteArray("</").append(element.name()).append('>');
}

QByteArray headOf(MarkupNode page)
{
    QByteArray head = "<head>";
    for (const MarkupNode link : page.descendants("link"))
        head += startTag(link) + '>';
    for (const MarkupNode style : page.descendants("style"))
        head += startTag(style) + '>' + style.text().toUtf8() + "</style>";
    return head + "</head>";
}

QStringList anchorsOf(MarkupNode element)
{
    QStringList names{element.attribute("id"), element.name() == "a" ? element.attribute("name") : QString()};
    names.removeAll(QString());
    return names;
}

/// Counts no further than to just beyond `limit`.
qsizetype textLength(MarkupNode node, qsizetype limit = std::numeric_limits<qsizetype>::max())
{
    qsizetype length = node.content().size();
    for (MarkupNode child = node.firstChild(); child && length <= limit; child = child.nextSibling())
        length += kLeftOut.contains(child.name()) ? 0 : textLength(child, limit - length);
    return length;
}

/// The end of a line, a sentence or a word not far behind `from`; failing these, of a character.
std::size_t breakInText(std::string_view text, std::size_t from)
{
    for (const std::string_view sign : {"\n", "。", ". ", " "}) {
        if (const std::size_t at = text.substr(from, kShortestRest).find(sign); at != text.npos)
            return from + at + sign.size();
    }
    while (from < text.size() && (text[from] & 0xC0) == 0x80)
        ++from;
    return from;
}

class Cutter {
public:
    Cutter(MarkupNode root, const QSet<QString>& anchors)
        : wanted_(anchors), opening_(startTag(root) + '>' + headOf(root) + startTag(root.child("body")) + '>'),
          textLeft_(textLength(root))
    {
        beginPiece();
        writeChildren(root);
        addNotes();
    }

    std::vector<Piece> pieces;

private:
    /// What was written last.
    enum class Place { BeforeText, InText, BehindBlock };
    struct Target {
        std::size_t piece;
        MarkupNode block;
    };

    QByteArray& html() { return pieces.back().html; }
    bool isInside(const Names& names) const
    {
        return std::ranges::any_of(open_, [&](MarkupNode element) { return names.contains(element.name()); });
    }

    void beginPiece()
    {
        pieces.push_back({opening_});
        linked_.emplace_back();
        for (const MarkupNode element : open_)
            html() += startTag(element) + '>';
        weight_ = 0;
        hasText_ = false;
    }

    void cut()
    {
        for (auto element = open_.rbegin(); element != open_.rend(); ++element)
            html() += endTag(*element);
        beginPiece();
    }

    bool mayCut() const { return textLeft_ >= kShortestRest && !isInside(kAlwaysWhole); }

    bool beginsPart(MarkupNode node) const
    {
        while (node && !node.isElement() && isBlank(node.content()))
            node = node.nextSibling();
        const auto isWanted = [this](const QString& anchor) { return wanted_.contains(anchor); };
        return node.isElement() && (kHeadings.contains(node.name()) || std::ranges::any_of(anchorsOf(node), isWanted) ||
                                    beginsPart(node.firstChild()));
    }

    bool shouldCutBefore(MarkupNode node) const
    {
        if (place_ != Place::BehindBlock || weight_ < kBeforeHeading || !mayCut())
            return false;
        return weight_ >= kAnywhere || (!isInside(kBetterWhole) && (weight_ >= kBetweenBlocks || beginsPart(node)));
    }

    void writeChildren(MarkupNode parent)
    {
        for (MarkupNode node = parent.firstChild(); node; node = node.nextSibling()) {
            if (kLeftOut.contains(node.name()))
                continue;
            if ((node.isElement() || !isBlank(node.content())) && shouldCutBefore(node))
                cut();
            if (node.name() == "head" || node.name() == "body")
                writeChildren(node);
            else if (node.isElement())
                writeElement(node);
            else
                writeText(node.content());
        }
    }

    void writeText(std::string_view text)
    {
        while (!text.empty()) {
            const std::size_t room = std::max<qsizetype>(kAnywhere - weight_, kShortestRest);
            const bool fits = text.size() <= room + kShortestRest;
            const std::string_view part = text.substr(0, fits ? text.npos : breakInText(text, room));
            html() += escaped(part);
            weight_ += part.size();
            textLeft_ -= part.size();
            if (!isBlank(part)) {
                place_ = Place::InText;
                hasText_ = true;
            }
            text.remove_prefix(part.size());
            if (!text.empty() && mayCut())
                cut();
        }
    }

    void writeElement(MarkupNode element)
    {
        const std::string_view name = element.name();
        if (name != "br" && name != "hr")
            place_ = name == "img" ? Place::InText : Place::BeforeText;
        weight_ += kElementWeight;
        open_.push_back(element);
        noteLinks(element);
        hasText_ |= name == "img";
        html() += startTag(element) + (element.firstChild() ? ">" : "/>");
        writeChildren(element);
        if (element.firstChild())
            html() += endTag(element);
        open_.pop_back();

        // A heading stays with its text, and so does an empty anchor.
        if (kHeadings.contains(name))
            place_ = Place::BeforeText;
        else if (kBlocks.contains(name) && place_ == Place::InText)
            place_ = Place::BehindBlock;
    }

    void noteLinks(MarkupNode element)
    {
        for (const QString& anchor : anchorsOf(element)) {
            if (targets_.contains(anchor))
                continue;
            const auto block = std::find_if(open_.rbegin(), open_.rend(),
                                            [](MarkupNode around) { return kNotes.contains(around.name()); });
            targets_.insert(anchor, {pieces.size() - 1, block == open_.rend() ? element : *block});
            if (wanted_.contains(anchor))
                pieces.back().anchors.insert(anchor);
            if (wanted_.contains(anchor) && !hasText_)
                pieces.back().anchorsAtTop.insert(anchor);
        }
        const QString address = element.name() == "a" ? element.attribute("href") : QString();
        if (const qsizetype hash = address.indexOf('#'); hash >= 0)
            linked_.back().append(QUrl::fromPercentEncoding(address.sliced(hash + 1).toUtf8()));
    }

    /// The reader takes a footnote from the page that is loaded, so each piece gets a hidden copy of those behind it.
    void addNotes()
    {
        for (std::size_t index = 0; index < pieces.size(); ++index) {
            linked_[index].removeDuplicates();
            for (const QString& anchor : std::as_const(linked_[index])) {
                const auto target = targets_.constFind(anchor);
                if (target == targets_.cend() || target->piece <= index ||
                    textLength(target->block, kLongestNote) > kLongestNote)
                    continue;
                pieces[index].html += QString(R"(<aside hidden="" id="%1">%2</aside>)")
                                          .arg(anchor.toHtmlEscaped(), target->block.text().toHtmlEscaped())
                                          .toUtf8();
            }
            pieces[index].html += "</body></html>";
        }
    }

    const QSet<QString>& wanted_;
    const QByteArray opening_;
    qsizetype textLeft_;
    std::vector<MarkupNode> open_;
    Place place_ = Place::BeforeText;
    /// Of the piece that is being written.
    qsizetype weight_ = 0;
    bool hasText_ = false;
    QHash<QString, Target> targets_;
    /// For each piece, the anchors to which it links.
    std::vector<QStringList> linked_;
};

} // namespace

std::vector<Piece> PageCutter::cut(const QByteArray& file, const QSet<QString>& anchors)
{
    const Markup page = Markup::fromHtml(file);
    return page.root().child("body") ? Cutter(page.root(), anchors).pieces : std::vector<Piece>();
}
