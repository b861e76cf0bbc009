/*
 * Rewrites one parsed page as a div of filtered HTML for the sections that lie in its file. The
 * method write leads: it picks the content, sends its nodes through writeNode, and builds the
 * opening tag last, when it is known which sections met no anchor. On the way elements are kept,
 * unwrapped or dropped, and addresses go through the link mover. The steps share state: waiting_
 * loses the sections whose anchor has been met, and html_ grows with the output. Neither is reset,
 * so a writer serves for one page.
 */
#include "books/page/BlockWriter.h"

#include "books/model/BookPosition.h"
#include "books/page/LatinText.h"
#include "books/page/NarrowPage.h"
#include "books/page/StyleSheet.h"

#include <QRegularExpression>

#include <unordered_set>

namespace {

using Names = std::unordered_set<std::string_view>;

/// Left out with all that is inside. The SVG animations can turn a harmless link into a script.
const Names kDropped{"script",         "style",   "title",         "template",         "iframe",
                     "textarea",       "select",  "noembed",       "noframes",         "annotation",
                     "annotation-xml", "animate", "animatemotion", "animatetransform", "set",
                     "handler",        "listener"};
/// Left out, while what is inside stays.
const Names kUnwrapped{"html",   "head",   "body",     "meta", "link",      "base",         "object",
                       "applet", "embed",  "param",    "form", "input",     "button",       "frameset",
                       "frame",  "portal", "noscript", "xmp",  "plaintext", "foreignobject"};
// These have no end tag in HTML, so writeElement leaves it out.
const Names kVoid{"area", "br", "col", "hr", "img", "source", "track", "wbr"};
// Each of these counts as something shown even without text, and text inside them does not count
// as text of the page in holdsText.
const Names kPictures{"img", "svg", "image", "video"};

// The whole value of these is an address, so safeValue treats it as one; in other attributes it
// looks for url( instead.
const Names kAddresses{"href", "xlink:href", "src", "poster"};
// The writer sets md5, roskid and data-picture itself, so those that a page brings along must not
// come through beside them.
const Names kDroppedAttributes{"srcset",          "background", "ping", "target", "download",   "autoplay",
                               "contenteditable", "xml:base",   "md5",  "roskid", "data-latin", "data-picture"};

// Names go into the markup without escaping, so they are checked here first. It takes a letter
// from a to z, then such letters, digits, hyphens and colons: "h1" and "xlink:href" pass, while an
// empty name or one with a capital, a space or a quote does not.
bool isSoundName(std::string_view name)
{
    const auto isLetter = [](char character) { return character >= 'a' && character <= 'z'; };
    return !name.empty() && isLetter(name.front()) && std::ranges::all_of(name, [&](char character) {
        return isLetter(character) || (character >= '0' && character <= '9') || character == '-' || character == ':';
    });
}

// Copies the text in runs, where done points to the first character not yet written. For a<b it
// writes the run a, then the entity, and the rest, b, after the loop. Double quotes are replaced
// only in attribute values, which they would end.
void appendEscaped(QByteArray& html, std::string_view text, bool quoted)
{
    const char* done = text.data();
    for (const char& character : text) {
        const char* const entity = character == '&'             ? "&amp;"
                                   : character == '<'           ? "&lt;"
                                   : character == '>'           ? "&gt;"
                                   : character == '"' && quoted ? "&quot;"
                                                                : nullptr;
        if (entity) {
            html.append(done, &character - done).append(entity);
            done = &character + 1;
        }
    }
    html.append(done, text.data() + text.size() - done);
}

/// Pages from the reading service have their text in such a block, behind a navigation bar.
MarkupNode contentBlock(MarkupNode page)
{
    for (const MarkupNode division : page.descendants("div")) {
        if (division.attribute("class") == "m-content")
            return division;
    }
    return MarkupNode();
}

/// The address of the picture that an `object` or `embed` shows; empty when it is something else.
QString embeddedPicture(MarkupNode element)
{
    static const QRegularExpression picture(R"(\.(svg|png|jpe?g|gif|webp)$)",
                                            QRegularExpression::CaseInsensitiveOption);
    if (element.name() != "object" && element.name() != "embed")
        return {};
    const QString address = element.attribute(element.name() == "object" ? "data" : "src");
    // Either sign is enough: "cover.SVG" counts without a type, but "cover.svg?x=1" needs one, as
    // the pattern wants the extension at the very end.
    return element.attribute("type").startsWith("image/") || address.contains(picture) ? address : QString();
}

bool holdsText(MarkupNode node)
{
    if (kDropped.contains(node.name()) || kPictures.contains(node.name()))
        return false;
    bool holds = !isBlank(node.content());
    for (MarkupNode child = node.firstChild(); child && !holds; child = child.nextSibling())
        holds = holdsText(child);
    return holds;
}

bool holdsPicture(MarkupNode node)
{
    bool holds = kPictures.contains(node.name());
    for (MarkupNode child = node.firstChild(); child && !holds; child = child.nextSibling())
        holds = holdsPicture(child);
    return holds;
}

/// What a page says of all its text.
QString pageAttribute(MarkupNode page, std::string_view name)
{
    // The nearest statement wins, with body before html. An attribute that is present but empty
    // ends the search too.
    for (const MarkupNode element : {page, page.child("html").child("body"), page.child("html")}) {
        if (element.hasAttribute(name))
            return element.attribute(name);
    }
    return {};
}

} // namespace

