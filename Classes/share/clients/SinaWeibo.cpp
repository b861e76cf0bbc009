/*
 * Logs in to Sina Weibo through its app or its page and posts in the person's name. Both ways of
 * logging in end in the same kind of session, which the caller has to store before request() can
 * read its token.
 */
#include "share/clients/SinaWeibo.h"

#include "share/base/PeerApps.h"
#include "share/base/PeerCall.h"

SinaWeibo::SinaWeibo()
    : OAuth2Client("新浪微博", KLShareConfigurator::shared().service("sinaWeibo"), "kSharerSinaWeiboStoredItem")
{
}

QString SinaWeibo::returnScheme() const
{
    // A key of 123 gives "sinaweibosso.123".
    return service().key.isEmpty() ? QString() : "sinaweibosso." + service().key;
}

bool SinaWeibo::logInThroughApp(Owner owner, LoginDone done) const
{
    const auto answered = [done](const PeerCall::Answer& answer) {
        // The app's answer is turned into a JSON object so that sessionOf() can read it like the
        // service's own. Without an access token there is no session and no failure, which means
        // declined.
        QJsonObject grant;
        for (const auto& [name, value] : answer.asKeyValueRange())
            grant[name] = value;
        done({.session = sessionOf(grant)});
    };
    return !service().key.isEmpty() && PeerCall::start(owner, PeerApps::kSinaWeibo, "authorize",
                                                       {{"appid", service().key}}, returnScheme(), answered);
}

bool SinaWeibo::logIn(Owner owner, LoginDone done) const
{
    // With a refresh token the app is passed over, because authorize() may renew the login without
    // asking the person.
    if (session().refreshToken.isEmpty() && logInThroughApp(owner, done))
        return true;
    authorize(owner, {}, done);
    return false;
}

void SinaWeibo::request(Owner owner, const QString& path, const Percent::Fields& parameters, const QByteArray& picture,
                        Http::Done done) const
{
    const Multipart::Part file{"pic", picture, "picture.jpg", "image/jpeg"};
    // The service looks for the token among the fields.
    const Percent::Fields token{{"access_token", session().accessToken}};
    // The path comes without its leading slash. An empty picture leaves out the file, and post()
    // then sends a plain form.
    post(owner, '/' + path, parameters + token, picture.isEmpty() ? std::nullopt : std::optional(file),
         std::move(done));
}
