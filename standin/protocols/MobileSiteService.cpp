#include "standin/protocols/MobileSiteService.h"

namespace standin {
namespace {

const char kUpdate[] = R"(<?xml version="1.0" encoding="UTF-8"?>
<update>
  <latestversion>%1</latestversion>
  <downloadurl>https://example.org/kemlin/download</downloadurl>
  <release_note>1. 查词更快，输入时就有释义&lt;br/&gt;2. 阅读器新增护眼的绿色纸张&lt;br/&gt;3. 单词本同步更稳定</release_note>
  <event_count_to_rate>30</event_count_to_rate>
</update>)";

} // namespace

MobileSiteService::MobileSiteService(StandIn& server)
{
    server.route("/softupdate", [this](const Request& request) { return softUpdate(request); });
    server.route("/feedback",
                 [](const Request& request) { return Reply{.status = request.form("comment").isEmpty() ? 400 : 200}; });
    server.route("/requestlog",
                 [](const Request& request) { return Reply{.status = request.query("nps").isEmpty() ? 400 : 200}; });
}

Reply MobileSiteService::softUpdate(const Request& request) const
{
    const QStringList running = request.query("keyfrom").split('.').mid(1, 3);
    const QString next = QString("%1.%2.0").arg(running.value(0)).arg(running.value(1).toInt() + 1);
    return Reply::xml(QString(kUpdate).arg(hasUpdate ? next : running.join('.')).toUtf8());
}

} // namespace standin
