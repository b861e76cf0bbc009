#include "standin/protocols/PeerService.h"

#include "core/Files.h"
#include "core/Json.h"
#include "standin/sharing/Pages.h"

#include <QCborMap>

namespace standin {

namespace {

using Arrival = SharingService::Arrival;

/// As it is written: Base64 in a link holds "+", which is no blank here.
QByteArray fieldOf(const QString& link, const QString& name)
{
    for (const QString& pair : link.section('?', 1).split('&')) {
        if (pair.section('=', 0, 0) == name)
            return QByteArray::fromPercentEncoding(pair.section('=', 1).toUtf8());
    }
    return {};
}

QString lines(QStringList texts)
{
    texts.removeAll(QString());
    return texts.join('\n');
}

QString inScene(const QString& app, bool timeline)
{
    return timeline ? app + "朋友圈" : app;
}

Arrival fromLink(const QString& app, const QString& link)
{
    const auto field = [&](const char* name) { return fieldOf(link, name); };
    const QByteArray picture = field("image").isEmpty() ? field("thumb") : field("image");
    return {inScene(app, field("scene") == "1"),
            lines({field("title"), field("description"), field("url"), field("preview_url"),
                   picture.isEmpty() ? field("text") : ""}),
            QByteArray::fromBase64(picture, QByteArray::Base64UrlEncoding)};
}

Arrival fromRecord(const QByteArray& bytes)
{
    const QCborValue record = QCborValue::fromCbor(bytes);
    const QCborValue request = record["dictInfoData"];
    const bool isIntroduced = record["dictInfoApp"][request["fromAppID"].toString()]["appName"].isString();
    if (request["type"] != 1 || request["toAppID"] != "breloopenapi" || !isIntroduced)
        return {};
    const QCborValue message = request["message"];
    return {inScene("Brelo", request["scene"] == 1),
            lines({request["text"].toString(), message["title"].toString(), message["description"].toString()}),
            message["mediaObject"]["imageData"].toByteArray()};
}

PeerService::Handover answerAsBrelo(const QByteArray& bytes, int code)
{
    QCborMap record = QCborValue::fromCbor(bytes).toMap();
    const QString app = record.value("dictInfoData")["fromAppID"].toString();
    record[QString("dictInfoData")] =
        QCborMap{{"type", 3}, {"fromAppID", "breloopenapi"}, {"toAppID", app}, {"code", code}};
    return {app + "://product=brelo", record.toCborValue().toCbor()};
}

PeerService::Handover handoverOf(const Request& request)
{
    return {request.part("link"), request.part("record")};
}

} // namespace

PeerService::PeerService(StandIn& server) : server_(server)
{
    server.route("/peers/look", [this](const Request& request) {
        const Wish wish = look(handoverOf(request));
        return Reply::json(QJsonObject{{"target", wish.content.target},
                                       {"text", wish.content.text},
                                       {"picture", QString(wish.content.picture.toBase64())},
                                       {"isLogin", wish.isLogin}});
    });
    server.route("/peers/answer", [this](const Request& request) {
        const Handover back =
            answer(handoverOf(request), request.part("agree") == "1" ? Verdict::Agree : Verdict::Cancel);
        return Reply::json(QJsonObject{{"link", back.link}, {"record", QString(back.record.toBase64())}});
    });
}

PeerService::Wish PeerService::look(const Handover& given) const
{
    const QString& link = given.link;
    if (link == "breloopenapi://product=brelo")
        return {fromRecord(given.record)};
    if (link.startsWith("weixinopenapi://send?") && fieldOf(link, "appid") == SharingService::kWeixinAppId)
        return {fromLink("微信", link)};
    if (link.startsWith("mobileqqopenapi://send?") && fieldOf(link, "appid") == SharingService::kQQAppId)
        return {fromLink("QQ", link)};
    if (link.startsWith("mobileqqopenapi://authorize?") || link.startsWith("sinaweibo://authorize?"))
        return {{link.startsWith("sina") ? "新浪微博" : "QQ", "允许 Kemlin词典 使用你的账号吗？"}, true};
    if (link.startsWith("memvodictfav://favorite.kldict/")) {
        return {{"Memvo 收藏", lines({QByteArray::fromBase64(fieldOf(link, "title")),
                                      QByteArray::fromBase64(fieldOf(link, "content"))})}};
    }
    if (link.startsWith("memvodictfav://view_favorite.kldict")) {
        QStringList titles;
        for (const Arrival& arrival : server_.with<SharingService>([](auto& service) { return service.arrivals; })) {
            if (arrival.target.startsWith("Memvo"))
                titles.append(arrival.text.section('\n', 0, 0));
        }
        return {{"Memvo", titles.isEmpty() ? "还没有笔记" : titles.join('\n')}, true};
    }
    return {};
}

PeerService::Handover PeerService::answer(const Handover& given, Verdict verdict)
{
    const Wish wish = look(given);
    if (wish.content.target.isEmpty())
        verdict = Verdict::Fail;
    if (verdict == Verdict::Agree && !wish.isLogin)
        server_.with<SharingService>([&](auto& service) { service.arrivals.append(wish.content); });

    const int code = verdict == Verdict::Agree ? 0 : verdict == Verdict::Cancel ? -2 : -3;
    const QString scheme = given.link.section("://", 0, 0);
    if (scheme == "breloopenapi")
        return answerAsBrelo(given.record, code);
    if (scheme == "memvodictfav")
        return {fieldOf(given.link, "scheme") + "://"};
    Percent::Fields fields{{"state", fieldOf(given.link, "state")}, {"code", QString::number(code)}};
    if (verdict == Verdict::Agree && wish.isLogin)
        fields += grant(scheme);
    return {fieldOf(given.link, "return") + "://answer?" + Percent::query(fields)};
}

Percent::Fields PeerService::grant(const QString& scheme)
{
    if (scheme != "sinaweibo")
        return {{"openid", kQQOpenId}, {"access_token", *qqTokens_.insert(randomId())}};
    const QJsonObject granted = server_.with<SharingService>([](auto& service) { return service.sina.grant(); });
    Percent::Fields fields;
    for (const QString& name : granted.keys())
        fields.append({name, Json::text(granted[name])});
    return fields;
}

bool PeerService::hasGranted(const QString& service, const QString& token) const
{
    if (service == "tsina")
        return server_.with<SharingService>([&](auto& sharing) { return sharing.sina.knows(token); });
    return service == "cqq" && qqTokens_.contains(token);
}

bool PeerService::install(const QString& dataFolder, const QString& program)
{
    // By a link, because xdg-open cannot start a program whose path holds a blank.
    const QString link = dataFolder + "/kemlin-standin-peer";
    const QString entry = "[Desktop Entry]\nType=Application\nNoDisplay=true\nName=Stand-in\nExec=" + link + " %u\n";
    QString table = "[Default Applications]\n";
    for (const QString& scheme : kSchemes)
        table += "x-scheme-handler/" + scheme + "=kemlin-standin-peer.desktop\n";
    return QFile::link(program, link) &&
           Files::write(dataFolder + "/applications/kemlin-standin-peer.desktop", entry.toUtf8()) &&
           Files::write(dataFolder + "/applications/mimeapps.list", table.toUtf8());
}

} // namespace standin
