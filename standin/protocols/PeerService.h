#pragma once

#include "standin/protocols/SharingService.h"

namespace standin {

/// What WeChat, QQ, Brelo, Sina Weibo and Memvo would do with a link on this desktop. The program kemlin-standin-peer
/// is their window: it asks /peers/look and /peers/answer. Tests call the same two here.
class PeerService {
public:
    /// A link, and Brelo's record on the clipboard.
    struct Handover {
        QString link;
        QByteArray record;
    };
    struct Wish {
        /// Empty for what no peer understands.
        SharingService::Arrival content;
        bool isLogin = false;
    };
    enum class Verdict { Agree, Cancel, Fail };

    static constexpr auto kRecordType = "application/x-pasteBoardDataType";
    static constexpr auto kQQOpenId = "qq-open-id";
    static inline const QStringList kSchemes = {"brelo",         "breloopenapi", "weixin",
                                                "weixinopenapi", "mobileqq",     "mobileqqopenapi",
                                                "sinaweibo",     "kemlinnote",   "memvodictfav"};

    explicit PeerService(StandIn& server);

    Wish look(const Handover& given) const;
    /// The way back to the app. What is agreed to joins the arrivals.
    Handover answer(const Handover& given, Verdict verdict);

    /// Whether a token was granted by the app of "cqq" or "tsina".
    bool hasGranted(const QString& service, const QString& token) const;

    /// Writes a desktop entry into a data folder that makes `program` the handler of the peers' schemes.
    static bool install(const QString& dataFolder, const QString& program);

private:
    Percent::Fields grant(const QString& scheme);

    StandIn& server_;
    QSet<QString> qqTokens_;
};

} // namespace standin
