/*
 * Makes a new P-256 key and a certificate that it signs itself, so TLS can be tested without
 * stored files. The constructor does all the work and leaves both as PEM texts, valid for an hour
 * either way.
 */
#pragma once

#include <openssl/pem.h>
#include <openssl/x509v3.h>

#include <memory>
#include <string>

/// A certificate for "localhost" that signs itself, as PEM texts.
struct Certificate {
    std::string certificate, key;

    Certificate() {
        char curve[] = "P-256";
        const std::unique_ptr<EVP_PKEY, void (*)(EVP_PKEY*)> pair(
            EVP_PKEY_Q_keygen(nullptr, nullptr, "EC", curve), EVP_PKEY_free);
        const std::unique_ptr<X509, void (*)(X509*)> x509(X509_new(), X509_free);
        // Versions count from zero: 2 means X.509 v3, which the extension below needs.
        X509_set_version(x509.get(), 2);
        ASN1_INTEGER_set(X509_get_serialNumber(x509.get()), 1);
        X509_gmtime_adj(X509_getm_notBefore(x509.get()), -3600);
        X509_gmtime_adj(X509_getm_notAfter(x509.get()), 3600);
        X509_set_pubkey(x509.get(), pair.get());
        X509_NAME* const name = X509_get_subject_name(x509.get());
        const auto* const host = reinterpret_cast<const unsigned char*>("localhost");
        X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_ASC, host, -1, -1, 0);
        // The issuer is the subject itself, so whoever trusts this certificate needs no other.
        X509_set_issuer_name(x509.get(), name);
        X509_EXTENSION* const names =
            X509V3_EXT_conf_nid(nullptr, nullptr, NID_subject_alt_name, "DNS:localhost");
        // Adds a copy, so the extension is still ours to free.
        X509_add_ext(x509.get(), names, -1);
        X509_EXTENSION_free(names);
        // The signature covers all fields set above, so it must come last.
        X509_sign(x509.get(), pair.get(), EVP_sha256());

        certificate = text([&](BIO* to) { PEM_write_bio_X509(to, x509.get()); });
        // Without a cipher the key is written unencrypted.
        key = text([&](BIO* to) {
            PEM_write_bio_PrivateKey(to, pair.get(), nullptr, nullptr, 0, nullptr, nullptr);
        });
    }

  private:
    template <class Write>
    static std::string text(Write write) {
        const std::unique_ptr<BIO, int (*)(BIO*)> memory(BIO_new(BIO_s_mem()), BIO_free);
        write(memory.get());
        char* data = nullptr;
        const long size = BIO_get_mem_data(memory.get(), &data);
        // Copied here, because `data` belongs to the BIO that is freed on return.
        return {data, static_cast<std::size_t>(size)};
    }
};
