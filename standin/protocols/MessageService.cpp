#include "standin/protocols/MessageService.h"

#include "core/Clock.h"

namespace standin {

namespace {

constexpr int kWeeks = 24;
constexpr std::pair<const char*, const char*> kTips[] = {
    {"每天十分钟", "少量多次比一次背完记得更牢。把单词加入复习计划，到时间会提醒您。"},
    {"没有网络也能翻译", "在“设置 › 离线词典”里下载中英离线翻译包，出门也能看懂大意。"},
    {"在句子里记单词", "查词时读一读例句，再试着自己造一个。用过一次的词不容易忘。"},
    {"复制就能查词", "打开“复制查词”，阅读时复制一个单词，释义就会出现在桌面通知里。"},
};

Reply listMessages(const Request& request)
{
    const int below = request.query("startId").isEmpty() ? kWeeks + 1 : request.query("startId").toInt();
    QJsonArray messages;
    for (int id = std::min(below - 1, kWeeks); id > 0 && messages.size() < request.query("len").toInt(); --id) {
        const auto& [title, content] = kTips[id % std::size(kTips)];
        messages.append(QJsonObject{{"id", id},
                                    {"title", QString("第 %1 周：%2").arg(id).arg(title)},
                                    {"content", content},
                                    {"date", Clock::today().addDays(7 * (id - kWeeks)).toString(Qt::ISODate)}});
    }
    return Reply::json(QJsonObject{{"messages", messages}});
}

} // namespace

MessageService::MessageService(StandIn& server)
{
    server.route("/carvile/act?m=msg", listMessages);
}

} // namespace standin
