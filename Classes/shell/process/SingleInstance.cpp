#include "process/SingleInstance.h"

#include "core/Paths.h"

#include <QCryptographicHash>
#include <QDeadlineTimer>
#include <QLocalSocket>
#include <QThread>

namespace {

constexpr qint64 kLongestArgument = 1 << 20;
constexpr int kPatienceMs = 5000;
/// Not found in percent-encoded text.
constexpr char kSeparator = ' ';

/// Inside the container, which only its owner can enter, unless that path is too long for a socket.
QString socketPath()
{
    constexpr int kLongestPath = 80;
    const QString inside = Paths::container() + "/socket";
    if (QFile::encodeName(inside).size() <= kLongestPath)
        return inside;
    const QByteArray digest = QCryptographicHash::hash(inside.toUtf8(), QCryptographicHash::Sha256);
    return qEnvironmentVariable("XDG_RUNTIME_DIR", QDir::tempPath()) + "/kemlin-" + digest.toHex().left(16);
}

} // namespace

SingleInstance::SingleInstance() : socketPath_(socketPath()), lock_(Paths::container() + "/lock")
{
    lock_.setStaleLockTime(0);
}

bool SingleInstance::claim()
{
    // A lock that cannot be written, as on a full disk, must not keep the app from starting.
    if (!lock_.tryLock() && lock_.error() == QLockFile::LockFailedError)
        return false;
    QLocalServer::removeServer(socketPath_);
    server_.setSocketOptions(QLocalServer::UserAccessOption);
    QObject::connect(&server_, &QLocalServer::newConnection, [this] {
        while (QLocalSocket* caller = server_.nextPendingConnection())
            receive(caller);
    });
    if (!server_.listen(socketPath_))
        qWarning() << "Links from outside cannot be received:" << server_.errorString();
    return true;
}

void SingleInstance::receive(QLocalSocket* caller)
{
    caller->setReadBufferSize(kLongestArgument);
    QObject::connect(caller, &QLocalSocket::disconnected, caller, &QObject::deleteLater);
    QObject::connect(caller, &QLocalSocket::readyRead, &server_, [this, caller] {
        if (!caller->canReadLine())
            return;
        const QList<QByteArray> parts = caller->readLine().chopped(1).split(kSeparator);
        const QString argument = QString::fromUtf8(QByteArray::fromPercentEncoding(parts.first()));
        const QByteArray token = QByteArray::fromPercentEncoding(parts.value(1));
        caller->write("\n");
        // The argument may end this process.
        caller->flush();
        caller->disconnectFromServer();
        if (onArgument)
            onArgument(argument, token);
    });
}

bool SingleInstance::handOver(const QString& argument, const QByteArray& token) const
{
    // The other process may have its lock and not be listening yet.
    QLocalSocket socket;
    for (const QDeadlineTimer deadline(kPatienceMs); !deadline.hasExpired(); QThread::msleep(50)) {
        socket.connectToServer(socketPath_);
        if (socket.waitForConnected(kPatienceMs)) {
            socket.write(argument.toUtf8().toPercentEncoding() + kSeparator + token.toPercentEncoding() + '\n');
            return socket.waitForReadyRead(kPatienceMs);
        }
    }
    return false;
}
