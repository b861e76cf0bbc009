#include "samplebooks/SampleEpub.h"

SampleEpub& SampleEpub::list(const QByteArray& id, const QByteArray& href)
{
    manifest += "<item id='" + id + "' href='" + href + "' media-type='application/xhtml+xml'/>";
    spine += "<itemref idref='" + id + "'/>";
    return *this;
}

SampleEpub& SampleEpub::page(const QByteArray& id, const QByteArray& path, const QByteArray& body,
                             const QByteArray& head)
{
    files[path] = xhtml(body, head);
    return list(id, path.toPercentEncoding("/"));
}

SampleEpub& SampleEpub::chapter(const QByteArray& id, const QByteArray& body)
{
    navPoints += navPoint(id, id, id + ".xhtml");
    return page(id, id + ".xhtml", body);
}

QByteArray SampleEpub::xhtml(const QByteArray& body, const QByteArray& head)
{
    return "<?xml version='1.0' encoding='UTF-8'?><!DOCTYPE html><html xmlns='http://www.w3.org/1999/xhtml'>"
           "<head><title/>" +
           head + "</head><body>" + body + "</body></html>";
}

QByteArray SampleEpub::navPoint(const QByteArray& id, const QByteArray& title, const QByteArray& src,
                                const QByteArray& children)
{
    return "<navPoint id='" + id + "'><navLabel><text>" + title + "</text></navLabel><content src='" + src + "'/>" +
           children + "</navPoint>";
}

QList<Zip::Entry> SampleEpub::entries() const
{
    QList<Zip::Entry> entries{
        {"mimetype", "application/epub+zip", false},
        {"META-INF/container.xml", "<container xmlns='urn:oasis:names:tc:opendocument:xmlns:container'><rootfiles>"
                                   "<rootfile full-path='OEBPS/content.opf'/></rootfiles></container>"},
        {"OEBPS/content.opf", "<package xmlns='http://www.idpf.org/2007/opf' version='" + version +
                                  "'><metadata xmlns:dc='http://purl.org/dc/elements/1.1/'>" + metadata +
                                  "</metadata><manifest><item id='ncx' href='contents.ncx'/>" + manifest +
                                  "</manifest><spine toc='ncx'>" + spine + "</spine></package>"}};
    if (!navPoints.isEmpty())
        entries.append({"OEBPS/contents.ncx", "<ncx><navMap>" + navPoints + "</navMap></ncx>"});
    for (const auto& [path, content] : files.asKeyValueRange())
        entries.append({"OEBPS/" + path, content});
    return entries;
}
