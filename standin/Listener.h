#pragma once

#include "standin/StandIn.h"

#include <QPointer>

class QTcpServer;
class QTcpSocket;

namespace standin {

/// The wire side of the stand-in: takes requests off the sockets and writes replies, whole or spoilt.
class StandIn::Listener : public QObject {
public:
    explicit Listener(StandIn& server) : server_(server) {}

    /// Takes the server over. Answers with the port that it got, 0 if none.
    quint16 listen(QTcpServer* server, quint16 port);
    void release();

private:
    void read(QTcpSocket* socket);
    void answer(const Request& request, QTcpSocket* socket);

    StandIn& server_;
    QList<std::pair<QPointer<QTcpSocket>, QByteArray>> held_;
};

} // namespace standin
