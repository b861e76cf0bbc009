#include "standin/Exchange.h"

#include "core/Json.h"

#include <QRegularExpression>

namespace standin {

namespace {

QString fieldOf(const QString& encoded, const QString& name)
{
    for (const auto& [key, value] : Percent::parseQuery(encoded)) {
        if (key == name)
            return value;
    }
    return {};
}

} // namespace

QString Request::query(const QString& name) const
{
    return fieldOf(rawQuery, name);
}

QString Request::form(const QString& name) const
{
    return fieldOf(QString::fromUtf8(body), name);
}

QByteArray Request::part(const QByteArray& name) const
{
    const QByteArray type = header("Content-Type");
    const qsizetype named = type.indexOf("boundary=");
    if (!type.startsWith("multipart/form-data") || named < 0)
        return {};
    const QByteArray delimiter = "\r\n--" + type.sliced(named + qstrlen("boundary="));
    const QByteArray all = "\r\n" + body;
    for (qsizetype begin = all.indexOf(delimiter), end; begin >= 0; begin = end) {
        end = all.indexOf(delimiter, begin + 1);
        const qsizetype blank = all.indexOf("\r\n\r\n", begin);
        if (blank >= 0 && blank + 4 <= end && all.sliced(begin, blank - begin).contains(" name=\"" + name + '"'))
            return all.sliced(blank + 4, end - blank - 4);
    }
    return {};
}

QByteArray Request::header(QByteArrayView name) const
{
    return Http::Response{.headers = headers}.header(name);
}

QByteArray Request::cookie(QByteArrayView name) const
{
    const QByteArray prefix = name.toByteArray() + '=';
    for (const QByteArray& part : header("Cookie").split(';')) {
        if (const QByteArray pair = part.trimmed(); pair.startsWith(prefix))
            return pair.sliced(prefix.size());
    }
    return {};
}

Reply Reply::json(const QJsonValue& value, int status)
{
    return {status, "application/json; charset=utf-8", Json::write(value).toUtf8()};
}

Reply Reply::xml(const QByteArray& document)
{
    return {200, "text/xml; charset=utf-8", document};
}

Reply Reply::html(const QString& page, int status)
{
    return {status, "text/html; charset=utf-8", page.toUtf8()};
}

Reply Reply::redirect(const QString& address)
{
    return {.status = 302, .headers = {{"Location", QUrl(address).toEncoded()}}};
}

Reply Reply::notFound()
{
    return {.status = 404, .body = "Not found"};
}

Reply Reply::file(const Request& request, const QByteArray& content, const QByteArray& type)
{
    const QByteArray tag = '"' + QByteArray::number(quint64(qHash(content, 0)), 16) + '"';
    Reply reply{200, type, content, {{"Accept-Ranges", "bytes"}, {"ETag", tag}}};

    static const QRegularExpression openRange(R"(^bytes=(\d+)-$)");
    const auto range = openRange.match(QString::fromLatin1(request.header("Range")));
    const QByteArray wantedTag = request.header("If-Range");
    if (!range.hasMatch() || (!wantedTag.isEmpty() && wantedTag != tag))
        return reply;
    const qint64 from = range.captured(1).toLongLong();
    if (from >= content.size())
        return {.status = 416};
    reply.status = 206;
    reply.body = content.sliced(from);
    reply.headers.append(
        {"Content-Range", QString("bytes %1-%2/%3").arg(from).arg(content.size() - 1).arg(content.size()).toLatin1()});
    return reply;
}

} // namespace standin
