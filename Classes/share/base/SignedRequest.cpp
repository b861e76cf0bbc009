/*
 * Signs a web request under OAuth 1.0 and carries the signature in its Authorization header. Nonce
 * and timestamp are fixed on construction, so repeated calls of `prepare` agree as long as the
 * public fields stay the same. `prepare` starts from the unsigned request, adds a query where one
 * is due, signs the OAuth values together with the parameters, and writes the header last.
 */
#include "share/base/SignedRequest.h"

#include "core/Clock.h"

#include <QMessageAuthenticationCode>
#include <QUuid>

using Percent::Fields;

namespace {

/// As both sides must spell it: RFC 5849, 3.4.1.2.
QString baseAddressOf(QUrl url)
{
    if (url.port() == (url.scheme() == "https" ? 443 : 80))
        url.setPort(-1);
    return url.toString(QUrl::FullyEncoded | QUrl::RemoveUserInfo | QUrl::RemoveQuery | QUrl::RemoveFragment);
}

QString sortedQuery(Fields fields)
{
    // The order is that of the encoded forms, and equal names go by value: a=2, a=1 becomes
    // a=1&a=2.
    std::ranges::sort(fields, {}, [](const auto& field) {
        return std::pair(Percent::encode(field.first), Percent::encode(field.second));
    });
    return Percent::query(fields);
}

} // namespace

SignedRequest::SignedRequest(const ShareService& consumer, const QString& path, OAuthToken token, Method method)
    : nonce(QUuid::createUuid().toString(QUuid::Id128)), consumer_(consumer), url_(consumer.url(path)),
      token_(std::move(token)), method_(method), timestamp_(QString::number(Clock::milliseconds() / 1000))
{
}

Fields SignedRequest::oauthParameters() const
{
    Fields fields{{"oauth_consumer_key", consumer_.key},
                  {"oauth_signature_method", "HMAC-SHA1"},
                  {"oauth_timestamp", timestamp_},
                  {"oauth_nonce", nonce},
                  {"oauth_version", "1.0"}};
    if (!token_.key.isEmpty())
        fields.append({"oauth_token", token_.key});
    return fields + extraOAuthParameters;
}

QString SignedRequest::signatureOf(const Fields& signedFields) const
{
    // The query is encoded a second time here, so a space in a value ends up as %2520.
    const QString text = (method_ == Method::Get ? "GET&" : "POST&") + Percent::encode(baseAddressOf(url_)) + '&' +
                         Percent::encode(sortedQuery(signedFields));
    const QString key = Percent::encode(consumer_.secret) + '&' + Percent::encode(token_.secret);
    return QMessageAuthenticationCode::hash(text.toLatin1(), key.toLatin1(), QCryptographicHash::Sha1).toBase64();
}

Http::Request SignedRequest::unsignedRequest() const
{
    Http::Request request{.url = url_};
    if (method_ == Method::Post)
        request = body ? body->request(url_) : Http::Request::form(url_, parameters);
    request.cookies = false;
    // Its nonce is good for one request.
    request.repeatable = false;
    return request;
}

Http::Request SignedRequest::prepare() const
{
    Http::Request request = unsignedRequest();
    // A POST without a body already has the parameters in its form. They are signed wherever they
    // travel.
    if (!parameters.isEmpty() && (method_ == Method::Get || body))
        request.url.setQuery(Percent::query(parameters));

    Fields oauth = oauthParameters();
    // The realm joins after signing and so is not covered by the signature.
    oauth.append({"oauth_signature", signatureOf(oauth + parameters)});
    if (!realm.isEmpty())
        oauth.prepend({"realm", realm});
    QStringList pairs;
    for (const auto& [name, value] : oauth)
        pairs.append(name + "=\"" + Percent::encode(value) + '"');
    request.headers.append({"Authorization", "OAuth " + pairs.join(", ").toLatin1()});
    return request;
}
