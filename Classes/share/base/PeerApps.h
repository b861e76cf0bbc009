#pragma once

#include <QString>

/// The other apps on this desktop that the app speaks to, each known by the schemes that it handles.
class PeerApps {
public:
    static constexpr auto kBrelo = "brelo";
    static constexpr auto kBreloApi = "breloopenapi";
    static constexpr auto kWeixin = "weixin";
    static constexpr auto kWeixinApi = "weixinopenapi";
    static constexpr auto kQQ = "mobileqq";
    static constexpr auto kQQApi = "mobileqqopenapi";
    static constexpr auto kSinaWeibo = "sinaweibo";
    static constexpr auto kMemvo = "kemlinnote";
    static constexpr auto kMemvoFavorites = "memvodictfav";

    virtual ~PeerApps() = default;

    /// Whether the desktop has a handler for the scheme. Answers at once.
    static bool canOpen(const QString& scheme);
    /// Refuses every scheme but those above and the application ids of Brelo's partners. A link stays text, since what
    /// follows its scheme need not be a host.
    static bool openURL(const QString& link);

    /// Puts something else in the desktop's place; null brings the desktop back.
    static void replace(PeerApps* other);

protected:
    virtual bool hasHandler(const QString& scheme) const = 0;
    virtual bool launch(const QString& link) = 0;

private:
    static PeerApps& current();
};
