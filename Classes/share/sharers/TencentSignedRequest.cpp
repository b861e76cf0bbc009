/*
 * Signs a request by putting its parameters, sorted, into the query and the signature after them.
 */
#include "share/sharers/TencentSignedRequest.h"

#include <QRandomGenerator>

// The remainder is at most 9,876,598, so the nonce lies between 123,400 and 9,999,998: six or
// seven digits, with no leading zero.
TencentSignedRequest::TencentSignedRequest(const ShareService& consumer, const QString& path, OAuthToken token,
                                           Method method)
    : SignedRequest(consumer, path, std::move(token), method)
{
    // The service takes digits only.
    nonce = QString::number(QRandomGenerator::system()->generate() % 9'876'599 + 123'400);
}

QString TencentSignedRequest::normalizeRequestParameters() const
{
    // Pairs are sorted as encoded text, so "b=2&a=1" becomes "a=1&b=2".
    QStringList pairs = Percent::query(oauthParameters() + parameters).split('&');
    pairs.sort();
    return pairs.join('&');
}

Http::Request TencentSignedRequest::prepare() const
{
    Http::Request request = unsignedRequest();
    request.url.setQuery(normalizeRequestParameters() +
                         "&oauth_signature=" + Percent::encode(signatureOf(oauthParameters() + parameters)));
    return request;
}
