#include "standin/Listener.h"

#include <QSslServer>
#include <QTcpSocket>
#include <QTimer>

namespace standin {

namespace {

constexpr int kTricklePieces = 20;

/// Nothing until all of it has arrived.
std::optional<Request> requestIn(const QByteArray& bytes, const QString& scheme)
{
    const qsizetype head = bytes.indexOf("\r\n\r\n");
    if (head < 0)
        return {};
    QList<QByteArray> lines = bytes.first(head).split('\n');
    const QList<QByteArray> request = lines.takeFirst().split(' ');
    Http::Headers headers;
    for (const QByteArray& line : std::as_const(lines)) {
        const qsizetype colon = line.indexOf(':');
        headers.append({line.first(std::max<qsizetype>(colon, 0)), line.sliced(colon + 1).trimmed()});
    }
    const QUrl address = QUrl::fromEncoded("http://host" + request.value(1));
    Request read{.method = request.front(),
                 .path = address.path(),
                 .rawQuery = address.query(QUrl::FullyEncoded),
                 .headers = headers,
                 .body = bytes.sliced(head + 4)};
    read.origin = scheme + read.header("Host");
    if (read.body.size() < read.header("Content-Length").toLongLong())
        return {};
    return read;
}

QByteArray wireForm(const Reply& reply)
{
    QByteArray bytes = "HTTP/1.1 " + QByteArray::number(reply.status) + " Stand-in\r\nConnection: close\r\n";
    bytes += "Content-Type: " + reply.type + "\r\nContent-Length: " + QByteArray::number(reply.body.size()) + "\r\n";
    for (const auto& [name, value] : reply.headers)
        bytes += name + ": " + value + "\r\n";
    return bytes + "\r\n" + reply.body;
}

void sendAndClose(QTcpSocket* socket, const QByteArray& bytes, std::chrono::milliseconds delay = {})
{
    QTimer::singleShot(delay, socket, [socket, bytes] {
        if (socket->state() == QTcpSocket::ConnectedState)
            socket->write(bytes);
        socket->disconnectFromHost();
    });
}

void trickle(QTcpSocket* socket, const QByteArray& bytes, qsizetype piece, std::chrono::milliseconds pause)
{
    if (bytes.size() <= piece || socket->state() != QTcpSocket::ConnectedState)
        return sendAndClose(socket, bytes);
    socket->write(bytes.first(piece));
    QTimer::singleShot(pause, socket, [=] { trickle(socket, bytes.sliced(piece), piece, pause); });
}

} // namespace

quint16 StandIn::Listener::listen(quint16 port)
{
    return listen(new QTcpServer(this), port, "http://");
}

quint16 StandIn::Listener::listenSecurely(quint16 port, const QSslConfiguration& configuration)
{
    auto* server = new QSslServer(this);
    server->setSslConfiguration(configuration);
    return listen(server, port, "https://");
}

quint16 StandIn::Listener::listen(QTcpServer* server, quint16 port, const QString& scheme)
{
    connect(server, &QTcpServer::pendingConnectionAvailable, this, [=, this] {
        while (QTcpSocket* socket = server->nextPendingConnection()) {
            connect(socket, &QTcpSocket::disconnected, socket, &QObject::deleteLater);
            connect(socket, &QTcpSocket::readyRead, this, [=, this] { read(socket, scheme); });
            read(socket, scheme);
        }
    });
    return server->listen(QHostAddress::LocalHost, port) ? server->serverPort() : 0;
}

void StandIn::Listener::read(QTcpSocket* socket, const QString& scheme)
{
    const auto request = requestIn(socket->peek(socket->bytesAvailable()), scheme);
    if (!request)
        return;
    socket->readAll();
    answer(*request, socket);
}

void StandIn::Listener::answer(const Request& request, QTcpSocket* socket)
{
    const auto [reply, fault, delay] = server_.answer(request);
    const QByteArray bytes = wireForm(reply);
    if (fault == Fault::Slow)
        sendAndClose(socket, bytes, delay);
    else if (fault == Fault::Trickling)
        trickle(socket, bytes, bytes.size() / kTricklePieces + 1, delay / kTricklePieces);
    else if (fault == Fault::Broken)
        sendAndClose(socket, bytes.chopped(reply.body.size() / 2 + 1));
    else if (fault == Fault::Dropping || fault == Fault::Unanswered)
        sendAndClose(socket, {});
    else if (fault == Fault::Held)
        held_.append({socket, bytes});
    else if (fault != Fault::Hanging)
        sendAndClose(socket, bytes);
}

void StandIn::Listener::release()
{
    for (const auto& [socket, bytes] : std::exchange(held_, {})) {
        if (socket)
            sendAndClose(socket, bytes);
    }
}

} // namespace standin
