/*
 * Turns picture addresses into ones that ask for a given size, edits queries, formats the
 * four-byte device id, and sorts and merges lists of entries. Changes to a query take one path:
 * Address cuts the text apart, Query merges the pairs, and Address::with joins the parts again.
 * getPicUrl first works out the size for a type, then rewrites the address itself or wraps it in
 * one for an image host. The functions share no changing state.
 */
#include "readerready/DEUtil.h"

#include "core/Percent.h"
#include "settings/Servers.h"
#include "ui/view/Theme.h"
#include "util/DeviceInfo.h"

#include <QFileInfo>
#include <QRandomGenerator>
#include <QtEndian>

namespace DEUtil {

namespace {

const QString kLocalScheme = "Local://";

/// By type.
const QStringList kExtensions{"epub", "txt", "doc", "docx", "ppt", "pptx", "xls", "xlsx", "pdf"};

/// Keys and values in their order, each key once.
class Query {
public:
    // A known key gets its new value in its old place, so the order of the query holds: "a=1",
    // "b=2" and then a set to 3 gives "a=3", "b=2".
    void set(const QString& key, const QString& value)
    {
        if (const auto found = std::ranges::find(pairs_, key, &Pair::first); found != pairs_.end())
            found->second = value;
        else
            pairs_.append({key, value});
    }

    QStringList pieces() const
    {
        QStringList pieces;
        for (const auto& [key, value] : pairs_)
            pieces.append(key + '=' + value);
        return pieces;
    }

private:
    using Pair = std::pair<QString, QString>;
    QList<Pair> pairs_;
};

/// Taken apart as text, so that what is not changed keeps its escapes.
struct Address {
    explicit Address(const QString& url)
        : base(url.section('#', 0, 0).section('?', 0, 0)), fragment(url.mid(url.section('#', 0, 0).size())),
          pieces(url.section('#', 0, 0).section('?', 1).split('&', Qt::SkipEmptyParts))
    {
    }

    QString with(const QStringList& query) const { return base + '?' + query.join('&') + fragment; }

