#pragma once

#include <cstddef>
#include <optional>
#include <string>
#include <string_view>

/// Bytes packed into a zlib stream (RFC 1950).
namespace zip {

enum class Effort { small, fast };  ///< whether the stream shall be short, or there soon

std::string pack(std::string_view bytes, Effort effort = Effort::small);

/// Nothing when the stream is broken or cut off, when something follows it, or when more than `limit` bytes
/// come out.
std::optional<std::string> unpack(std::string_view stream, std::size_t limit);

}  // namespace zip
