/*
 * Builds the small HTML pages that the OAuth gates show, and the random ids that they hand out as
 * tokens, codes and verifiers.
 */
#include "standin/sharing/Pages.h"

#include <QUuid>

standin::Reply standin::plainPage(const QString& title, const QString& body)
{
    return Reply::html(QString(R"(<!doctype html><html lang="zh"><meta charset="utf-8"><title>%1</title>
<meta name="viewport" content="width=device-width"><style>
body { margin: 24px auto; padding: 0 24px; max-width: 320px; font: 16px/22px Inter, sans-serif; color: #505050 }
input, button { box-sizing: border-box; width: 100%; height: 44px; margin: 0 0 12px; padding: 0 12px; font: inherit;
                border: 1px solid #DAD5CB; border-radius: 5px; background: white; color: inherit }
button:first-of-type { border: 0; background: #279AEC; color: white }
h1 { font-size: 18px } small { color: #A0A0A0 } img { max-width: 100% } p { overflow-wrap: anywhere }
</style>%2)")
                           .arg(title, body));
}

standin::Reply standin::consentPage(const QString& service)
{
    // The form has no action, so the browser posts to the address it is on, query included. The
    // second button has no name, so pressing it sends no "agree".
    return plainPage(service, QString(R"(<h1>%1</h1><p>允许 Kemlin词典 以你的名义发布内容吗？<form method="post">
<button name="agree" value="1" autofocus>授权</button><button>拒绝</button></form><small>这是本机的替身服务</small>)")
                                  .arg(service));
}

QString standin::randomId()
{
    // Id128 gives 32 hex digits without braces or dashes, so an id needs no escaping in a query.
    return QUuid::createUuid().toString(QUuid::Id128);
}
