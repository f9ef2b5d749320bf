#include "backend/passwords.h"

#include <openssl/evp.h>

#include <charconv>
#include <stdexcept>

#include "base/base64.h"
#include "base/digest.h"

namespace {

constexpr std::size_t KEY_SIZE = 32, SALT_SIZE = 16;
constexpr std::uint64_t BLOCKS = 8, ROUNDS = 5, MEMORY = std::uint64_t{256} << 20;

std::string key_of(std::string_view password, std::string_view salt, int cost) {
    std::string key(KEY_SIZE, '\0');
    const auto* const salt_data = reinterpret_cast<const unsigned char*>(salt.data());
    if (EVP_PBE_scrypt(password.data(), password.size(), salt_data, salt.size(), std::uint64_t{1} << cost,
                       BLOCKS, ROUNDS, MEMORY, reinterpret_cast<unsigned char*>(key.data()), key.size()) != 1)
        throw std::runtime_error("OpenSSL refuses to hash a password");
    return key;
}

}  // namespace

// "cost:salt:key", so that old passwords stay good when the cost changes.

std::string passwords::hash(std::string_view password, int cost) {
    const std::string salt = digest::random_bytes(SALT_SIZE);
    return std::to_string(cost) + ":" + base64::encode(salt) + ":" +
           base64::encode(key_of(password, salt, cost));
}

bool passwords::matches(std::string_view password, std::string_view hashed) {
    const auto salt_at = hashed.find(':') + 1, key_at = hashed.rfind(':') + 1;
    int cost = 0;
    std::from_chars(hashed.data(), hashed.data() + hashed.size(), cost);
    const auto salt = base64::decode(hashed.substr(salt_at, key_at - 1 - salt_at));
    const auto key = base64::decode(hashed.substr(key_at));
    return salt && key && digest::same(key_of(password, *salt, cost), *key);
}
