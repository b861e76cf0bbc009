/*
 * Plays five sharing services and a short-link service on one server. Each service's handlers sit
 * behind its own gate object, check what was sent and append it to arrivals, which arrivalsPage()
 * shows. Corvane and Memvo take a picture first and hand back its address, and the later post is
 * matched to it by that address; the others receive picture and text together. links_ and
 * pictures_ are addressed by position, so entries must not be removed or reordered.
 * configuration() gives the client the matching hosts and keys.
 */
#include "standin/protocols/SharingService.h"

#include "standin/sharing/Pages.h"

#include <QCryptographicHash>

namespace standin {

namespace {

// Handed out by configuration() and used again by partnerPage(), so both sides sign with the same
// key.
constexpr auto kPartnerKey = "standinpartner01";
constexpr auto kRenrenAppId = "100001";
// Serves as route, as start of the addresses from keepPicture() and, unescaped, as part of the
// pattern in pictureIn(). It must end in a slash and hold no character special to regular
// expressions.
constexpr auto kPictures = "/shared/pictures/";

const Reply kBadRequest{.status = 400, .body = "Bad request"};

// Looks only at the start and end markers, which is enough to refuse an empty or cut-off upload.
bool isJpeg(const QByteArray& bytes)
{
    return bytes.startsWith("\xFF\xD8") && bytes.endsWith("\xFF\xD9");
}

// "/s/12" gives 12. An ending that is no number gives 0, the first entry.
int numberAtEnd(const Request& request)
{
    return request.path.section('/', -1).toInt();
}

Reply created()
{
    return Reply::json(QJsonObject{{"id", randomId()}});
}

} // namespace

SharingService::SharingService(StandIn& server)
    : corvane(server, {"Corvane微博", "corvane-key", "corvane secret", "/corvane/oauth/request_token",
                       "/corvane/oauth/authenticate", "/corvane/oauth/access_token", false,
                       Reply::json(QJsonObject{{"error", "授权已过期"}})}),
      tencent(server, {"腾讯微博", "tencent-key", "tencent secret", "/tencent/cgi-bin/request_token",
                       "/tencent/cgi-bin/authorize", "/tencent/cgi-bin/access_token", true,
                       Reply::json(QJsonObject{{"ret", 3}})}),
      memvo(server, {"Memvo", "memvo-key", "memvo secret", "/memvo/oauth/request_token", "/memvo/oauth/authorize",
                     "/memvo/oauth/access_token"}),
      sina(server, {"新浪微博", "1000000001", "sina secret", "/sina", true}),
      renren(server, {"人人网", "renren-key", "renren secret", "/renren", false, 200}), server_(server)
{
    addShortLinks();
    addSina();
    addCorvane();
    addTencent();
    addRenren();
    addMemvo();
    server.route("/sdk/log", [](const Request&) { return Reply(); });
    server.route("/partner/", [this](const Request& request) { return partnerPage(request); });
    server.route("/shared", [this](const Request&) { return arrivalsPage(); });
    // A number not handed out gives an image reply with an empty body, not "not found".
    server.route(kPictures, [this](const Request& request) {
        return Reply{.type = "image/jpeg", .body = pictures_.value(numberAtEnd(request))};
    });
}

QJsonObject SharingService::configuration() const
{
    const QString origin = server_.secureAddress();
    QJsonObject values{{"shortLinkHost", origin},
                       {"corvaneBreloHost", origin},
                       {"corvaneBreloAppId", kBreloAppId},
                       {"tencentWeixinAppId", kWeixinAppId},
                       {"tencentQQAppId", kQQAppId},
                       {"renrenAppId", kRenrenAppId},
                       {"partnerHost", origin + "/partner"},
                       {"partnerSigningKey", kPartnerKey}};
    // Fills four values per service, such as "sinaWeiboHost". Key and secret are read from the
    // gate itself, so the client is given the ones the gate holds.
    const auto add = [&](const QString& prefix, const QString& root, const auto& gate, const QString& callback) {
        values[prefix + "Host"] = origin + root;
        values[prefix + "ConsumerKey"] = gate.service().key;
        values[prefix + "ConsumerSecret"] = gate.service().secret;
        values[prefix + "CallbackUrl"] = callback;
    };
    add("sinaWeibo", "/sina", sina, origin + "/callback");
    // The callback here is the text "null", not a JSON null.
    add("corvaneWeibo", "/corvane", corvane, "null");
    add("tencentWeibo", "/tencent", tencent, "null");
    add("renren", "/renren", renren, {});
    add("Memvo", "/memvo", memvo, origin);
    return values;
}

// ---- The services

QString SharingService::shorten(const Request& request, const QString& link)
{
    // The number is taken after the append, so the first link is /s/0. The same link shortened
    // twice gets two numbers.
    links_.append(link);
    return request.origin + "/s/" + QString::number(links_.size() - 1);
}

void SharingService::addShortLinks()
{
    server_.route("/shorten", [this](const Request& request) {
        return Reply{.body = shorten(request, request.query("q")).toUtf8() + '\n'};
    });
    server_.route("/s/",
                  [this](const Request& request) { return Reply::redirect(links_.value(numberAtEnd(request))); });
}

void SharingService::addSina()
{
    // Registered on the server and not through the gate, so the handler compares the app key
    // itself.
    server_.route("/sina/short_url/shorten.json", [this](const Request& request) {
        if (request.query("source") != sina.service().key)
            return kBadRequest;
        return Reply::json(QJsonArray{QJsonObject{{"url_short", shorten(request, request.query("url_long"))}}});
    });
    sina.route("/statuses/update.json", [this](const Request& request) {
        arrivals.append({sina.service().title, request.form("status")});
        return created();
    });
    sina.route("/statuses/upload.json", [this](const Request& request) {
        // Tested before anything is appended, so a refused upload leaves no arrival.
        if (!isJpeg(request.part("pic")))
            return kBadRequest;
        arrivals.append({sina.service().title, request.part("status"), request.part("pic")});
        return created();
    });
}

void SharingService::addCorvane()
{
    corvane.route("/corvane/statuses/update.json", [this](const Request& request) {
        // The picture came earlier through upload.json, and the status carries its address. A
        // status without one arrives as text alone.
        arrivals.append({corvane.service().title, request.form("status"), pictureIn(request.form("status"))});
        return created();
    });
    corvane.route("/corvane/statuses/upload.json", [this](const Request& request) {
        const QString address = keepPicture(request, request.part("pic"));
        return address.isEmpty() ? kBadRequest : Reply::json(QJsonObject{{"upload_image_url", address}});
    });
    corvane.route("/corvane/account/update_profile_image.json", [this](const Request& request) {
        arrivals.append({corvane.service().title, "新的头像", request.part("image")});
        return created();
    });
    corvane.route("/corvane/friendships/create.json", [this](const Request& request) {
        arrivals.append({corvane.service().title, "关注 " + request.form("id")});
        return created();
    });
}

void SharingService::addTencent()
{
    const auto add = [this](const Request& request, const QString& content, const QByteArray& picture) {
        // The content must be the same in the query and in the body, with a client address and the
        // JSON format named as well. Otherwise "ret" is 1 and nothing arrives.
        const bool whole = content == request.query("content") && !request.query("clientip").isEmpty() &&
                           request.query("format") == "json";
        if (whole)
            arrivals.append({tencent.service().title, content, picture});
        return Reply::json(QJsonObject{{"ret", whole ? 0 : 1}});
    };
    // The handler holds its own copy of add, since the local one ends with this method while the
    // route lives on.
    tencent.route("/tencent/api/t/add",
                  [add](const Request& request) { return add(request, request.form("content"), {}); });
    tencent.route("/tencent/api/t/add_pic", [add](const Request& request) {
        return isJpeg(request.part("pic")) ? add(request, request.part("content"), request.part("pic")) : kBadRequest;
    });
}

void SharingService::addRenren()
{
    renren.route("/api", [this](const Request& request) {
        // Both calls share one address. A status is read from form fields and a photo from the
        // parts of a multipart body; a photo that is no JPEG ends in the error below.
        if (request.form("method") == "status.set" && request.form("app_id") == kRenrenAppId)
            arrivals.append({renren.service().title, request.form("status")});
        else if (request.part("method") == "photos.upload" && isJpeg(request.part("upload")))
            arrivals.append({renren.service().title, request.part("caption"), request.part("upload")});
        else
            return Reply::json(QJsonObject{{"error_msg", "无法识别的请求"}});
        return Reply::json(QJsonObject{{"result", 1}});
    });
}

void SharingService::addMemvo()
{
    memvo.route("/memvo/notes/open/note/create.json", [this](const Request& request) {
        const QString content = request.part("content");
        if (content.isEmpty())
            return kBadRequest;
        // The title may be empty, and the text then starts with a line break.
        arrivals.append({memvo.service().title, request.part("title") + '\n' + content, pictureIn(content)});
        return created();
    });
    memvo.route("/memvo/notes/open/resource/upload.json", [this](const Request& request) {
        const QString address = keepPicture(request, request.part("file"));
        return address.isEmpty() ? kBadRequest : Reply::json(QJsonObject{{"url", address}});
    });
}

QString SharingService::keepPicture(const Request& request, const QByteArray& picture)
{
    // The empty address is the sign of refusal, which the callers turn into a bad request.
    if (!isJpeg(picture))
        return {};
    pictures_.append(picture);
    return request.origin + kPictures + QString::number(pictures_.size() - 1);
}

QByteArray SharingService::pictureIn(const QString& text) const
{
    // Matches the path alone, so the host in front does not matter. Only the first address in a
    // text counts, and an unknown number gives no picture.
    static const QRegularExpression address(kPictures + QString(R"((\d+))"));
    const auto found = address.match(text);
    return found.hasMatch() ? pictures_.value(found.captured(1).toInt()) : QByteArray();
}

// ---- Pages

Reply SharingService::partnerPage(const Request& request) const
{
    const QString account = request.query("accountId");
    const QString device = request.query("deviceId");
    if (account.isEmpty() || device.isEmpty())
        return plainPage("电影票", "<p>请先登录");
    std::u16string joined = (account + device + kPartnerKey).toStdU16String();
    // Rotates left by the sum of the two first characters, modulo the length; both exist because
    // empty ids were turned away above. With account "a1", device "b2" and the 16-character key,
    // (97 + 98) % 20 is 15, so the first 15 characters move to the end. The client must do the
    // same before hashing.
    std::ranges::rotate(joined, joined.begin() + (account[0].unicode() + device[0].unicode()) % std::ssize(joined));
    const QByteArray digest =
        QCryptographicHash::hash(QString::fromStdU16String(joined).toUtf8(), QCryptographicHash::Md5);
    // toHex() writes lower case, so a signature in capitals does not match.
    const QString greeting =
        request.query("sign") == digest.toHex() ? "你好，" + request.query("nickName") : "签名不对";
    return plainPage(greeting.toHtmlEscaped(), "<p>" + greeting.toHtmlEscaped());
}

Reply SharingService::arrivalsPage() const
{
    constexpr qsizetype kLongestShown = 600;
    QString list = arrivals.isEmpty() ? "<p>还没有收到任何分享" : "";
    for (const Arrival& arrival : arrivals) {
        // Cut before escaping, so that the limit cannot split an entity such as "&amp;" in two.
        QString entry = "<hr><small>" + arrival.target + "</small><p style='white-space: pre-wrap'>" +
                        arrival.text.left(kLongestShown).toHtmlEscaped() + "</p>";
        // Embedded in the page because a picture that came along with its post has no address
        // under kPictures.
        if (!arrival.picture.isEmpty())
            entry += "<img alt='' src='data:image/jpeg;base64," + arrival.picture.toBase64() + "'>";
        // Puts the newest on top, which is why the heading is added after the loop.
        list.prepend(entry);
    }
    return plainPage("收到的分享", "<h1>收到的分享</h1>" + list);
}

} // namespace standin
