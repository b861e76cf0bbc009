#pragma once

#include "standin/StandIn.h"

#include <QAbstractHttpServer>
#include <QPointer>

namespace standin {

/// The wire side of the stand-in: takes requests off the sockets and writes replies, whole or spoilt.
class StandIn::Listener : public QAbstractHttpServer {
public:
    explicit Listener(StandIn& server) : server_(server) {}

    void release();

private:
    bool handleRequest(const QHttpServerRequest& request, QTcpSocket* socket) override;
    void missingHandler(const QHttpServerRequest&, QTcpSocket*) override {}

    StandIn& server_;
    QList<std::pair<QPointer<QTcpSocket>, QByteArray>> held_;
};

} // namespace standin