BlockWriter::BlockWriter(std::vector<const Section*> sections, QStringList sectionIds, LinkMover move, Source source)
    : sections_(std::move(sections)), sectionIds_(sectionIds.begin(), sectionIds.end()), move_(std::move(move)),
      source_(source)
{
    // The first section is the block itself; the others wait under their anchors, and several may
    // share one. An empty anchor is not matched during the walk, so such a section is still
    // waiting at the end.
    for (const Section* section : sections_ | std::views::drop(1))
        waiting_[section->anchor].append(section->id);
}

void BlockWriter::appendAttribute(QByteArray& html, std::string_view name, const QString& value)
{
    html.append(' ').append(name).append("=\"");
    appendEscaped(html, value.toStdString(), true);
    html.append('"');
}

QByteArray BlockWriter::write(MarkupNode page)
{
    const MarkupNode content = source_ == Source::Book ? contentBlock(page) : MarkupNode();
    const QByteArrayView latinMark =
        LatinText::markOfPage(source_ == Source::Book ? page.child("html").child("body") : page);
    // Has to be set before the walk, since writeElement marks single elements only when the page
    // as a whole has no mark.
    isLatin_ = !latinMark.isEmpty();
    writeChildren(content ? content : page);
    // After a content block come the siblings that follow it. What stands before it, such as the
    // navigation bar, is left out.
    for (MarkupNode node = content.nextSibling(); node; node = node.nextSibling())
        writeNode(node);
    // Gives an empty file the height of a line, and so a page of its own.
    if (!showsSomething_)
        html_ += "<p>&nbsp;</p>";

    QByteArray start = "<div";
    appendAttribute(start, "md5", sections_.front()->md5);
    appendAttribute(start, "id", sections_.front()->id);
    appendAttribute(start, "class", "chapter");
    for (const std::string_view name : {"lang", "dir", "style"}) {
        if (const QString value = pageAttribute(page, name); !value.isEmpty())
            appendAttribute(start, name, safeValue("div", name, value).value());
    }
    start += latinMark;
    QStringList atTop;
    // Sections still waiting have an empty anchor or one that no written element carries, and are
    // taken to begin at the top. If s2 waits for "b", which is met, and s3 for "c", which is not,
    // the element "b" gets the roskid s2 and the block gets s3.
    for (const Section* section : sections_ | std::views::drop(1)) {
        if (waiting_.contains(section->anchor))
            atTop.append(section->id);
    }
    // Section ids hold no white space, so a space can part them.
    if (!atTop.isEmpty())
        appendAttribute(start, "roskid", atTop.join(' '));
    return start + '>' + html_ + "</div>";
}

void BlockWriter::writeChildren(MarkupNode parent)
{
    for (MarkupNode node = parent.firstChild(); node; node = node.nextSibling())
        writeNode(node);
}

// The first rule that fits decides. The test for an embedded picture has to come before the
// unwrapping, because object and embed are in kUnwrapped too and would lose their picture there.
// An element whose name is not sound loses its tags but keeps its content.
void BlockWriter::writeNode(MarkupNode node)
{
    const std::string_view name = node.name();
    if (!node.isElement())
        writeText(node.content());
    else if (kDropped.contains(name) || (name == "div" && node.attribute("id") == "book-bottom"))
        return;
    else if (const QString picture = embeddedPicture(node); !picture.isEmpty())
        writeEmbeddedPicture(node, picture);
    else if (kUnwrapped.contains(name) || !isSoundName(name))
        writeChildren(node);
    else
        writeElement(node);
}

void BlockWriter::writeText(std::string_view text)
{
    appendEscaped(html_, text, false);
    // White space between elements is copied, but does not keep write from adding its filler
    // paragraph.
    showsSomething_ = showsSomething_ || !isBlank(text);
}

/// As an `img`, in which a drawing can run no script and load nothing.
void BlockWriter::writeEmbeddedPicture(MarkupNode element, const QString& address)
{
    const auto moved = move_(address);
    if (moved) {
        html_ += "<img";
        appendAttribute(html_, "src", *moved);
        // The short list keeps out the element's own src, which would stand beside the moved one.
        writeAttributes(element, {"id", "class", "width", "height"});
        html_ += '>';
        showsSomething_ = true;
    }
    // What an object holds stands in for it. An embed is empty, but the parser puts what follows it inside.
    if (!moved || element.name() == "embed")
        writeChildren(element);
}

