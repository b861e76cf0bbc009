#pragma once

#include "share/clients/SinaWeibo.h"
#include "share/sharers/OAuth2Sharer.h"

class SinaWeiboSharer : public OAuth2Sharer<SinaWeibo> {
public:
    static SinaWeibo sinaWeibo() { return {}; }
    static bool socialFrameworkAvailable();
    /// The form for micro-blogs of the maker's campaign text, if the title is either of the two.
    static std::optional<QString> campaignPost(const QString& title);

    QString name() const override { return "SinaWeiboSharer"; }
    QString title() const override { return "新浪微博"; }

protected:
    void share() override;
    bool prepareItem() override;
    void promptAuthorization() override;
    void show() override;
    TextLimit textLimit() const override { return {140, TextLimit::Count::HalvesRoundedUp}; }
    void send() override;

private:
    bool shortenWithSina();
    void post(const QString& path, const QByteArray& picture);
};
