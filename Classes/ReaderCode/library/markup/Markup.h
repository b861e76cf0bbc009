#pragma once

#include <QString>

#include <memory>
#include <string_view>
#include <vector>

struct _xmlDoc;
struct _xmlNode;

/// A node of a Markup, valid as long as that is. A null node has no name, attributes or children, so steps can be
/// chained. Names are compared without their prefix: "title" finds "dc:title".
class MarkupNode {
public:
    struct Attribute {
        /// With its prefix in HTML.
        std::string_view name;
        std::string_view value;
    };

    explicit MarkupNode(const _xmlNode* node = nullptr) : node_(node) {}
    explicit operator bool() const { return node_; }

    bool isElement() const;
    /// Empty for all but elements. In HTML it is in lower case.
    std::string_view name() const;
    /// The UTF-8 of a text node; empty for the others.
    std::string_view content() const;
    /// All the text inside.
    QString text() const;

    std::vector<Attribute> attributes() const;
    QString attribute(std::string_view name) const;
    bool hasAttribute(std::string_view name) const;
    /// Whether the attribute, a list of words, holds `word`.
    bool attributeLists(std::string_view name, const QString& word) const;

    MarkupNode firstChild() const;
    MarkupNode nextSibling() const;
    MarkupNode child(std::string_view name) const;
    std::vector<MarkupNode> children(std::string_view name) const;
    /// At any depth, in document order.
    std::vector<MarkupNode> descendants(std::string_view name) const;

private:
    const _xmlNode* node_;
};

/// Whether a text holds nothing but what markup calls white space.
bool isBlank(std::string_view text);

/// A parsed document from a stranger, in any encoding, read as far as it makes sense. Nothing outside it is loaded,
/// entities that it declares are not expanded, and its depth is limited, so that it can be walked by recursion.
class Markup {
public:
    static Markup fromXml(const QByteArray& bytes);
    /// Also for XHTML, whose empty-element tags it understands.
    static Markup fromHtml(const QByteArray& bytes);

    /// Whether XML was read without having to guess.
    bool isWellFormed() const;
    /// The parent of the root element; null when nothing could be read.
    MarkupNode document() const;
    MarkupNode root() const;

private:
    explicit Markup(_xmlDoc* document);

    std::unique_ptr<_xmlDoc, void (*)(_xmlDoc*)> document_;
};
