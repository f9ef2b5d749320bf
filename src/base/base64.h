#pragma once

#include <optional>
#include <string>
#include <string_view>

/// Bytes as Base64 text. Decoding accepts exactly what encoding writes: no blanks, no loose bits, the padding
/// of the form.
namespace base64 {

/// With "+", "/" and "=" at the end.
std::string encode(std::string_view bytes);
std::optional<std::string> decode(std::string_view text);

/// For tokens and addresses: with "-", "_" and nothing at the end.
std::string encode_url(std::string_view bytes);
std::optional<std::string> decode_url(std::string_view text);

}  // namespace base64
