#pragma once

#include "share/sharers/MicroBlogSharer.h"

/// Posts to the maker's micro-blog. A picture is uploaded first, and its address joins the text.
class CorvaneWeiboSharer : public MicroBlogSharer {
public:
    static constexpr qsizetype kLongestStatus = 160;

    CorvaneWeiboSharer();

    QString name() const override { return "CorvaneWeiboSharer"; }
    QString title() const override { return "Corvane微博"; }

protected:
    void share() override;
    void promptAuthorization() override;
    std::shared_ptr<OAuthView> authorizeView(const QString& requestKey) override;
    TextLimit textLimit() const override { return {kLongestStatus, TextLimit::Count::HalvesRoundedUp}; }
    bool validate() const override
    {
        return TextLimit{kLongestStatus, TextLimit::Count::HalvesTruncated}.allows(status);
    }
    void send() override;

private:
    void askForCredentials();
    void followMe();
    void sendStatus(const QString& text);
    void sendImage();

    /// Logs in by name and password instead of on the service's page.
    const bool xAuth_;
    bool followMe_ = false;
};
