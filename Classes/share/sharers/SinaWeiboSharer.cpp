/*
 * Posts to Sina Weibo through its client, or passes the whole share to the system's compose sheet
 * when that is available. Otherwise prepareItem() composes the status, waiting for a shortened
 * link where there is one, show() puts up the form, and send() leads to post(), with or without a
 * compressed picture.
 */
#include "share/sharers/SinaWeiboSharer.h"

#include "core/Json.h"
#include "core/Reachability.h"
#include "share/base/Refusal.h"
#include "share/base/SharePicture.h"
#include "share/sharers/SystemSinaWeiboSharer.h"

bool SinaWeiboSharer::socialFrameworkAvailable()
{
    return ComposeSheet::make && !KLShareConfigurator::shared().flag("forcePreSinaWeiboAccess");
}

std::optional<QString> SinaWeiboSharer::campaignPost(const QString& title)
{
    const auto& configuration = KLShareConfigurator::shared();
    const QString post = configuration.text("campaignWeiboText");
    // The title has to equal one of the two configured texts; any other title, or an empty
    // setting, gives no campaign post.
    if (title.isEmpty() || post.isEmpty() || (title != post && title != configuration.text("campaignText")))
        return std::nullopt;
    return post;
}

void SinaWeiboSharer::share()
{
    if (!socialFrameworkAvailable())
        return Sharer::share();
    const auto sheet = std::make_shared<SystemSinaWeiboSharer>();
    sheet->quiet = quiet;
    // The delegate moves to the new sharer before this one ends, so the cancel below does not
    // reach it and it hears only how the sheet's share turns out.
    sheet->shareDelegate = std::exchange(shareDelegate, nullptr);
    logout();
    end({ShareOutcome::Kind::Cancelled});
    sheet->start(item);
}

bool SinaWeiboSharer::prepareItem()
{
    if (const auto post = campaignPost(item.title))
        status = item.title = *post;
    else if (isLink() || (isPicture() && !item.url.isEmpty()))
        return shortenWithSina();
    else
        status = isPicture() ? postOf({item.title}) : item.text;
    return true;
}

bool SinaWeiboSharer::shortenWithSina()
{
    // Offline, no shortening is tried: the status takes the full address, decoded if possible, and
    // true lets the share go on without a callback.
    if (!Reachability::isConnected()) {
        status = item.title + ' ' + Percent::decode(item.url).value_or(item.url);
        return true;
    }
    const ShareService& service = client.service();
    shortenURLAt(
        service.url("/short_url/shorten.json?" + Percent::query({{"source", service.key}, {"url_long", item.url}})),
        [](const Http::Response& response) { return Json::parse(response.body)[0]["url_short"].toString(); },
        [this] {
            status = postOf({item.title, item.url});
            proceed();
        });
    return false;
}

void SinaWeiboSharer::promptAuthorization()
{
    // True from logIn() means that the answer comes from elsewhere, so the share waits for it.
    if (client.logIn(this, [this](const SinaWeibo::Login& login) { loginDidEnd(login); }))
        waitForPeer();
}

void SinaWeiboSharer::show()
{
    if (isPicture())
        status = "@Kemlin词典";
    showForm();
}

void SinaWeiboSharer::send()
{
    sendDidStart();
    if (!isPicture())
        return post("statuses/update.json", {});
    SharePicture::compress(this, item.image, [this](const QByteArray& jpeg) { post("statuses/upload.json", jpeg); });
}

void SinaWeiboSharer::post(const QString& path, const QByteArray& picture)
{
    client.request(this, path, {{"status", status}}, picture, [this](const Http::Response& response) {
        // A successful status can still carry a refusal or an empty body, so the answer must also
        // be a JSON object with something in it.
        if (response.ok() && !refusalIn(response) && !Json::parse(response.body).toObject().isEmpty())
            sendDidFinish();
        else
            sendDidFail(response);
    });
}
