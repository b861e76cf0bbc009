/*
 * Reduces a password to the hex of its MD5 digest on construction, then hands out name and digest
 * as plain form fields or as one RSA block in hex. The encrypted form is built from the plain
 * fields, so both say the same.
 */
#include "auth/Credentials.h"

#include <QCryptographicHash>

#include <memory>
#include <openssl/rsa.h>
#include <openssl/x509.h>

Credentials::Credentials(QString userName, const QString& password)
    : userName_(std::move(userName)),
      digest_(QCryptographicHash::hash(password.toUtf8(), QCryptographicHash::Md5).toHex())
{
}

Percent::Fields Credentials::fields() const
{
    return {{"username", userName_}, {"password", digest_}};
}

std::optional<QByteArray> Credentials::encrypted(const QString& hexPublicKey) const
{
    const QByteArray der = QByteArray::fromHex(hexPublicKey.toLatin1());
    // Decoding moves the pointer it is given, so it gets a copy and der keeps its start.
    const auto* cursor = reinterpret_cast<const unsigned char*>(der.constData());
    const std::unique_ptr<EVP_PKEY, decltype(&EVP_PKEY_free)> key(d2i_PUBKEY(nullptr, &cursor, der.size()),
                                                                  EVP_PKEY_free);
    if (!key)
        return std::nullopt;

    const std::unique_ptr<EVP_PKEY_CTX, decltype(&EVP_PKEY_CTX_free)> context(EVP_PKEY_CTX_new(key.get(), nullptr),
                                                                              EVP_PKEY_CTX_free);
    const QByteArray clear = Percent::query(fields()).toLatin1();
    // One RSA block is as long as the key: 2048 bits give 256 bytes. The size goes in as the room
    // available and comes back as the bytes written, 512 hex digits.
    QByteArray cipher(EVP_PKEY_get_size(key.get()), 0);
    std::size_t size = cipher.size();
    if (!context || EVP_PKEY_encrypt_init(context.get()) <= 0 ||
        EVP_PKEY_CTX_set_rsa_padding(context.get(), RSA_PKCS1_PADDING) <= 0 ||
        EVP_PKEY_encrypt(context.get(), reinterpret_cast<unsigned char*>(cipher.data()), &size,
                         reinterpret_cast<const unsigned char*>(clear.constData()), clear.size()) <= 0)
        return std::nullopt;
    return cipher.first(qsizetype(size)).toHex();
}
