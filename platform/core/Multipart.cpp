/*
 * Builds a multipart/form-data body in memory. The boundary is settled before the first byte is
 * written, because it separates the parts and also goes into the Content-Type header.
 */
#include "core/Multipart.h"

#include <QUuid>

namespace {

QByteArray quoted(const QString& text)
{
    // A raw quote or line break would end the header value early; a"b becomes "a%22b".
    return '"' + text.toUtf8().replace('"', "%22").replace('\r', "%0D").replace('\n', "%0A") + '"';
}

} // namespace

Http::Request Multipart::Body::request(const QUrl& url) const
{
    return {.url = url, .body = bytes, .headers = {{"Content-Type", contentType()}}};
}

Multipart::Body Multipart::encode(const QList<Part>& parts, const QByteArray& wished)
{
    Body body{.boundary = wished};
    const auto holdsBoundary = [&](const Part& part) { return part.content.contains(body.boundary); };
    while (body.boundary.isEmpty() || std::ranges::any_of(parts, holdsBoundary))
        body.boundary = QUuid::createUuid().toByteArray(QUuid::Id128);

    for (const Part& part : parts) {
        body.bytes += "--" + body.boundary + "\r\nContent-Disposition: form-data; name=" + quoted(part.name);
        if (!part.fileName.isEmpty())
            body.bytes += "; filename=" + quoted(part.fileName);
        if (!part.type.isEmpty())
            body.bytes += "\r\nContent-Type: " + part.type;
        // The line break after the content belongs to the next boundary, not to the part.
        body.bytes += "\r\n\r\n" + part.content + "\r\n";
    }
    body.bytes += "--" + body.boundary + "--\r\n";
    return body;
}
