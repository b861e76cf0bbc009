/*
 * Composes a status for Renren and sends it, or compresses a picture and publishes it with the
 * status as caption. Both ways share one report callback.
 */
#include "share/sharers/RenRenSharer.h"

#include "core/Json.h"
#include "share/base/SharePicture.h"

void RenRenSharer::promptAuthorization()
{
    client.authorize(this, {"status_update", "photo_upload"},
                     [this](const Renren::Login& login) { loginDidEnd(login); });
}

void RenRenSharer::show()
{
    // A link is posted as its decoded address alone; if decoding fails, the address stays as it
    // was.
    if (isLink())
        status = Percent::decode(item.url).value_or(item.url);
    else
        status = topicTag() + (isPicture() ? item.title : item.text) + item.url;
    showForm();
}

void RenRenSharer::send()
{
    const auto report = [this](const Http::Response& response) {
        // An HTTP success is not enough: the JSON must also hold a result of 1.
        if (response.ok() && Json::integer(Json::parse(response.body)["result"]) == 1)
            sendDidFinish();
        else
            sendDidFail(response);
    };
    sendDidStart();
    if (!isPicture())
        return client.request(this, {{"method", "status.set"}, {"status", status}}, report);
    SharePicture::compress(this, item.image,
                           [this, report](const QByteArray& jpeg) { client.publishPhoto(this, jpeg, status, report); });
}
