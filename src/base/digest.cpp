#include "base/digest.h"

#include <openssl/crypto.h>
#include <openssl/evp.h>
#include <openssl/hmac.h>
#include <openssl/rand.h>

#include <climits>
#include <stdexcept>

namespace digest {
namespace {

unsigned char* data_of(std::string& s) { return reinterpret_cast<unsigned char*>(s.data()); }

const unsigned char* data_of(std::string_view s) { return reinterpret_cast<const unsigned char*>(s.data()); }

std::string digest_of(std::string_view bytes, const EVP_MD* kind) {
    std::string result(EVP_MAX_MD_SIZE, '\0');
    unsigned size = 0;
    if (EVP_Digest(bytes.data(), bytes.size(), data_of(result), &size, kind, nullptr) != 1) {
        throw std::runtime_error("OpenSSL refuses a digest");
    }
    result.resize(size);
    return result;
}

}  // namespace

std::string md5(std::string_view bytes) { return digest_of(bytes, EVP_md5()); }
std::string sha256(std::string_view bytes) { return digest_of(bytes, EVP_sha256()); }

std::string hmac_sha256(std::string_view key, std::string_view bytes) {
    std::string result(EVP_MAX_MD_SIZE, '\0');
    unsigned size = 0;
    // OpenSSL takes a key without an address for no key at all, even when it is empty.
    const char* const key_data = key.empty() ? "" : key.data();
    if (key.size() > INT_MAX || !HMAC(EVP_sha256(), key_data, static_cast<int>(key.size()), data_of(bytes),
                                      bytes.size(), data_of(result), &size)) {
        throw std::runtime_error("OpenSSL refuses a signature");
    }
    result.resize(size);
    return result;
}

std::string hex(std::string_view bytes) {
    static constexpr char DIGITS[] = "0123456789abcdef";
    std::string result;
    result.reserve(2 * bytes.size());
    for (const char c : bytes) {
        const auto byte = static_cast<unsigned char>(c);
        result += DIGITS[byte >> 4];
        result += DIGITS[byte & 15];
    }
    return result;
}

std::string random_bytes(std::size_t count) {
    std::string result(count, '\0');
    if (count > INT_MAX || RAND_bytes(data_of(result), static_cast<int>(count)) != 1) {
        throw std::runtime_error("the system has no random bytes");
    }
    return result;
}

bool same(std::string_view a, std::string_view b) {
    return a.size() == b.size() && CRYPTO_memcmp(a.data(), b.data(), a.size()) == 0;
}

}  // namespace digest
