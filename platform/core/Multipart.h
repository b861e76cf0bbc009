#pragma once

#include "core/Http.h"

/// Bodies of the type multipart/form-data.
namespace Multipart {

struct Part {
    QString name;
    QByteArray content;
    /// Both are empty for a plain field.
    QString fileName;
    QByteArray type;
};

struct Body {
    QByteArray boundary;
    QByteArray bytes;

    QByteArray contentType() const { return "multipart/form-data; boundary=" + boundary; }
    /// The POST that carries it.
    Http::Request request(const QUrl& url) const;
};

/// The boundary is `wished` unless that is empty or a part holds it; then it is one that no part holds.
Body encode(const QList<Part>& parts, const QByteArray& wished = {});

} // namespace Multipart
