/*
 * Keeps the comments of each item in memory, fills a list with prepared remarks when it is first
 * asked for, and puts new comments in front. Reading and adding share one route and both go
 * through commentsOn, so even an item's very first added comment lands on top of the prepared
 * ones. Comment ids come from one counter for all items.
 */
#include "standin/protocols/CommentService.h"

#include "core/Clock.h"
#include "standin/protocols/PodcastService.h"
#include "standin/protocols/StoreService.h"
#include "standin/shop/Paging.h"

namespace standin {
namespace {

constexpr qint64 kDay = 24 * 3600 * 1000;

struct Remark {
    QString from;
    int score;
    QString text;
};

const QList<Remark> kOnBooks{
    {"xiaoman@example.org", 5, "排版很舒服，长按就能查词，通勤路上读完了一半。"},
    {"海边的猫", 5, "每天读一点，不知不觉就读完了。"},
    {"linyi1990@example.org", 4,
     "内容不错。开头稍微有点难，熬过前两章就顺了；生词加进单词本，第二天复习一遍，记得比单独背牢得多。"},
    {"阿澈", 5, "下载之后没有网络也能看，很方便。"},
    {"Momo", 4, "Just the right length for a cup of coffee."},
    {"zhouzhou@example.org", 3, "希望以后能配上朗读。"},
    {"晚风", 5, "第二遍读，比第一遍喜欢。"},
    {"一页", 4, "适合睡前看，字号调大一点更好。"},
    {"teacherwu@example.org", 5, "推荐给了班上的学生。"},
};

/// Those without an author are the account's own.
const QList<Remark> kOnAccounts{
    {{}, 0, "@晚风  谢谢建议，下周就写。"},
    {"晚风", 0, "可以讲讲怎么挑第一本英文书吗？"},
    {"xiaoman@example.org", 0, "每天都来看，已经成习惯了。"},
    {"阿澈", 0, "配图真好看。"},
    {{}, 0, "欢迎留言，每一条我们都会读。"},
};

QJsonObject comment(int id, qint64 time, const QString& fromId, const Remark& remark)
{
    return {{"id", QString::number(id)},
            {"time", time},
            {"content", remark.text},
            {"score", remark.score},
            {"from", QJsonObject{{"id", fromId}, {"name", remark.from}}}};
}

} // namespace

CommentService::CommentService(StandIn& server)
    : store_(*server.with<StoreService>([](StoreService& store) { return &store; }))
{
    server.route("/carvile/act?m=comment", [this](const Request& request) {
        return request.query("mode") == "add" ? add(request) : pageOf(commentsOn(request.query("itemId")), request);
    });
}

QJsonArray& CommentService::commentsOn(const QString& itemId)
{
    // Must be asked before the next line, since operator[] inserts an empty list for an unknown
    // key. An id the store does not know gets that empty list.
    const bool isNew = !comments_.contains(itemId);
    QJsonArray& comments = comments_[itemId];
    const ShopItem* item = store_.item(itemId);
    if (!isNew || !item)
        return comments;

    const bool isAccount = item->kind == ShopItem::Kind::Account;
    // Books show as many remarks as they have ratings, up to the nine there are. With none the
    // loop below does not run, so its remainder never divides by zero.
    const QList<Remark> remarks = isAccount ? kOnAccounts : kOnBooks.mid(0, item->ratings);
    for (qsizetype age = 0; age < remarks.size(); ++age) {
        // Books start at different remarks: item 3001 with nine ratings begins at 3001 % 9 = 4,
        // the one from Momo. Accounts keep the written order, because their remarks answer each
        // other.
        const Remark& remark = remarks[isAccount ? age : (age + itemId.toInt()) % remarks.size()];
        // The ages grow as 1, 2, 5, 10 and 17 days, so appending keeps the list newest first.
        comments.append(comment(++lastId_, Clock::milliseconds() - (1 + age * age) * kDay,
                                remark.from.isEmpty() ? PodcastService::ownerOf(itemId) : remark.from, remark));
    }
    return comments;
}

Reply CommentService::add(const Request& request)
{
    const QString account = store_.accountOf(request);
    const Remark remark{request.query("fromName"), request.query("score").toInt(), request.query("content")};
    // Needs a login, a known item and a text that is more than blanks. A refusal shows in the code
    // of the JSON answer, not in the HTTP status.
    const bool accepted =
        !account.isEmpty() && store_.item(request.query("itemId")) && !remark.text.trimmed().isEmpty();
    if (accepted) {
        QJsonArray& comments = commentsOn(request.query("itemId"));
        comments.prepend(comment(++lastId_, Clock::milliseconds(), account, remark));
    }
    return Reply::json(QJsonObject{{"code", accepted ? 0 : 1}});
}

} // namespace standin
