#pragma once

#include "core/Percent.h"

/// A login name with the digest of its password, which is all that is kept of the password while a login runs.
class Credentials {
public:
    Credentials(QString userName, const QString& password);

    Percent::Fields fields() const;

    /// The fields under RSA with PKCS#1 v1.5 padding, as lower-case hex. The key is the hex of a SubjectPublicKeyInfo.
    /// Nothing when that is no RSA key, or too short a one for the name.
    std::optional<QByteArray> encrypted(const QString& hexPublicKey) const;

private:
    QString userName_;
    QString digest_;
};
