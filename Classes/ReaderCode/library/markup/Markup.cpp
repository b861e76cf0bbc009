/*
 * Reads XML and HTML with libxml2 and lets callers walk the tree through light node handles. The
 * bytes first become UTF-8, then pass through text repairs for what the parser would stumble over,
 * and only then are parsed leniently. Markup owns the resulting tree; MarkupNode and the string
 * views it returns point into it, so they must not outlive it. A document that could not be read
 * becomes a null node, on which the walking methods simply find nothing.
 */
#include "books/markup/Markup.h"

#include "books/markup/TextEncoding.h"

#include <QRegularExpression>
#include <QStringList>

#include <libxml/HTMLparser.h>
#include <libxml/parser.h>
#include <mutex>

namespace {

// IGNORE_ENC is needed because the text is already UTF-8 here, while an old encoding declaration
// may still stand in it. NONET keeps the parser off the network.
constexpr int kLenient = XML_PARSE_RECOVER | XML_PARSE_NOERROR | XML_PARSE_NOWARNING | XML_PARSE_NONET |
                         XML_PARSE_COMPACT | XML_PARSE_IGNORE_ENC;

void prepareParser()
{
    static std::once_flag once;
    std::call_once(once, xmlInitParser);
    // Some complaints, such as that of a repeated id, go past the options. The handler is a setting of the thread.
    xmlSetStructuredErrorFunc(nullptr, [](void*, auto*) {});
}

std::string_view view(const xmlChar* text)
{
    return text ? reinterpret_cast<const char*>(text) : "";
}

std::string_view withoutPrefix(std::string_view name)
{
    // Without a colon rfind gives npos, and adding 1 wraps it to 0, which keeps the whole name.
    return name.substr(name.rfind(':') + 1);
}

const xmlAttr* findAttribute(const xmlNode* node, std::string_view name)
{
    // Only an element has the properties field; other kinds of node are laid out differently, so
    // this test must come before the read.
    if (!MarkupNode(node).isElement())
        return nullptr;
    const xmlAttr* attribute = node->properties;
    while (attribute && withoutPrefix(view(attribute->name)) != name)
        attribute = attribute->next;
    return attribute;
}

/// Makes plain text of CDATA sections, which the HTML parser does not know. Scripts and styles need no escapes.
QByteArray escapeCdata(const QByteArray& html)
{
    const QByteArrayView open = "<![CDATA[";
    const QByteArrayView close = "]]>";
    QByteArray result;
    qsizetype done = 0;
    // Each search goes on from the last "]]>". A section that is never closed ends the loop, and
    // the rest is copied unchanged.
    for (qsizetype start = 0, end = 0;
         (start = html.indexOf(open, end)) >= 0 && (end = html.indexOf(close, start)) >= 0;) {
        const QByteArrayView before = QByteArrayView(html).sliced(done, start - done);
        // What follows the last "<" tells which tag the section stands in.
        const QByteArrayView lastTag = before.sliced(before.lastIndexOf('<') + 1);
        const bool raw = lastTag.startsWith("style") || lastTag.startsWith("script");
        QByteArray text = html.sliced(start + open.size(), end - start - open.size());
        // "&" must be replaced first, or the "&" of each new "&lt;" would be escaped again. "a<b &
        // c" becomes "a&lt;b &amp; c".
        result.append(before).append(raw ? text : text.replace('&', "&amp;").replace('<', "&lt;"));
        done = end + close.size();
    }
    return done == 0 ? html : result + html.sliced(done);
}

/// The HTML parser ends a DOCTYPE at the first ">", and takes the rest of its declarations for text.
QByteArray withoutDeclarations(QByteArray html)
{
    const qsizetype start = html.indexOf("<!DOCTYPE");
    const qsizetype open = start < 0 ? -1 : html.indexOf('[', start);
    // A "[" after the first ">" belongs to the page and not to the DOCTYPE.
    if (open < 0 || html.indexOf('>', start) < open)
        return html;
    // Only a "]" followed by ">" closes the declarations; others may stand inside them. What lies
    // between the brackets goes with them, so "<!DOCTYPE html [...]>" becomes "<!DOCTYPE html >".
    for (qsizetype close = open; (close = html.indexOf(']', close + 1)) >= 0;) {
        const QByteArrayView rest = QByteArrayView(html).sliced(close + 1).trimmed();
        if (rest.startsWith('>'))
            return html.remove(open, close + 1 - open);
    }
    return html;
}

/// Titles often have a bare "&" or an entity of HTML, which XML does not know. After one such error the parser drops
/// every named entity, "&amp;" too; numbers it always reads.
QByteArray withNumberedEntities(const QByteArray& xml)
{
    constexpr qsizetype kLongestReference = 10;
    QByteArray result;
    qsizetype done = 0;
    for (qsizetype at = 0; (at = xml.indexOf('&', at)) >= 0; ++at) {
        const QByteArray following = xml.mid(at + 1, kLongestReference);
        // Without a ";" close by, the name is empty, no entity is found, and the "&" counts as a
        // bare one.
        const QByteArray name = following.first(std::max<qsizetype>(following.indexOf(';'), 0));
        if (name.startsWith('#'))
            continue;
        const htmlEntityDesc* entity = htmlEntityLookup(reinterpret_cast<const xmlChar*>(name.constData()));
        // "Q&A&nbsp;" becomes "Q&#38;A&#160;": a bare "&" is replaced alone, an entity together
        // with its name and ";".
        result += xml.sliced(done, at - done) + "&#" + QByteArray::number(entity ? entity->value : '&') + ';';
        done = at + (entity ? name.size() + 2 : 1);
    }
    return result + xml.sliced(done);
}

/// The parser stops where elements lie this deep, and the rest of the text is lost.
bool stoppedForDepth(const xmlDoc* document)
{
    constexpr int kDeepest = 256;
    int depth = 0;
    // Following the last child is enough: when the parser breaks off, the elements still open are
    // the last ones of their parents.
    for (const xmlNode* node = xmlDocGetRootElement(document); MarkupNode(node).isElement(); node = node->last)
        ++depth;
    return depth >= kDeepest;
}

/// Pages get that deep by opening one of these on every line and never closing it. As empty elements they still break
/// lines and serve as anchors.
QByteArray withoutNesting(const QByteArray& html)
{
    // A space or ">" must follow the name, so "<br>" is not taken for "<b>". Tags that already end
    // in "/>" are left alone.
    static const QRegularExpression opening(
        R"(<((?:a|b|big|blockquote|center|div|em|font|i|small|span|strong|u)(?:\s[^<>]*+)?)(?<!/)>)",
        QRegularExpression::CaseInsensitiveOption);
    return QString::fromUtf8(html).replace(opening, "<\\1 />").toUtf8();
}

xmlDoc* readHtml(const QByteArray& html)
{
    return htmlReadMemory(html.constData(), int(html.size()), nullptr, "UTF-8", kLenient);
}

} // namespace

