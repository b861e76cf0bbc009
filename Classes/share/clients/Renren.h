/*
 * Sends calls to Renren through the inherited post(), which adds the bearer token and deals with
 * refusals. Since the path is the same for each call, a "method" field tells them apart, and
 * withApp() adds the app's id to the fields.
 */
#pragma once

#include "share/clients/OAuth2Client.h"

/// The client of Renren, whose methods all stand at one address.
class Renren : public OAuth2Client {
public:
    Renren() : OAuth2Client("人人网", KLShareConfigurator::shared().service("renren"), "kSharerRenRenUserInfo") {}

    /// `parameters` name the "method".
    void request(Owner owner, const Percent::Fields& parameters, Http::Done done) const
    {
        post(owner, kPath, withApp(parameters), {}, std::move(done));
    }

    // The file makes post() send a multipart body, with the method, the caption and the app's id
    // as parts ahead of the picture.
    void publishPhoto(Owner owner, const QByteArray& jpeg, const QString& caption, Http::Done done) const
    {
        post(owner, kPath, withApp({{"method", "photos.upload"}, {"caption", caption}}),
             Multipart::Part{"upload", jpeg, "picture.jpg", "image/jpeg"}, std::move(done));
    }

private:
    static constexpr auto kPath = "/api";

    static Percent::Fields withApp(const Percent::Fields& parameters)
    {
        return parameters + Percent::Fields{{"app_id", KLShareConfigurator::shared().text("renrenAppId")}};
    }
};
