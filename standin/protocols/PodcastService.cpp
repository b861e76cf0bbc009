/*
 * Answers /carvile/act?m=podcast, with "mode" choosing between an article's text, a follow or
 * unfollow, a paged list of articles and an account's summary. Articles come from one fixed table
 * that every account shares. Except for an article's text, a request must name a store item that
 * is an account, or it gets "not found". Followers are kept in memory by account id, so what
 * follow() changes shows in the next info().
 */
#include "standin/protocols/PodcastService.h"

#include "core/Clock.h"
#include "standin/protocols/CommentService.h"
#include "standin/protocols/StoreService.h"
#include "standin/shop/Paging.h"

namespace standin {
namespace {

// The product, 259,200,000, is computed as an int before it is widened. Thirty days written the
// same way would overflow.
constexpr qint64 kThreeDays = 3 * 24 * 3600 * 1000;
// Added to the real followers, so an account nobody has followed here still shows 1280.
constexpr int kFormerFans = 1280;

struct Publication {
    QString title;
    QString brief;
    QString picture;
    /// "link" has a text of its own, "url" is the path of a page, and "book" an item's id.
    QString type;
    QString content;
};

// A row's position is the number at the end of its article's id and also sets its age, newest
// first. A row put in the middle renumbers those after it.
const QList<Publication> kPublications{
    {"第一本英文书怎么挑", "翻开任意一页，生词不超过五个，就是它了。", "shelf", "link",
     "<p>最常见的错误，是从一本<b>应该读</b>的书开始，而不是从一本<b>想读</b>的书开始。</p>"
     "<p>有个简单的办法：翻开任意一页，每遇到一个生词就弯起一根手指。读完这一页，一只手还没有用完，这本书就合适。</p>"
     "<p>读不下去就换一本。读完三本薄书，胜过把一本厚书的第一章读三遍。</p>"},
    {"本周荐书：灯塔看守人", "一座孤岛，一盏每晚都要点亮的灯。", "lighthouse", "book", "3001"},
    {"难书怎么读", "先读完，再读懂。", {}, "url", "/feed/articles/3"},
    {"雨的几种说法", "从 drizzle 到 downpour，雨越下越大。", "rain", "link",
     "<p><b>drizzle</b> 是毛毛雨，<b>shower</b> 是一阵就过去的雨，<b>downpour</b> 是倾盆大雨。</p>"
     "<p>It was only drizzling when we left, but we came home in a downpour.</p>"},
    {"borrow 还是 lend",
     "一个借进来，一个借出去。",
     {},
     "link",
     "<p>Can I <b>borrow</b> your pen? 是借进来；Can you <b>lend</b> me your pen? 是借出去。</p>"},
    {"不是我的那杯茶", "not my cup of tea：客气地说“不喜欢”。", "tea", "link",
     "<p>Opera is not really my cup of tea. 歌剧不太合我的口味。</p><p>这个说法几乎只用在否定句里。</p>"},
    {"在路上学的三个词", "journey、trip 和 travel 有什么不同？", "train", "link",
     "<p><b>journey</b> 是从一地到另一地的路程，<b>trip</b> 是去了又回来的一趟，<b>travel</b> 泛指旅行这件事。</p>"},
    {"写在开始", "每次只讲清一个小问题。", {}, "link", "<p>这里的文章都很短，等一杯水烧开的工夫就能读完。</p>"},
};

QJsonArray publicationsOf(const QString& accountId, const Request& request)
{
    QJsonArray list;
    for (const Publication& each : kPublications) {
        // Stays empty for a "link", whose text content() serves.
        const QString href = each.type == "book"  ? "kldict://book?id=" + each.content
                             : each.type == "url" ? request.origin + each.content
                                                  : QString();
        // list.size() is read before the append: the first article of account 12 is "12-0" and
        // dated now, the third is "12-2" and six days old.
        list.append(QJsonObject{
            {"id", QString("%1-%2").arg(accountId).arg(list.size())},
            {"podcastId", accountId},
            {"title", each.title},
            {"brief", each.brief},
            {"thumbnail", each.picture.isEmpty() ? QString() : StoreService::pictureUrl(request, each.picture)},
            {"time", Clock::milliseconds() - list.size() * kThreeDays},
            {"type", each.type},
            {"href", href}});
    }
    return list;
}

Reply content(const Request& request)
{
    // "12-3" gives row 3, whatever the account. A number past the end gives an empty Publication,
    // whose type fails the next test.
    const Publication publication = kPublications.value(request.query("id").section('-', -1).toInt());
    if (publication.type != "link")
        return Reply::notFound();
    const QString picture =
        QString("<p><img src='%1'></p>").arg(StoreService::pictureUrl(request, publication.picture));
    return Reply::html((publication.picture.isEmpty() ? QString() : picture) + publication.content);
}

} // namespace

PodcastService::PodcastService(StandIn& server)
    : server_(server), store_(*server.with<StoreService>([](StoreService& store) { return &store; }))
{
    server.route("/carvile/act?m=podcast", [this](const Request& request) {
        const QString mode = request.query("mode");
        // Comes before the lookup because an article's id, such as "12-3", is not the id of a
        // store item.
        if (mode == "content")
            return content(request);
        const ShopItem* account = store_.item(request.query("id"));
        if (!account || account->kind != ShopItem::Kind::Account)
            return Reply::notFound();
        if (mode == "follow" || mode == "unFollow")
            return follow(request, mode == "follow");
        // Any other mode, or none, gets the summary.
        return mode == "list" ? pageOf(publicationsOf(account->id, request), request) : info(request);
    });
}

Reply PodcastService::info(const Request& request)
{
    const QString id = request.query("id");
    const qsizetype comments =
        server_.with<CommentService>([&id](CommentService& service) { return service.commentsOn(id).size(); });
    // Odd ids get "dawn", even ones "city". A visitor without a user name is not "followed",
    // because follow() keeps empty names out of the sets.
    return Reply::json(QJsonObject{{"background", StoreService::pictureUrl(request, id.toInt() % 2 ? "dawn" : "city")},
                                   {"count", QJsonObject{{"follow", kFormerFans + followers_[id].size()},
                                                         {"article", kPublications.size()},
                                                         {"comment", comments}}},
                                   {"followed", followers_[id].contains(store_.accountOf(request))},
                                   {"owner", ownerOf(id)}});
}

Reply PodcastService::follow(const Request& request, bool follows)
{
    const QString user = store_.accountOf(request);
    if (user.isEmpty())
        return Reply::json(QJsonObject{{"code", 1}});
    // A set makes repeats harmless: following twice counts once, and unfollowing without having
    // followed changes nothing.
    if (follows)
        followers_[request.query("id")].insert(user);
    else
        followers_[request.query("id")].remove(user);
    return Reply::json(QJsonObject{{"code", 0}});
}

} // namespace standin
