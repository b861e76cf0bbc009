#pragma once

#include "standin/StandIn.h"

#include <QPointer>

class QSslConfiguration;
class QTcpServer;
class QTcpSocket;

namespace standin {

/// The wire side of the stand-in: takes requests off the sockets and writes replies, whole or spoilt.
class StandIn::Listener : public QObject {
public:
    explicit Listener(StandIn& server) : server_(server) {}

    /// Answer with the port that was taken, zero if there is none.
    quint16 listen(quint16 port);
    quint16 listenSecurely(quint16 port, const QSslConfiguration& configuration);

    void release();

private:
    quint16 listen(QTcpServer* server, quint16 port, const QString& scheme);
    void read(QTcpSocket* socket, const QString& scheme);
    void answer(const Request& request, QTcpSocket* socket);

    StandIn& server_;
    QList<std::pair<QPointer<QTcpSocket>, QByteArray>> held_;
};

} // namespace standin
