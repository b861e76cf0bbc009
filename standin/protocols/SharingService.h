#pragma once

#include "standin/sharing/OAuth1Gate.h"
#include "standin/sharing/OAuth2Gate.h"

namespace standin {

/// The web services that things are shared to, each under a path of its own, with the short links and the ticket
/// partner. /shared shows what has arrived at them and at the peer apps.
class SharingService {
public:
    struct Arrival {
        QString target;
        QString text;
        /// A JPEG, if one came with it.
        QByteArray picture;
    };

    static constexpr auto kBreloAppId = "br00000000000000000000000000000001";
    static constexpr auto kWeixinAppId = "wz0000000000000001";
    static constexpr auto kQQAppId = "100000001";

    explicit SharingService(StandIn& server);

    /// The app's share configuration for this stand-in.
    QJsonObject configuration() const;

    /// Oldest first.
    QList<Arrival> arrivals;
    OAuth1Gate corvane;
    OAuth1Gate tencent;
    OAuth1Gate memvo;
    OAuth2Gate sina;
    OAuth2Gate renren;

private:
    void addShortLinks();
    void addSina();
    void addCorvane();
    void addTencent();
    void addRenren();
    void addMemvo();
    QString shorten(const Request& request, const QString& link);
    /// Nothing that is no JPEG is kept; the address is empty then.
    QString keepPicture(const Request& request, const QByteArray& picture);
    /// The uploaded picture whose address a text holds.
    QByteArray pictureIn(const QString& text) const;
    Reply partnerPage(const Request& request) const;
    Reply arrivalsPage() const;

    StandIn& server_;
    QStringList links_;
    QByteArrayList pictures_;
};

} // namespace standin
