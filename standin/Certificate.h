#pragma once

#include <QByteArray>

namespace standin {

/// A key and a self-signed certificate for this machine, as PEM texts.
struct Certificate {
    QByteArray certificate;
    QByteArray key;

    static Certificate generate();
};

} // namespace standin
