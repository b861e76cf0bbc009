/*
 * Plays the provider's half of the OAuth 1.0 exchange over one table of tokens. requestToken()
 * issues a request token, authorize() puts a verifier on it once the user agrees, and
 * accessToken() trades the two for an access token, which the paths added by route() demand. Apart
 * from those for the page of authorize(), requests pass verified() first, which recomputes the
 * signature and remembers the nonce. Because tokens_ holds both kinds of token, isAccess decides
 * what a token may do.
 */
#include "standin/sharing/OAuth1Gate.h"

#include "standin/protocols/LoginService.h"
#include "standin/sharing/Pages.h"

#include <QMessageAuthenticationCode>

namespace standin {

namespace {

const Reply kUnauthorized{.status = 401, .body = "Unauthorized"};

QByteArray escaped(const QString& text)
{
    return text.toUtf8().toPercentEncoding();
}

Percent::Fields headerFields(const Request& request)
{
    static const QRegularExpression pair(R"re((oauth_\w+)="([^"]*)")re");
    Percent::Fields fields;
    for (const auto& match : pair.globalMatch(QString::fromLatin1(request.header("Authorization"))))
        fields.append({match.captured(1), QUrl::fromPercentEncoding(match.captured(2).toLatin1())});
    return fields;
}

} // namespace

OAuth1Gate::OAuth1Gate(StandIn& server, Service service) : server_(server), service_(std::move(service))
{
    // The handlers keep `this`, so the gate must stay in place for as long as the server may call
    // them. The paths are read from service_, since `service` has been moved from.
    server.route(service_.requestTokenPath, [this](const Request& request) { return requestToken(request); });
    server.route(service_.authorizePath, [this](const Request& request) { return authorize(request); });
    server.route(service_.accessTokenPath, [this](const Request& request) { return accessToken(request); });
}

void OAuth1Gate::route(const QString& path, StandIn::Handler handler)
{
    server_.route(path, [this, handler](const Request& request) {
        const auto values = verified(request);
        // An unknown token reads as a default Token, whose isAccess is false, so it gets the same
        // refusal as a request token or a bad signature.
        return values && tokens_.value(values->value("oauth_token")).isAccess ? handler(request) : service_.refusal;
    });
}

std::optional<OAuth1Gate::Values> OAuth1Gate::verified(const Request& request)
{
    Percent::Fields fields = Percent::parseQuery(request.rawQuery);
    if (!service_.isTencent) {
        fields += headerFields(request);
        if (request.header("Content-Type") == "application/x-www-form-urlencoded")
            fields += Percent::parseQuery(QString::fromUtf8(request.body));
    }
    // The map sorts by name, as the signature base needs, and a multimap keeps repeated names,
    // which are signed too.
    Values values;
    for (const auto& [name, value] : fields)
        values.insert(name, value);
    const QString signature = values.take("oauth_signature");

    QByteArrayList pairs;
    for (const auto& [name, value] : values.asKeyValueRange())
        pairs.append(escaped(name) + '=' + escaped(value));
    // Values end up escaped twice: "a b" is "a%20b" in its pair and "a%2520b" in the base.
    const QByteArray base =
        request.method + '&' + escaped(request.origin + request.path) + '&' + pairs.join('&').toPercentEncoding();
    // With no token yet the second secret is empty, but the "&" stays.
    const QByteArray key = escaped(service_.secret) + '&' + escaped(tokens_.value(values.value("oauth_token")).secret);
    const QString nonce = values.value("oauth_timestamp") + ' ' + values.value("oauth_nonce");
    if (!request.secure() || values.value("oauth_consumer_key") != service_.key || nonces_.contains(nonce) ||
        signature != QMessageAuthenticationCode::hash(base, key, QCryptographicHash::Sha1).toBase64())
        return std::nullopt;
    // Noted only after the signature has matched, so a refused request does not use up its nonce.
    nonces_.insert(nonce);
    return values;
}

Reply OAuth1Gate::issue(Token token)
{
    const QString key = randomId();
    // With characters that a careless signer would not escape.
    token.secret = randomId() + "+/=";
    Percent::Fields fields{{"oauth_token", key}, {"oauth_token_secret", token.secret}};
    // tokenSeconds is only announced; the token works until it is exchanged or revoked.
    if (token.isAccess && tokenSeconds > 0) {
        token.sessionHandle = randomId();
        fields += Percent::Fields{{"oauth_session_handle", token.sessionHandle},
                                  {"oauth_expires_in", QString::number(tokenSeconds)}};
    }
    tokens_[key] = token;
    return {.body = Percent::query(fields).toLatin1()};
}

Reply OAuth1Gate::requestToken(const Request& request)
{
    const auto values = verified(request);
    return values ? issue({.callback = values->value("oauth_callback")}) : kUnauthorized;
}

Reply OAuth1Gate::authorize(const Request& request)
{
    const auto token = tokens_.find(request.query("oauth_token"));
    if (token == tokens_.end() || token->isAccess)
        return plainPage(service_.title, "<p>页面已过期，请返回后重试");
    if (request.method != "POST")
        return consentPage(service_.title);

    const bool agreed = !request.form("agree").isEmpty();
    if (agreed)
        token->verifier = randomId();
    Percent::Fields answer{{"oauth_token", token.key()}};
    answer.append({!agreed ? "denied" : service_.isTencent ? "v" : "oauth_verifier", token->verifier});
    // Tencent's answer stays on this path. Others go to the callback, resolved against this
    // address, and setQuery() replaces whatever query it had.
    QUrl next(request.origin + request.path);
    if (service_.isTencent)
        answer.emplaceBack("checkType", "verifycode");
    else
        next = next.resolved(token->callback);
    next.setQuery(Percent::query(answer));
    return Reply::redirect(next.toString(QUrl::FullyEncoded));
}

Reply OAuth1Gate::accessToken(const Request& request)
{
    const auto values = verified(request);
    if (!values)
        return kUnauthorized;
    if (values->value("x_auth_mode") == "client_auth") {
        const bool known = values->value("x_auth_username") == LoginService::kDemoAccount &&
                           values->value("x_auth_password") == LoginService::kDemoPassword;
        return known ? issue({.isAccess = true}) : Reply{.status = 401, .body = "Invalid user name or password"};
    }
    // take() spends the token even if the proof turns out to be wrong.
    const Token spent = tokens_.take(values->value("oauth_token"));
    const QString proof = spent.isAccess ? spent.sessionHandle : spent.verifier;
    // An empty proof has to fail: a request token that nobody agreed to has no verifier, and a
    // missing field would equal it.
    const bool proven =
        !proof.isEmpty() && proof == values->value(spent.isAccess ? "oauth_session_handle" : "oauth_verifier");
    return proven ? issue({.isAccess = true}) : kUnauthorized;
}

} // namespace standin
