#include "standin/Listener.h"

#include <QSslSocket>
#include <QTcpServer>
#include <QTimer>

namespace standin {

namespace {

constexpr int kTricklePieces = 20;
constexpr QByteArrayView kEndOfHead = "\r\n\r\n";
/// Each piece of a long body that arrives makes us look at the head again, but never at the body.
constexpr qint64 kLongestHead = 256 * 1024;

Request readHead(const QByteArray& head, QTcpSocket* socket)
{
    QList<QByteArray> lines = head.split('\n');
    const QList<QByteArray> words = lines.takeFirst().split(' ');
    const QUrl address = QUrl::fromEncoded("http://host" + words.value(1));
    Request request{.method = words.first(), .path = address.path(), .rawQuery = address.query(QUrl::FullyEncoded)};
    for (const QByteArray& line : std::as_const(lines)) {
        if (const qsizetype colon = line.indexOf(':'); colon > 0)
            request.headers.append({line.first(colon), line.sliced(colon + 1).trimmed()});
    }
    request.origin = (qobject_cast<QSslSocket*>(socket) ? "https://" : "http://") + request.header("Host");
    return request;
}

/// Nothing before all of it has arrived. The app and its pages always say how long a body is.
std::optional<Request> takeRequest(QTcpSocket* socket)
{
    const QByteArray begin = socket->peek(kLongestHead);
    const qsizetype end = begin.indexOf(kEndOfHead);
    if (end < 0)
        return std::nullopt;
    Request request = readHead(begin.first(end), socket);
    const qint64 headSize = end + kEndOfHead.size();
    const qint64 bodySize = request.header("Content-Length").toLongLong();
    if (socket->bytesAvailable() < headSize + bodySize)
        return std::nullopt;
    socket->skip(headSize);
    request.body = socket->read(bodySize);
    return request;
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

quint16 StandIn::Listener::listen(QTcpServer* server, quint16 port)
{
    server->setParent(this);
    connect(server, &QTcpServer::pendingConnectionAvailable, this, [=, this] {
        while (QTcpSocket* socket = server->nextPendingConnection()) {
            connect(socket, &QTcpSocket::disconnected, socket, &QObject::deleteLater);
            connect(socket, &QTcpSocket::readyRead, this, [=, this] { read(socket); });
            read(socket);
        }
    });
    return server->listen(QHostAddress::LocalHost, port) ? server->serverPort() : 0;
}

void StandIn::Listener::read(QTcpSocket* socket)
{
    if (const auto request = takeRequest(socket)) {
        // Every reply ends its connection, so nothing follows the first request.
        disconnect(socket, &QTcpSocket::readyRead, this, nullptr);
        answer(*request, socket);
    }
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