bool isBlank(std::string_view text)
{
    return text.find_first_not_of(" \t\r\n") == text.npos;
}

bool MarkupNode::isElement() const
{
    return node_ && node_->type == XML_ELEMENT_NODE;
}

std::string_view MarkupNode::name() const
{
    return isElement() ? withoutPrefix(view(node_->name)) : "";
}

std::string_view MarkupNode::content() const
{
    return node_ && (node_->type == XML_TEXT_NODE || node_->type == XML_CDATA_SECTION_NODE) ? view(node_->content) : "";
}

QString MarkupNode::text() const
{
    // Only text nodes have content and only elements and documents have children here, so the
    // recursion joins the pieces in document order: "a<b>b</b>c" gives "abc".
    QString text = QString::fromUtf8(content());
    for (MarkupNode node = firstChild(); node; node = node.nextSibling())
        text += node.text();
    return text;
}

std::vector<MarkupNode::Attribute> MarkupNode::attributes() const
{
    std::vector<Attribute> attributes;
    for (const xmlAttr* attribute = isElement() ? node_->properties : nullptr; attribute; attribute = attribute->next)
        attributes.push_back({view(attribute->name), MarkupNode(attribute->children).content()});
    return attributes;
}

QString MarkupNode::attribute(std::string_view name) const
{
    // A missing attribute and an empty one both give an empty text; hasAttribute tells them apart.
    const xmlAttr* attribute = findAttribute(node_, name);
    return attribute ? MarkupNode(attribute->children).text() : QString();
}

