/*
 * Serves three small pages through one helper and keeps no state: a search that only echoes its
 * words, a fixed agreement, and a sentence with what TranslationService makes of it.
 */
#include "standin/protocols/ReaderPageService.h"

#include "standin/protocols/TranslationService.h"
#include "standin/sharing/Pages.h"

namespace standin {
namespace {

// Both texts go into a single arg() call, so a "%2" typed into a search is not taken for a
// placeholder.
Reply page(const QString& title, const QString& heading, const QString& text)
{
    return plainPage(title, QString("<h1>%1</h1><p>%2</p><small>这是本机的替身服务</small>")
                                .arg(heading.toHtmlEscaped(), text.toHtmlEscaped()));
}

} // namespace

ReaderPageService::ReaderPageService(StandIn& server)
{
    server.route("/html/search.atom", [](const Request& request) {
        static const QMap<QString, QString> engines = {{"baidubaike", "百度百科"}, {"wikipedia", "维基百科"}};
        // An unknown "from" gets the general title.
        const QString engine = engines.value(request.query("from"), "网络搜索");
        return page(engine, request.query("search"), engine + "的结果会显示在这里。");
    });
    server.route("/agree/iphone", [](const Request&) {
        return page("用户协议", "用户协议", "书籍仅供个人阅读。高亮、备注和书签只保存在你的设备上。");
    });
    server.route("/dp/fy", [&server](const Request& request) {
        const QString text = request.query("i");
        // Without a value, the page shows a fixed message.
        const auto translation =
            server.with<TranslationService>([&](auto& service) { return service.translate(text); });
        return page("句子翻译", text, translation.value_or("暂时无法翻译"));
    });
}

} // namespace standin
