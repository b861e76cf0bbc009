#include "storecore/lesson/XMLHandler.h"

#include <QXmlStreamReader>

EpubContent XMLHandler::parseXMLFileAt(const QString& path)
{
    QFile file(path);
    if (path.isEmpty() || !file.open(QIODevice::ReadOnly))
        return {};
    QXmlStreamReader xml(&file);
    xml.setNamespaceProcessing(false);
    while (!xml.atEnd()) {
        xml.readNext();
        if (xml.isStartElement())
            didStartElement(xml);
        else if (xml.isEndElement())
            didEndElement(xml.qualifiedName());
    }
    if (!xml.hasError())
        return epubContent_;
    qWarning() << "Error Occured :" << xml.errorString();
    return {};
}

void XMLHandler::didStartElement(const QXmlStreamReader& xml)
{
    const QStringView name = xml.qualifiedName();
    const QXmlStreamAttributes attributes = xml.attributes();
    const auto value = [&](const char* attribute) { return attributes.value(QLatin1String(attribute)).toString(); };
    if (name == u"rootfile")
        epubContent_.rootPath = value("full-path");
    else if (name == u"package")
        isPackageFile_ = true;
    else if (name == u"manifest")
        manifestItems_.emplace();
    else if (name == u"spine")
        spine_.emplace();
    else if (name == u"item" && manifestItems_ && !value("id").isEmpty() && !value("href").isEmpty())
        manifestItems_->insert(value("id"), value("href"));
    else if (name == u"itemref" && spine_ && !value("idref").isEmpty())
        spine_->append(value("idref"));
}

void XMLHandler::didEndElement(QStringView name)
{
    if (isPackageFile_ && name == u"manifest")
        epubContent_.manifest = *manifestItems_;
    else if (isPackageFile_ && name == u"spine")
        epubContent_.spine = *spine_;
}
