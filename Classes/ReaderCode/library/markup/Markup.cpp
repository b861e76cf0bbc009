#include "books/markup/Markup.h"

#include "books/markup/TextEncoding.h"

#include <QStringList>

#include <libxml/HTMLparser.h>
#include <libxml/parser.h>
#include <mutex>

namespace {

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
    return name.substr(name.rfind(':') + 1);
}

const xmlAttr* findAttribute(const xmlNode* node, std::string_view name)
{
    if (!MarkupNode(node).isElement())
        return nullptr;
    const xmlAttr* attribute = node->properties;
    while (attribute && withoutPrefix(view(attribute->name)) != name)
        attribute = attribute->next;
    return attribute;
}

/// The HTML parser does not know CDATA sections. In scripts and styles it leaves them alone, and so does this.
QByteArray escapeCdata(const QByteArray& html)
{
    const QByteArrayView open = "<![CDATA[";
    const QByteArrayView close = "]]>";
    QByteArray result;
    qsizetype done = 0;
    for (qsizetype start = 0, end = 0;
         (start = html.indexOf(open, end)) >= 0 && (end = html.indexOf(close, start)) >= 0;) {
        const QByteArrayView before = QByteArrayView(html).sliced(done, start - done);
        const QByteArrayView lastTag = before.sliced(before.lastIndexOf('<') + 1);
        const bool raw = lastTag.startsWith("style") || lastTag.startsWith("script");
        QByteArray text = html.sliced(start + open.size(), end - start - open.size());
        result.append(before).append(raw ? text : text.replace('&', "&amp;").replace('<', "&lt;"));
        done = end + close.size();
    }
    return done == 0 ? html : result + html.sliced(done);
}

} // namespace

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
    const xmlAttr* attribute = findAttribute(node_, name);
    return attribute ? MarkupNode(attribute->children).text() : QString();
}

bool MarkupNode::hasAttribute(std::string_view name) const
{
    return findAttribute(node_, name);
}

bool MarkupNode::attributeLists(std::string_view name, const QString& word) const
{
    return attribute(name).simplified().split(' ').contains(word, Qt::CaseInsensitive);
}

MarkupNode MarkupNode::firstChild() const
{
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
    prepareParser();
    // Nothing may stand before an XML declaration, but a blank line often does.
    const QByteArray xml = TextEncoding::markupToUtf8(bytes).trimmed();
    return Markup(xmlReadMemory(xml.constData(), int(xml.size()), nullptr, "UTF-8", kLenient));
}

Markup Markup::fromHtml(const QByteArray& bytes)
{
    prepareParser();
    const QByteArray html = escapeCdata(TextEncoding::markupToUtf8(bytes));
    return Markup(htmlReadMemory(html.constData(), int(html.size()), nullptr, "UTF-8", kLenient));
}

MarkupNode Markup::document() const
{
    return MarkupNode(reinterpret_cast<const xmlNode*>(document_.get()));
}

MarkupNode Markup::root() const
{
    return MarkupNode(xmlDocGetRootElement(document_.get()));
}
