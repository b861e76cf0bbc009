#pragma once

#include <QObject>
#include <QStringList>

#include <memory>

/// Stands in for the desktop while it lives, and notes the addresses that it is asked to open.
class SystemOpener {
public:
    SystemOpener();
    ~SystemOpener();

    QStringList opened() const;

private:
    std::unique_ptr<QObject> handler_;
};
