#include "standin/Listener.h"

#include <QHttpServerRequest>
#include <QMetaEnum>
#include <QSslSocket>
#include <QTimer>

namespace standin {

namespace {

constexpr int kTricklePieces = 20;

Request read(const QHttpServerRequest& request, QTcpSocket* socket)
{
    const auto methods = QMetaEnum::fromType<QHttpServerRequest::Method>();
    const QString scheme = qobject_cast<QSslSocket*>(socket) ? "https://" : "http://";
    return {.method = QByteArray(methods.valueToKey(int(request.method()))).toUpper(),
            .origin = scheme + request.value("Host"),
            .path = request.url().path(),
            .rawQuery = request.url().query(QUrl::FullyEncoded),
            .headers = request.headers(),
            .body = request.body()};
}

QByteArray wireForm(const Reply& reply)
{
    QByteArray bytes = "HTTP/1.1 " + QByteArray::number(reply.status) + " Stand-in\r\nConnection: close\r\n";
    bytes += "Content-Type: " + reply.type + "\r\nContent-Length: " + QByteArray::number(reply.body.size()) + "\r\n";
    for (const auto& [name, value] : reply.headers)
        bytes += name + ": " + value + "\r\n";
    return bytes + "\r\n" + reply.body;
}

/// Later, because the server still works on the socket when a handler returns.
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

bool StandIn::Listener::handleRequest(const QHttpServerRequest& request, QTcpSocket* socket)
{
    const auto [reply, fault, delay] = server_.answer(read(request, socket));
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
    return true;
}

void StandIn::Listener::release()
{
    for (const auto& [socket, bytes] : std::exchange(held_, {})) {
        if (socket)
            sendAndClose(socket, bytes);
    }
}

} // namespace standin
