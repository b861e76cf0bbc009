#pragma once

#include <QHash>
#include <QStringList>

#include <optional>

class QXmlStreamReader;

/// What a lesson's container file or its package file says.
struct EpubContent {
    /// Where the package file is. The container file says it.
    QString rootPath;
    /// From an item's id to its file, relative to the package file's folder.
    QHash<QString, QString> manifest;
    /// The ids of the pages, in their order.
    QStringList spine;
};

/// Reads either of the two. Names count as they are written, prefix and all, and nothing that a file refers to is
/// fetched.
class XMLHandler {
public:
    /// Blocks. A file that cannot be opened, or is broken, says nothing.
    EpubContent parseXMLFileAt(const QString& path);

private:
    void didStartElement(const QXmlStreamReader& xml);
    void didEndElement(QStringView name);

    EpubContent epubContent_;
    bool isPackageFile_ = false;
    std::optional<QHash<QString, QString>> manifestItems_;
    std::optional<QStringList> spine_;
};