void BlockWriter::writeElement(MarkupNode element)
{
    const std::string_view name = element.name();
    showsSomething_ = showsSomething_ || kPictures.contains(name);
    html_.append('<').append(name);
    writeAttributes(element);
    // The mark is for paragraphs with pictures alone; a single word beside the picture prevents
    // it.
    if (name == "p" && holdsPicture(element) && !holdsText(element))
        html_ += " data-picture";
    if (!isLatin_)
        html_ += LatinText::markOfElement(element);
    html_.append('>');

    const Section& section = *sections_.front();
    // The page of a missing file is a placeholder, whose h1 shows the section's title in place of
    // its own text.
    if (section.unavailable && name == "h1" && !section.title.isEmpty())
        writeText(section.title.toStdString());
    else
        writeChildren(element);
    if (!kVoid.contains(name))
        html_.append("</").append(name).append('>');
}

void BlockWriter::writeAttributes(MarkupNode element, std::initializer_list<std::string_view> only)
{
    // Wants display at the start or after a semicolon, so "--display:none" does not match.
    static const QRegularExpression invisible(R"((^|;)\s*display\s*:\s*none)",
                                              QRegularExpression::CaseInsensitiveOption);
    // Asked once for each element, because commandOf uses the command up. The page's own href is
    // then skipped below, so that the element does not get two.
    const QString command = commandOf(element);
    if (!command.isEmpty())
        appendAttribute(html_, "href", command);

    QStringList beginning;
    for (const auto& [name, bytes] : element.attributes()) {
        if (only.size() > 0 && std::ranges::count(only, name) == 0)
            continue;
        const QString value = QString::fromUtf8(bytes);
        // A place can be marked by an id or by the name of an a element. Taking the entry out
        // means that a later element with the same id begins no section. This has to come before
        // the test of reserved ids, which lets an id through when its section begins here.
        if (!value.isEmpty() && (name == "id" || (name == "name" && element.name() == "a")))
            beginning += waiting_.take(value);
        if (name == "href" && !command.isEmpty())
            continue;
        // The reader finds a section by its id, so only the element at which it begins may have the same.
        if (name == "id" && isReserved(value) && !beginning.contains(value))
            continue;
        if (const auto safe = safeValue(element.name(), name, value))
            appendAttribute(html_, name, *safe);
        // Tests the value as the page gave it, not the rewritten one. A hidden attribute of the
        // element's own has its turn in this loop, so none is added then.
        if (name == "style" && value.contains(invisible) && !element.hasAttribute("hidden"))
            html_ += " hidden";
    }
    if (!beginning.isEmpty())
        appendAttribute(html_, "roskid", beginning.join(' '));
}

std::optional<QString> BlockWriter::safeValue(std::string_view element, std::string_view name,
                                              const QString& value) const
{
    static const QRegularExpression web("^(https?://|mailto:)", QRegularExpression::CaseInsensitiveOption);
    // Names that begin with "on", such as onclick, are event handlers and are left out on every
    // element.
    if (!isSoundName(name) || name.starts_with("on") || kDroppedAttributes.contains(name))
        return std::nullopt;
    if (name == "style")
        return NarrowPage::fitAttribute(StyleSheet::moveUrls(value, move_));
    // Other attributes can hold addresses as well, as fill="url(#a)" does in a drawing.
    if (!kAddresses.contains(name))
        return value.contains("url(", Qt::CaseInsensitive) ? StyleSheet::moveUrls(value, move_) : value;
    // Outside a and area the address is for loading, so even a web address has to go through the
    // link mover.
    if (element != "a" && element != "area")
        return move_(value);
    // A link loads nothing until it is tapped, and then the reader decides.
    if (value.contains(web) || (source_ == Source::ReadersCopy && value.startsWith(BookMemo::kHighlightPrefix)))
        return value;
    // What is left, such as a link to another page of the book, is for the link mover to settle.
    return value.startsWith("data:") ? std::nullopt : move_(value);
}

/// The first "download" link and the first "read on" link of a page speak to the reader.
QString BlockWriter::commandOf(MarkupNode element)
{
    static const QHash<QString, QString> commands{{"downloadsection", "rosk:DownloadSection;"},
                                                  {"forward", "rosk:nextload;"}};
    const QString command = element.name() == "a" ? commands.value(element.attribute("class")) : QString();
    // The class has to equal the key exactly. A second link of the same class gets no command and
    // is treated like any other link.
    if (command.isEmpty() || commandsGiven_.contains(command))
        return {};
    commandsGiven_.insert(command);
    // With a first section s1, a link of class "forward" gets "rosk:nextload;s1".
    return command + sections_.front()->id;
}

bool BlockWriter::isReserved(const QString& id) const
{
    // In a page of the book, an id with the highlight prefix would pass for a highlight of the
    // reader's. In the reader's copy such ids are the highlights themselves and have to stay.
    return id == "J_OC" || sectionIds_.contains(id) ||
           (source_ == Source::Book && id.startsWith(BookMemo::kHighlightPrefix));
}
