/*
 * Keeps a ledger of coin changes for each account and serves the pages that spend or add coins. A
 * balance is not stored anywhere but summed from the ledger, so booking an entry is the one way to
 * change it. Who has bought what is kept by the store, which also tells the account behind a
 * request. A finished purchase or recharge answers with a page that sends the browser back into
 * the app.
 */
#include "standin/protocols/CoinService.h"

#include "core/Clock.h"
#include "standin/protocols/StoreService.h"

namespace standin {
namespace {

// In hundredths, like all amounts here: a gift of 20 coins, and recharges of 10, 30 or 100.
constexpr qint64 kWelcomeGift = 2000;
constexpr qint64 kRecharges[] = {1000, 3000, 10000};

QString coins(qint64 hundredths)
{
    return QString::number(double(hundredths) / 100, 'f', 2) + " 金币";
}

// Title and body go in as HTML, so callers must escape plain text first. Passing both to one arg
// call keeps a "%2" inside the title from being taken for a placeholder.
Reply page(const QString& title, const QString& body)
{
    return Reply::html(QString(R"(<!doctype html><html lang="zh"><meta charset="utf-8"><title>%1</title>
<meta name="viewport" content="width=device-width"><style>
body { margin: 40px auto; padding: 0 24px; max-width: 320px; font: 16px/24px Inter, sans-serif; color: #505050;
       text-align: center }
h1 { font-size: 20px } img { width: 120px } small { color: #A0A0A0 }
button, a { display: block; width: 100%; margin: 12px 0; padding: 10px 0; border: 0; border-radius: 5px; font: inherit;
            background: #279AEC; color: white; text-decoration: none; cursor: pointer }
</style><h1>%1</h1>%2<small>这是演示用的页面，不会产生任何费用。</small>)")
                           .arg(title, body));
}

// The browser follows the link by itself after a second; the visible link is there in case it does
// not.
Reply backToApp(const QString& title, const QString& link)
{
    return page(title,
                QString(R"(<meta http-equiv="refresh" content="1; url=%1"><a href="%1">返回应用</a>)").arg(link));
}

} // namespace

// The reference is kept for good, so the store must stay at its address for as long as this
// service is used.
CoinService::CoinService(StandIn& server)
    : store_(*server.with<StoreService>([](StoreService& store) { return &store; }))
{
    server.route("/carvile/act?m=coin", [this](const Request& request) {
        const QString account = store_.accountOf(request);
        if (account.isEmpty())
            return Reply{.status = 403, .body = "Not logged in"};
        return request.query("mode") == "history" ? Reply::json(historyOf(account))
                                                  : Reply::json(QJsonObject{{"coin", balanceOf(account)}});
    });
    server.route("/chongzhi/", [this](const Request& request) {
        const QString account = store_.accountOf(request);
        if (account.isEmpty())
            return page("尚未登录", "<p>请回到应用，登录后再试。</p>");
        return request.path.endsWith("/confirm.html") ? rechargePage(request, account) : payPage(request, account);
    });
    store_.addMethod("downloadHistory", [this](const Request& request, const QJsonObject&) {
        return store_.listOf(store_.downloadsOf(store_.accountOf(request)), request);
    });
}

QJsonArray& CoinService::historyOf(const QString& account)
{
    if (!histories_.contains(account)) {
        // The empty history has to be inserted before the gift is booked: book calls historyOf
        // again, and without the entry the two would call each other forever.
        histories_.insert(account, {});
        book(account, kWelcomeGift);
    }
    return histories_[account];
}

qint64 CoinService::balanceOf(const QString& account)
{
    qint64 balance = 0;
    for (const QJsonValue& change : std::as_const(historyOf(account)))
        balance += change["coin"].toInteger();
    return balance;
}

// Negative amounts spend. Nothing is checked here, so callers must compare with the balance first.
// Order numbers are shared by all accounts, and the first is 42.
void CoinService::book(const QString& account, qint64 amount)
{
    QJsonArray& history = historyOf(account);
    history.prepend(QJsonObject{{"id", ++lastOrder_}, {"time", Clock::milliseconds()}, {"coin", amount}});
}

Reply CoinService::payPage(const Request& request, const QString& account)
{
    const ShopItem* item = store_.item(request.query("id"));
    if (!item)
        return Reply::notFound();
    // Rounded, because 19.99 * 100 falls just below 1999 in a double and would be cut to 1998.
    const qint64 price = qRound64(item->amount * 100);
    const bool affordable = price <= balanceOf(account);
    // The check for an earlier purchase keeps a form that is sent twice from charging twice.
    if (request.method == "POST" && affordable && !store_.hasBought(account, item->id)) {
        book(account, -price);
        store_.markBought(account, item->id);
    }
    // Holds right after the payment above, and also when someone opens the page of an item they
    // already own.
    if (store_.hasBought(account, item->id))
        return backToApp("购买成功", "kldict://epay?success=true");

    const QString action = affordable ? R"(<form method="post"><button>确认支付</button></form>)"
                                      : R"(<a href="confirm.html">余额不足，去充值</a>)";
    return page(item->title.toHtmlEscaped(), QString(R"(<img src="%1" alt=""><p>价格 %2<br>余额 %3</p>%4)")
                                                 .arg(StoreService::pictureUrl(request, item->cover), coins(price),
                                                      coins(balanceOf(account)), action));
}

Reply CoinService::rechargePage(const Request& request, const QString& account)
{
    // A missing or malformed amount becomes 0, which is not among the recharges, so a plain visit
    // falls through to the form. Amounts other than those on the buttons are ignored likewise.
    if (const qint64 amount = request.form("amount").toLongLong(); std::ranges::count(kRecharges, amount) > 0) {
        book(account, amount);
        return backToApp("充值成功", "kldict://coin?success=true");
    }
    QString choices;
    for (const qint64 amount : kRecharges)
        choices += QString(R"(<button name="amount" value="%1">充值 %2</button>)").arg(amount).arg(coins(amount));
    return page("账户充值",
                QString(R"(<p>余额 %1</p><form method="post">%2</form>)").arg(coins(balanceOf(account)), choices));
}

} // namespace standin