    QString base;
    /// With its "#".
    QString fragment;
    QStringList pieces;
};

struct PictureSize {
    int width = 0;
    int height = 0;
    /// How the service fits the picture: 'y' and 's' to both sides, 'x' to the width alone.
    char form = 's';
};

// Sizes that pass through `pixels` follow the screen's scale and are cut to whole numbers; plain
// numbers are sent as they stand. For a width of 320 points at scale 2, type 6 with three pictures
// gives 640 / 3, so 213. A count below 1 is taken as 1, which avoids dividing by zero. `hasQuery`
// matters to type 2 alone.
PictureSize sizeOfType(int type, int count, bool hasQuery)
{
    const auto pixels = [](double points, double parts = 1) { return int(points * Metric::scale() / parts); };
    // The screen is always upright.
    const double width = Metric::screenWidth;
    switch (type) {
    case 0:
    case 1: return {pixels(width, 2), pixels(Metric::screenHeight, 3), type == 0 ? 'y' : 's'};
    case 2: return {pixels(width, 5), pixels(width, 5), hasQuery ? 'y' : 's'};
    case 3: return {pixels(width), 0, 'x'};
    case 4: return {pixels(134), pixels(108), 'y'};
    case 5: return {200, 280, 'y'};
    case 6:
    case 7: return {pixels(width, std::max(count, 1)), 0, 'x'};
    case 8: return {192, 140, 'y'};
    case 10:
    case 11: return {640, 88, 'y'};
    case 12: return {pixels(34), pixels(34), 'y'};
    case 13:
    case 15:
    case 16: return {66, 66, 's'};
    case 14: return {66, 94, 'y'};
    case 17: return {120, 120, 'y'};
    case 18: return {99, 99, 'y'};
    case 19: return {120, 90, 'y'};
    case 20: return {102, 135, 'y'};
    default: return {};
    }
}

QString serviceHost()
{
    // The authority keeps a port, which host() would drop. It is empty when no server address is
    // set.
    return QUrl(Servers::address(Server::Reading)).authority();
}

// An earlier "param" or "axis", in whatever case, is dropped before the new ones are set. With 120
// by 120 and 'y', "id=7&param=10y10" becomes "id=7&axis=2&param=120y120". Pieces without "=" move
// to the end of the query.
QString resizedByItsHost(const QString& url, PictureSize size)
{
    const Address address(url);
    Query query;
    QStringList bare;
    for (const QString& piece : address.pieces) {
        const QString key = piece.section('=', 0, 0);
        if (!piece.contains('='))
            bare.append(piece);
        else if (key.toLower() != "param" && key.toLower() != "axis")
            query.set(key, piece.section('=', 1));
    }
    if (size.form != 'x')
        query.set("axis", "2");
    query.set("param", QString::number(size.width) + size.form + QString::number(size.height));
    return address.with(query.pieces() + bare);
}

QString resizedByAShard(const QString& url, PictureSize size)
{
    // From 0 to 23, as a letter from a to c and a digit from 1 to 8: 13 gives "b6". The draw is
    // random, so the same picture can get another address at the next call.
    const int shard = QRandomGenerator::global()->bounded(24);
    const QString start = QString("http://%1%2.img.").arg(QChar('a' + shard / 8)).arg(shard % 8 + 1) + serviceHost();
    const QString source = "&gif=0&limit=0&cgra=TOP_CENTER&url=" + Percent::encodeForm(url);
    if (size.form == 'x')
        return start + "/image?w=" + QString::number(size.width) + source;
    // `source` is added after the arg calls, because escapes in it such as "%2F" would be taken
    // for place markers. Each marker stands twice in the pattern, and arg fills both.
    return start + QString("/image?w=%1&h=%2&cw=%1&ch=%2").arg(size.width).arg(size.height) + source + "&sbc=0&fill=0";
}

std::pair<Columns, Columns> partitioned(const Columns& columns, auto isFirst)
{
    // Both halves keep the order of the input.
    std::pair<Columns, Columns> parts;
    std::ranges::partition_copy(columns, std::back_inserter(parts.first), std::back_inserter(parts.second), isFirst);
    return parts;
}

} // namespace

std::optional<Mid> getMid()
{
    return std::nullopt;
}

QString getMidStr(const Mid& mid)
{
    // Eight lower-case hex digits with leading zeros: the bytes 0, 0, 1 and 42 give "0000012a".
    return QString("%1").arg(getMidInDecimal(mid), 8, 16, QChar('0'));
}

QString getXmidStr(Mid mid)
{
    // The mask is the last byte of the identity, which must not be empty. `mid` is a copy, so the
    // caller's id stays unmasked.
    const char key = DeviceInfo::uniqueDeviceIdentifier().toUtf8().back();
    for (quint8& byte : mid)
        byte ^= key;
    return getMidStr(mid);
}

quint32 getMidInDecimal(const Mid& mid)
{
    // The first byte is the highest, whatever the byte order of the machine.
    return qFromBigEndian<quint32>(mid.data());
}

QString getMidStr()
{
    const auto mid = getMid();
    return mid ? getMidStr(*mid) : QString();
}

QString getXmidStr()
{
    const auto mid = getMid();
    return mid ? getXmidStr(*mid) : QString();
}

quint32 getMidInDecimal()
{
    return getMidInDecimal(getMid().value_or(Mid()));
}

std::optional<QString> getKemlinNoteAuthedUrl(const QString&)
{
    return std::nullopt;
}

QString getPicUrl(const QString& url, int type, int count)
{
    // With an empty host, the test for the picture host below would match any address that
    // contains "pic.".
    if (url.isEmpty() || serviceHost().isEmpty())
        return url;
    const PictureSize size = sizeOfType(type, count, url.contains('?'));
    if (url.contains("pic." + serviceHost()))
        return resizedByItsHost(url, size);
    return getKemlinNoteAuthedUrl(url).value_or(resizedByAShard(url, size));
}

QString appendQuery2Url(const QString& url, const QStringList& pairs)
{
    if (pairs.isEmpty())
        return url;
    const Address address(url);
    Query query;
    // The old pieces go first, so a new pair overrides its key in place: "a=1&b=2" with "a=3" and
    // "c=4" gives "a=3&b=2&c=4". A piece without "=" gains one, and a piece with a blank key is
    // dropped.
    for (const QString& piece : address.pieces + pairs) {
        if (const QString key = piece.section('=', 0, 0).trimmed(); !key.isEmpty())
            query.set(key, piece.section('=', 1).trimmed());
    }
    return address.with(query.pieces());
}

QString appendQuery2Url(const QString& url, const QString& query)
{
    return query.isEmpty() ? url : appendQuery2Url(url, query.split('&'));
}

QMap<QString, QString> getUrlParams(const QString& url)
{
    QMap<QString, QString> parameters;
    for (const Address address(url); const QString& piece : address.pieces) {
        // "a=b=c" splits into three parts and is passed over. Of a repeated key, the last value
        // stays.
        if (const QStringList parts = piece.split('='); parts.size() == 2)
            parameters.insert(parts[0], parts[1]);
    }
    return parameters;
}

QString appendBase2RelativeUrl(const QString& url)
{
    if (url.isEmpty() || !QUrl(url).host().isEmpty())
        return url;
    return serviceHost() + (url.startsWith('/') ? url : '/' + url);
}

bool isLocalURL(const QString& url)
{
    return url.startsWith(kLocalScheme);
}

QString localURLFromPath(const QString& path)
{
    return kLocalScheme + path;
}

QStringList idsFromColumns(const Columns& columns)
{
    QStringList ids;
    std::ranges::transform(columns, std::back_inserter(ids), &Column::entryId);
    return ids;
}

std::pair<Columns, Columns> selectBookColumns(const Columns& columns)
{
    return partitioned(columns, &Column::isBookColumn);
}

std::pair<Columns, Columns> selectServerColumns(const Columns& columns)
{
    return partitioned(columns, std::not_fn(&Column::isLocalColumn));
}

Columns insertServerColumns(const Columns& server, const std::vector<std::optional<Column>>& local)
{
    Columns merged;
    auto next = server.begin();
    // An empty place is a gap. Server entries S1, S2, S3 and the local places A, gap, B give A,
    // S1, B, S2, S3; without server entries the result is A, B.
    for (const std::optional<Column>& place : local) {
        if (place)
            merged.push_back(*place);
        else if (next != server.end())
            merged.push_back(*next++);
    }
    merged.insert(merged.end(), next, server.end());
    return merged;
}

QString fileExtensionOfColumn(const Column& column)
{
    // value() answers an empty text for an index outside the list, where at() would stop the
    // program in a debug build.
    return kExtensions.value(int(column.fileType));
}

int fileTypeForFileName(const QString& fileName)
{
    // The position in kExtensions is the type, so its order must stay in step with the file types
    // of the columns. Only the part after the last dot counts, in either case: "a.b.PDF" gives 8.
    return int(kExtensions.indexOf(QFileInfo(fileName).suffix().toLower()));
}

} // namespace DEUtil