bool MarkupNode::hasAttribute(std::string_view name) const
{
    return findAttribute(node_, name);
}

bool MarkupNode::attributeLists(std::string_view name, const QString& word) const
{
    // Line breaks and repeated spaces between the words become single spaces first, so the split
    // gives no empty words.
    return attribute(name).simplified().split(' ').contains(word, Qt::CaseInsensitive);
}

MarkupNode MarkupNode::firstChild() const
{
    // In libxml2 a reference to an entity also has children, those of the declaration. Leaving
    // them out keeps a walk from expanding entities.
    const bool isDocument = node_ && (node_->type == XML_DOCUMENT_NODE || node_->type == XML_HTML_DOCUMENT_NODE);
    return MarkupNode(isElement() || isDocument ? node_->children : nullptr);
}

MarkupNode MarkupNode::nextSibling() const
{
    return MarkupNode(node_ ? node_->next : nullptr);
}

MarkupNode MarkupNode::child(std::string_view name) const
{
    MarkupNode node = firstChild();
    while (node && node.name() != name)
        node = node.nextSibling();
    return node;
}

std::vector<MarkupNode> MarkupNode::children(std::string_view name) const
{
    std::vector<MarkupNode> found;
    for (MarkupNode node = firstChild(); node; node = node.nextSibling()) {
        if (node.name() == name)
            found.push_back(node);
    }
    return found;
}

std::vector<MarkupNode> MarkupNode::descendants(std::string_view name) const
{
    std::vector<MarkupNode> found;
    const auto collect = [&](const auto& self, MarkupNode parent) -> void {
        for (MarkupNode node = parent.firstChild(); node; node = node.nextSibling()) {
            // A match is added before its own children are searched, so matches nested in it
            // follow it in the list.
            if (node.name() == name)
                found.push_back(node);
            self(self, node);
        }
    };
    collect(collect, *this);
    return found;
}

Markup::Markup(xmlDoc* document) : document_(document, xmlFreeDoc) {}

Markup Markup::fromXml(const QByteArray& bytes)
{
    // The order of the repairs below matters: they look for ASCII marks, so the text must be UTF-8
    // first, and CDATA comes before the entities so that the "&amp;" it produces is turned into a
    // number too.
    prepareParser();
    // Nothing may stand before an XML declaration, but a blank line often does.
    const QByteArray xml = withNumberedEntities(escapeCdata(TextEncoding::markupToUtf8(bytes).trimmed()));
    return Markup(xmlReadMemory(xml.constData(), int(xml.size()), nullptr, "UTF-8", kLenient));
}

Markup Markup::fromHtml(const QByteArray& bytes)
{
    prepareParser();
    const QByteArray html = escapeCdata(withoutDeclarations(TextEncoding::markupToUtf8(bytes)));
    Markup page(readHtml(html));
    // The second reading changes the page's structure, so it is done only when the first one lost
    // text.
    if (stoppedForDepth(page.document_.get()))
        return Markup(readHtml(withoutNesting(html)));
    return page;
}

bool Markup::isWellFormed() const
{
    // The repairs made before parsing do not count: a bare "&" in a title leaves a document
    // well-formed.
    return document_ && (document_->properties & XML_DOC_WELLFORMED);
}

MarkupNode Markup::document() const
{
    // An xmlDoc begins with the same fields as an xmlNode, among them type and children, which is
    // what firstChild reads. An element's fields must not be read through this pointer.
    return MarkupNode(reinterpret_cast<const xmlNode*>(document_.get()));
}

MarkupNode Markup::root() const
{
    return MarkupNode(xmlDocGetRootElement(document_.get()));
}
