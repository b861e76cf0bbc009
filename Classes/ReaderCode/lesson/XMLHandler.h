#pragma once

#include <QHash>
#include <QStringList>

#include <optional>

class QXmlStreamReader;

/// What a package file lists.
struct EpubContent {
    /// From an item's id to its file, relative to the package file's folder.
    QHash<QString, QString> manifest;
    /// The ids of the pages, in their order.
    QStringList spine;
};

class XMLHandlerDelegate {
public:
    virtual ~XMLHandlerDelegate() = default;

    virtual void foundRootPath(const QString& path) {}
    /// Without content for a file that is no package file.
    virtual void finishedParsing(const std::optional<EpubContent>& content) {}
    virtual void parseXMLFailed() {}
};

/// Reads a lesson's container file or its package file. Names count as they are written, prefix and all, and nothing
/// that a file refers to is fetched.
class XMLHandler {
public:
    explicit XMLHandler(XMLHandlerDelegate& delegate) : delegate_(delegate) {}

    /// Blocks, and tells the delegate inside the call. Of a file that cannot be opened, it tells nothing.
    void parseXMLFileAt(const QString& path);

private:
    void didStartElement(const QXmlStreamReader& xml);
    void didEndElement(QStringView name);

    XMLHandlerDelegate& delegate_;
    std::optional<EpubContent> epubContent_;
    std::optional<QHash<QString, QString>> manifestItems_;
    std::optional<QStringList> spine_;
};
