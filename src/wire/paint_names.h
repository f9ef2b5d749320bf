#pragma once

#include <string_view>

/// The painted ground of a kingdom lies in a folder named after its geography, on the server as on the
/// device.
namespace paint {

inline constexpr std::string_view MANIFEST = "manifest.json";

/// Whether a text can be the fingerprint of a geography: lower-case hexadecimal digits.
bool is_geo(std::string_view text);

/// Whether a manifest may list a file of this name.
bool is_file(std::string_view name);

}  // namespace paint
