/*
 * Fits Tencent Weibo into the common microblog share: the base class drives login and sending
 * through the overrides, and the private methods build the post.
 */
#pragma once

#include "share/sharers/MicroBlogSharer.h"

class TencentWeiboSharer : public MicroBlogSharer {
public:
    TencentWeiboSharer();

    /// The IPv4 address of the way out, or "error".
    static QString getIPAddress();

    QString name() const override { return "TencentWeiboSharer"; }
    QString title() const override { return "腾讯微博"; }

protected:
    void share() override;
    std::unique_ptr<SignedRequest> requestTokenRequest() const override;
    std::shared_ptr<OAuthView> authorizeView(const QString& requestKey) override;
    std::unique_ptr<SignedRequest> accessTokenRequest(const OAuthToken& token,
                                                      const OAuthView::Values& answer) const override;
    void send() override;

private:
    // `path` chooses the kind of post and has to match `body`, which is empty for a status without
    // a picture.
    void sendStatus(const QString& path, std::optional<Multipart::Body> body);
    void sendImage();
};
