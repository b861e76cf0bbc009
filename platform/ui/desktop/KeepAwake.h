#pragma once

#include <QString>

#include <memory>

/// Holds the desktop's screen saver off for as long as it lives. Nothing waits for the desktop, which may be absent.
class KeepAwake {
public:
    explicit KeepAwake(const QString& reason);
    ~KeepAwake();

private:
    struct Request;
    std::unique_ptr<Request> request_;
};
