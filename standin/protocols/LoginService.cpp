#include "standin/protocols/LoginService.h"

#include "standin/protocols/PeerService.h"
#include "standin/sharing/Pages.h"

#include <QCryptographicHash>

#include <openssl/rsa.h>
#include <openssl/x509.h>

namespace standin {

namespace {

constexpr int kMostFailures = 5;
constexpr auto kSuccessPage = "/login/success.html";

QString digestOf(const QString& password)
{
    return QCryptographicHash::hash(password.toUtf8(), QCryptographicHash::Md5).toHex();
}

QString publicHex(EVP_PKEY* key)
{
    QByteArray der(i2d_PUBKEY(key, nullptr), 0);
    auto* cursor = reinterpret_cast<unsigned char*>(der.data());
    i2d_PUBKEY(key, &cursor);
    return der.toHex();
}

QByteArray decrypted(EVP_PKEY* key, const QByteArray& cipher)
{
    const std::unique_ptr<EVP_PKEY_CTX, decltype(&EVP_PKEY_CTX_free)> context(EVP_PKEY_CTX_new(key, nullptr),
                                                                              EVP_PKEY_CTX_free);
    QByteArray clear(EVP_PKEY_get_size(key), 0);
    std::size_t size = clear.size();
    const bool done = EVP_PKEY_decrypt_init(context.get()) > 0 &&
                      EVP_PKEY_decrypt(context.get(), reinterpret_cast<unsigned char*>(clear.data()), &size,
                                       reinterpret_cast<const unsigned char*>(cipher.constData()), cipher.size()) > 0;
    return done ? clear.first(qsizetype(size)) : QByteArray();
}

Reply formPage(const QString& title, const QString& remark)
{
    return plainPage(title, QString(R"(<form method="post"><input name="username" placeholder="邮箱" autofocus>
<input name="password" type="password" placeholder="密码"><button>%1</button></form><p>%2</p>)")
                                .arg(title, remark));
}

} // namespace

LoginService::LoginService(StandIn& server) : server_(server)
{
    addAccount(kDemoAccount, kDemoPassword);
    const std::pair<const char*, Reply (LoginService::*)(const Request&)> routes[] = {
        {"/login/acc/login", &LoginService::login},
        {"/login/acc/rp", &LoginService::issueTicket},
        {"/login/acc/poll", &LoginService::poll},
        {"/login/acc/co/cq", &LoginService::checkSession},
        {"/login/acc/se/cross/first", &LoginService::handOver},
        {"/login/acc/cross/second", &LoginService::arrive},
        {"/reg/register", &LoginService::registrationPage},
    };
    for (const auto& [path, handler] : routes) {
        server.route(path, [this, handler](const Request& request) {
            return request.secure() ? (this->*handler)(request) : Reply{.status = 403, .body = "HTTPS only"};
        });
    }
    server.route(kSuccessPage, [](const Request&) { return plainPage("登录成功", "<p>登录成功</p>"); });
}

void LoginService::addAccount(const QString& name, const QString& password)
{
    accounts_[name] = {digestOf(password)};
}

QString LoginService::accountOf(const Request& request) const
{
    return accountOfCookies(request.cookie("DICT_SESS"), request.cookie("DICT_LOGIN"));
}

QList<QNetworkCookie> LoginService::cookiesFor(const QString& account) const
{
    QList<QNetworkCookie> cookies;
    for (const char* name : {"DICT_SESS", "DICT_LOGIN"}) {
        auto& cookie = cookies.emplace_back(name, sign(name, account));
        cookie.setDomain("127.0.0.1");
        cookie.setPath("/");
    }
    return cookies;
}

Reply LoginService::login(const Request& request)
{
    if (request.query("format") != "json")
        return loginPage(request);
    if (request.query("tp") == "tpac")
        return loginWithToken(request);
    if (!request.header("lo").isEmpty())
        return loginEncrypted(request);
    return judge(request.query("username"), request.query("password"));
}

Reply LoginService::loginEncrypted(const Request& request)
{
    if (!rsaKey_ || !tickets_.remove(request.query("pci")))
        return Reply::json(QJsonObject{{"tpcode", 401}});
    const Request inner{.body = decrypted(rsaKey_.get(), QByteArray::fromHex(request.header("lo")))};
    return judge(inner.form("username"), inner.form("password"));
}

Reply LoginService::loginWithToken(const Request& request)
{
    const QString service = request.query("acc");
    const bool granted = server_.with<PeerService>(
        [&](auto& peers) { return peers.hasGranted(service, request.query("access_token")); });
    if (!granted || request.query("opid") != (service == "cqq" ? PeerService::kQQOpenId : ""))
        return Reply::json(QJsonObject{{"tpcode", 401}});
    return welcome(service == "cqq" ? kQQAccount : kSinaAccount);
}

Reply LoginService::loginPage(const Request& request)
{
    const auto ticket = tickets_.find(request.query("pci"));
    if (ticket == tickets_.end() || (ticket->kind != "cqq" && ticket->kind != "tsina"))
        return plainPage("登录", "<p>页面已过期，请返回后重试</p>");
    const QString title = ticket->kind == "cqq" ? "QQ 登录" : "新浪微博登录";
    if (request.method != "POST")
        return formPage(title, QString("<small>替身服务：%1，密码 %2</small>").arg(kDemoAccount, kDemoPassword));
    if (refusalOf(request.form("username"), digestOf(request.form("password"))))
        return formPage(title, "账号或密码不正确");
    ticket->account = request.form("username");
    return withCookies(Reply::redirect(request.origin + kSuccessPage), ticket->account);
}

Reply LoginService::registrationPage(const Request& request)
{
    const QString name = request.form("username");
    if (name.isEmpty() || request.form("password").isEmpty())
        return formPage("注册", {});
    if (accounts_.contains(name))
        return formPage("注册", "这个账号已经存在");
    addAccount(name, request.form("password"));
    return plainPage("注册成功", "<p>注册成功，请回到应用登录</p>");
}

Reply LoginService::issueTicket(const Request& request)
{
    if (request.query("tp").isEmpty())
        return Reply::json(QJsonObject{{"ecode", 1}});
    // Making a key takes a while, and few runs ever need one.
    const bool wantsRsa = request.query("al") == "RE1";
    if (wantsRsa && !rsaKey_)
        rsaKey_.reset(EVP_RSA_gen(2048), EVP_PKEY_free);
    const QString pci = randomId();
    tickets_[pci].kind = request.query("tp");
    tickets_[pci].key = wantsRsa ? publicHex(rsaKey_.get()) : randomId();
    return Reply::json(QJsonObject{{"pci", pci}, {"pc", tickets_[pci].key}});
}

Reply LoginService::poll(const Request& request)
{
    for (auto ticket = tickets_.begin(); ticket != tickets_.end(); ++ticket) {
        if (ticket->key == request.header("pc") && !ticket->account.isEmpty()) {
            const Ticket proved = tickets_.take(ticket.key());
            return welcome(proved.account, {{"from", proved.kind}});
        }
    }
    return Reply::json(QJsonObject{{"msg", "not logged in"}});
}

Reply LoginService::checkSession(const Request& request)
{
    const QString account = signer("DICT-PC", request.header("DICT-PC"));
    return account.isEmpty() ? Reply::json(QJsonObject{{"msg", "not logged in"}}) : welcome(account);
}

Reply LoginService::handOver(const Request& request)
{
    const QString account = accountOfCookies(request.header("DICT_SESS"), request.header("DICT_LOGIN"));
    if (account.isEmpty())
        return Reply::json(QJsonObject{{"ecode", 2}});
    const QString pci = randomId();
    tickets_[pci] = {randomId(), account};
    return Reply::json(QJsonObject{{"pci", pci}});
}

Reply LoginService::arrive(const Request& request)
{
    const QString account = tickets_.take(request.query("pci")).account;
    const Reply onwards = Reply::redirect(request.query("ru"));
    return account.isEmpty() ? onwards : withCookies(onwards, account);
}

int LoginService::refusalOf(const QString& name, const QString& digest)
{
    const auto account = accounts_.find(name);
    if (account == accounts_.end())
        return 420;
    if (account->locked)
        return 422;
    if (account->failures >= kMostFailures)
        return 412;
    account->failures = account->digest == digest ? 0 : account->failures + 1;
    return account->failures > 0 ? 460 : 0;
}

Reply LoginService::judge(const QString& name, const QString& digest)
{
    const int refusal = refusalOf(name, digest);
    return refusal ? Reply::json(QJsonObject{{"tpcode", refusal}}) : welcome(name);
}

Reply LoginService::welcome(const QString& account, QJsonObject reply) const
{
    reply["login"] = true;
    reply["DICT-PC"] = QString(sign("DICT-PC", account));
    reply["userid"] = account;
    reply["username"] = account.section('@', 0, 0);
    return withCookies(Reply::json(reply), account);
}

Reply LoginService::withCookies(Reply reply, const QString& account) const
{
    for (const auto& cookie : cookiesFor(account))
        reply.headers.append({"Set-Cookie", cookie.name() + '=' + cookie.value() + "; Path=/; HttpOnly"});
    return reply;
}

QByteArray LoginService::sign(const QByteArray& purpose, const QString& account) const
{
    const QByteArray id = account.toUtf8().toHex();
    const QByteArray subject = purpose + ':' + id + ':' + QByteArray::number(generation_);
    return id + '.' + QCryptographicHash::hash(subject, QCryptographicHash::Sha1).toHex();
}

QString LoginService::signer(const QByteArray& purpose, const QByteArray& signedId) const
{
    const QString account = QString::fromUtf8(QByteArray::fromHex(signedId.split('.').first()));
    return sign(purpose, account) == signedId ? account : QString();
}

QString LoginService::accountOfCookies(const QByteArray& session, const QByteArray& login) const
{
    const QString account = signer("DICT_SESS", session);
    return account == signer("DICT_LOGIN", login) ? account : QString();
}

} // namespace standin
