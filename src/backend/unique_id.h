#pragma once

#include <fmt/format.h>

#include <string>
#include <string_view>

#include "base/digest.h"

/// A new id that no other has: "8c9b3a5e-0d1f-4a2b-9c3d-…".
inline std::string unique_id() {
    const std::string digits = digest::hex(digest::random_bytes(16));
    const std::string_view all = digits;
    return fmt::format("{}-{}-{}-{}-{}", all.substr(0, 8), all.substr(8, 4), all.substr(12, 4),
                       all.substr(16, 4), all.substr(20));
}
