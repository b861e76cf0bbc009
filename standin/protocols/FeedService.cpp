#include "standin/protocols/FeedService.h"

#include "core/Files.h"
#include "core/Json.h"
#include "core/Paths.h"
#include "standin/protocols/AdService.h"

namespace standin {
namespace {

constexpr int kArticlesPerDay = 9;

const char kArticlePage[] = R"(<!doctype html><html lang="zh-CN"><meta charset="utf-8"><title>%1</title>
<style>
body { margin: 0 0 32px; font: 15px/23px Inter, "Noto Sans CJK SC", sans-serif; color: #757370 }
img { display: block; width: 100%; aspect-ratio: 1.6 }
h1, p { margin: 6px 20px 0 }
[lang=en] { margin-top: 20px; font: 17px/26px "Noto Serif CJK SC", serif; color: #4E4C4A }
h1[lang=en] { font-size: 22px; line-height: 30px; font-weight: bold }
</style>%2)";

std::optional<QByteArray> readServed(const QString& name)
{
    const auto path = Files::inside(QDir::cleanPath(Paths::resources() + "/../packs/home"), name);
    return path ? Files::read(*path) : std::nullopt;
}

QJsonValue pictureAddress(const QString& origin, const QJsonValue& text)
{
    const QString name = text["picture"].toString();
    return name.isEmpty() ? QJsonValue() : origin + "/feed/pictures/" + name + ".png";
}

QJsonObject entryOf(const QString& origin, const QJsonValue& text)
{
    return {
        {"title", text["en"]}, {"summary", text["zh"]}, {"image-mobile", pictureAddress(origin, text)}, {"version", 1}};
}

QJsonObject storeCard(const Request& request, QDate day)
{
    constexpr std::array<const char*, 4> kBooks[] = {
        {"3001", "lighthouse", "The Lighthouse Keeper", "新书：灯塔看守人"},
        {"1001", "sea", "Moby-Dick", "免费读《白鲸》全本"},
        {"2001", "dawn", "300 Tang Poems", "免费读《唐诗三百首》"}};
    const auto& [id, picture, en, zh] = kBooks[day.toJulianDay() % std::size(kBooks)];
    QJsonObject card = entryOf(request.origin, QJsonObject{{"en", en}, {"zh", zh}, {"picture", picture}});
    card["type"] = "云图书";
    card["url"] = QString("kldict://carvile/detail?id=") + id;
    return card;
}

Reply picture(const Request& request)
{
    const auto file = readServed(request.path.section('/', -1));
    return file ? Reply::file(request, *file, "image/png") : Reply::notFound();
}

Reply appList(const Request& request)
{
    const QJsonObject app{{"packageName", "org.example.starmap"},
                          {"appName", "口袋星图"},
                          {"description", "抬头认星座，顺便记住它们的英文名"},
                          {"homepage-image", request.origin + "/feed/pictures/camp.png"},
                          {"url", "https://example.org/starmap"}};
    return Reply::json(QJsonObject{{"data", QJsonArray{app}}, {"positions", QJsonArray{5}}});
}

} // namespace

FeedService::FeedService(StandIn& server) : server_(server)
{
    server.route("/infoline", [this](const Request& request) { return infoline(request); });
    server.route("/feed/articles/", [this](const Request& request) { return article(request); });
    server.route("/feed/pictures/", picture);
    server.route("/appapi/applist", appList);
}

QJsonArray FeedService::texts(const QString& kind)
{
    if (texts_.isEmpty())
        texts_ = Json::parse(readServed("feed.json").value_or(QByteArray())).toObject();
    return texts_.value(kind).toArray();
}

Reply FeedService::infoline(const Request& request)
{
    const QDate day = QDate::fromString(request.query("date"), Qt::ISODate);
    const QJsonArray sentences = texts("sentences");
    if (!day.isValid() || sentences.isEmpty())
        return {.status = day.isValid() ? 500 : 400};

    QJsonArray entries;
    const auto add = [&](QJsonObject entry, const QString& style) {
        const QTime time = QTime(8, 0).addSecs(-600 * static_cast<int>(entries.size()));
        entry["id"] = day.toString("yyyyMMdd").toLongLong() * 100 + entries.size();
        entry["time"] = day.toString("yyyyMMdd") + time.toString("HHmmss");
        entry["style"] = style;
        entries.append(entry);
    };
    const QJsonValue sentence = sentences[day.toJulianDay() % sentences.size()];
    QJsonObject daily = entryOf(request.origin, sentence);
    daily["type"] = "每日一句";
    daily["voice"] = request.origin + "/dictvoice?type=2&audio=" + Percent::encode(sentence["en"].toString());
    add(daily, "daily");

    QStringList slides = {"2ndframe", "3rdframe"};
    for (int index = 0; index < kArticlesPerDay; ++index) {
        const QJsonObject entry = articleEntry(request.origin, day.toJulianDay() * kArticlesPerDay + index);
        add(entry, !slides.isEmpty() && entry["image-mobile"].isString() ? slides.takeFirst() : "article");
    }
    add(storeCard(request, day), "book");
    const QJsonArray top = server_.with<AdService>([&](auto& ads) { return ads.animationPlans(request.origin); });
    return Reply::json(QJsonObject{{day.toString(Qt::ISODate), entries}, {"top", top}});
}

QJsonObject FeedService::articleEntry(const QString& origin, qint64 number)
{
    const QJsonArray articles = texts("articles");
    const QJsonValue text = articles[number % articles.size()];
    QJsonObject entry = entryOf(origin, text);
    entry["type"] = text["source"];
    entry["url"] = origin + "/feed/articles/" + QString::number(number % articles.size());
    return entry;
}

Reply FeedService::article(const Request& request)
{
    const QJsonValue text = texts("articles").at(request.path.section('/', -1).toInt());
    if (!text.isObject())
        return Reply::notFound();
    const auto escaped = [](const QJsonValue& value) { return value.toString().toHtmlEscaped(); };
    const QJsonValue image = pictureAddress({}, text);
    QString body = image.isString() ? "<img alt='' src='" + image.toString() + "'>" : QString();
    body += "<h1 lang=en>" + escaped(text["en"]) + "</h1><p>" + escaped(text["zh"]);
    for (const QJsonValue& paragraph : text["paragraphs"].toArray())
        body += "<p lang=en>" + escaped(paragraph[0]) + "<p>" + escaped(paragraph[1]);
    return Reply::html(QString(kArticlePage).arg(escaped(text["source"]), body));
}

} // namespace standin
