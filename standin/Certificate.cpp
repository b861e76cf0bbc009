#include "standin/Certificate.h"

#include <QRandomGenerator>

#include <memory>
#include <openssl/pem.h>
#include <openssl/x509v3.h>
#include <stdexcept>

namespace standin {

namespace {

constexpr long kDay = 24 * 60 * 60;

template <class T>
auto owned(T* object, void (*release)(T*))
{
    if (!object)
        throw std::runtime_error("cannot make a certificate");
    return std::unique_ptr<T, void (*)(T*)>(object, release);
}

QByteArray written(auto write)
{
    const auto memory = owned(BIO_new(BIO_s_mem()), BIO_free_all);
    write(memory.get());
    char* bytes = nullptr;
    const long size = BIO_get_mem_data(memory.get(), &bytes);
    return QByteArray(bytes, size);
}

} // namespace

Certificate Certificate::generate()
{
    const auto key = owned(EVP_EC_gen("P-256"), EVP_PKEY_free);
    const auto certificate = owned(X509_new(), X509_free);
    X509* x509 = certificate.get();
    X509_set_version(x509, X509_VERSION_3);
    ASN1_INTEGER_set_uint64(X509_get_serialNumber(x509), QRandomGenerator::system()->generate64());
    X509_gmtime_adj(X509_getm_notBefore(x509), -kDay);
    X509_gmtime_adj(X509_getm_notAfter(x509), 30 * kDay);
    X509_set_pubkey(x509, key.get());
    X509_NAME_add_entry_by_txt(X509_get_subject_name(x509), "CN", MBSTRING_ASC,
                               reinterpret_cast<const unsigned char*>("Kemlin stand-in"), -1, -1, 0);
    X509_set_issuer_name(x509, X509_get_subject_name(x509));
    const auto names =
        owned(X509V3_EXT_conf_nid(nullptr, nullptr, NID_subject_alt_name, "IP:127.0.0.1"), X509_EXTENSION_free);
    X509_add_ext(x509, names.get(), -1);
    X509_sign(x509, key.get(), EVP_sha256());

    return {written([&](BIO* out) { PEM_write_bio_X509(out, x509); }), written([&](BIO* out) {
                PEM_write_bio_PrivateKey(out, key.get(), nullptr, nullptr, 0, nullptr, nullptr);
            })};
}

} // namespace standin
