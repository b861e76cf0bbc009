/*
 * Logs in to an OAuth micro-blog and posts there. promptAuthorization() picks either the service's
 * page or a name-and-password form, whose access token is stored before authDidFinish(). That form
 * may leave followMe_ set, which makes the next send() follow an account first and then call
 * send() again for the post itself.
 */
#include "share/sharers/CorvaneWeiboSharer.h"

#include "share/screens/CredentialsForm.h"
#include "stats/StatManager.h"
#include "ui/screens/Alert.h"

namespace {

constexpr qsizetype kLongestRefusal = 200;

QString followedAccount()
{
    return KLShareConfigurator::shared().text("corvaneWeiboUserID");
}

QString followTitle()
{
    // An empty title when no account is configured, so there is nothing to follow.
    if (followedAccount().isEmpty())
        return {};
    const QString screenName = KLShareConfigurator::shared().text("corvaneaWeiboScreenname");
    return "关注" + (screenName.isEmpty() ? "我们" : screenName);
}

} // namespace

CorvaneWeiboSharer::CorvaneWeiboSharer()
    : MicroBlogSharer("corvaneWeibo", {"/oauth/request_token", "/oauth/authenticate", "/oauth/access_token"}),
      xAuth_(KLShareConfigurator::shared().flag("corvaneWeiboUseXAuth"))
{
}

void CorvaneWeiboSharer::share()
{
    StatManager::sharedInstance().onShare0();
    MicroBlogSharer::share();
}

void CorvaneWeiboSharer::promptAuthorization()
{
    if (xAuth_)
        askForCredentials();
    else
        MicroBlogSharer::promptAuthorization();
}

std::shared_ptr<OAuthView> CorvaneWeiboSharer::authorizeView(const QString& requestKey)
{
    return makeScreen<OAuthView>(this, title(), authorizeAddress(requestKey) + "&client_type=mobile", service.callback);
}

void CorvaneWeiboSharer::askForCredentials()
{
    const auto form = makeScreen<CredentialsForm>(
        this, title(), "还没有账号？可以在 " + QUrl(service.host).host() + " 免费注册", followTitle());
    form->onCancel = [this] { authDidCancel(); };
    // Holds the form by plain pointer: a shared one, stored in the form's own onSubmit, would keep
    // the form alive for good.
    form->onSubmit = [this, form = form.get()](const CredentialsForm::Values& values) {
        SignedRequest request(service, endpoints.accessToken, {}, SignedRequest::Method::Post);
        request.parameters = {
            {"x_auth_username", values.username}, {"x_auth_password", values.password}, {"x_auth_mode", "client_auth"}};
        // The callback touches both objects, so the request belongs to the form and the guard adds
        // the sharer.
        Http::send(form, request.prepare(), Owner(this).guard([=, this](const Http::Response& response) {
            if (!storeAccessToken(response))
                return form->showFailure(response.status == 401 ? response.text().left(kLongestRefusal) : "登录失败");
            // Set before authDidFinish(), since the send() that may follow reads it. The form is
            // ended with close(), which does not call onCancel.
            followMe_ = values.followMe;
            form->close();
            authDidFinish();
        }));
    };
    form->show();
}

void CorvaneWeiboSharer::send()
{
    // Reading the flag also clears it, so the call back from followMe() goes on to the post
    // instead of following again.
    if (std::exchange(followMe_, false))
        return followMe();
    sendDidStart();
    if (isPicture())
        sendImage();
    else
        sendStatus(status);
}

/// The post goes out whatever becomes of this.
void CorvaneWeiboSharer::followMe()
{
    SignedRequest request = post("/friendships/create.json");
    request.parameters = {{"id", followedAccount()}};
    Http::send(this, request.prepare(), [this](const Http::Response& response) {
        // Only a refusal is shown; a request that got no answer passes silently. In both cases the
        // post follows.
        if (response.answered() && !response.ok())
            Alert::show(Owner::app(), {}, "没能关注，这个账号可能不存在");
        send();
    });
}

void CorvaneWeiboSharer::sendStatus(const QString& text)
{
    SignedRequest request = post("/statuses/update.json");
    request.parameters = {{"status", text}};
    sendAndReport(request.prepare());
}

void CorvaneWeiboSharer::sendImage()
{
    const auto upload = [this](const QByteArray& jpeg) {
        // A new profile picture goes to another path and under another field name, "image" instead
        // of "pic".
        SignedRequest request =
            post(item.profileUpdate ? "/account/update_profile_image.json" : "/statuses/upload.json");
        request.realm = service.host;
        request.body =
            Multipart::encode({{item.profileUpdate ? "image" : "pic", jpeg, "upload.jpg", "image/jpg"}}, kBoundary);
        return request.prepare();
    };
    uploadPicture(upload, "upload_image_url", "图片没有保存成功",
                  [this](const QString& address) { sendStatus(address.isEmpty() ? status : status + ' ' + address); });
}
