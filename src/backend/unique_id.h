#pragma once

#include <string>

#include "base/digest.h"

/// A new id that no other has: "8c9b3a5e-0d1f-4a2b-9c3d-…".
inline std::string unique_id() {
    std::string id = digest::hex(digest::random_bytes(16));
    id[12] = '4';
    for (const std::size_t place : {8u, 13u, 18u, 23u}) id.insert(place, "-");
    return id;
}
