#pragma once

#include <QLocalServer>
#include <QLockFile>

#include <functional>

/// Lets one process at a time use a container. Later ones hand their argument and their start token to it and end.
class SingleInstance {
public:
    SingleInstance();

    /// False when another process has the container.
    bool claim();
    /// False when that process does not take it.
    bool handOver(const QString& argument, const QByteArray& token) const;

    std::function<void(const QString& argument, const QByteArray& token)> onArgument;

private:
    void receive(QLocalSocket* caller);

    QString socketPath_;
    QLockFile lock_;
    QLocalServer server_;
};
