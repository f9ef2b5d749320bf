#pragma once

#include <cstddef>
#include <string>
#include <string_view>

/// Digests, signatures and secrets. Results are raw bytes; `hex` makes them readable.
namespace digest {

std::string md5(std::string_view bytes);
std::string sha256(std::string_view bytes);
std::string hmac_sha256(std::string_view key, std::string_view bytes);

/// Two lower-case digits for each byte.
std::string hex(std::string_view bytes);

/// Bytes that nobody can guess, for tokens and salts.
std::string random_bytes(std::size_t count);

/// Compares a secret in a time that tells nothing about where the two differ.
bool same(std::string_view a, std::string_view b);

}  // namespace digest
