#pragma once

#include "core/Http.h"

#include <QJsonObject>

namespace standin {

/// A request as it arrived.
struct Request {
    QByteArray method;
    /// The scheme, host and port by which it came, for addresses in the reply.
    QString origin;
    /// Decoded.
    QString path;
    /// Still escaped, without the "?".
    QString rawQuery;
    Http::Headers headers;
    QByteArray body;

    bool secure() const { return origin.startsWith("https:"); }
    /// A decoded field of the query.
    QString query(const QString& name) const;
    /// A decoded field of a posted form.
    QString form(const QString& name) const;
    /// The content of a part of a multipart body.
    QByteArray part(const QByteArray& name) const;
    QByteArray header(QByteArrayView name) const;
    QByteArray cookie(QByteArrayView name) const;
};

struct Reply {
    int status = 200;
    QByteArray type = "text/plain; charset=utf-8";
    QByteArray body;
    Http::Headers headers;

    static Reply json(const QJsonValue& value, int status = 200);
    static Reply xml(const QByteArray& document);
    static Reply html(const QString& page, int status = 200);
    static Reply redirect(const QString& address);
    static Reply notFound();
    /// A file to download: answers the request's "Range", if it has one.
    static Reply file(const Request& request, const QByteArray& content,
                      const QByteArray& type = "application/octet-stream");
};

} // namespace standin
