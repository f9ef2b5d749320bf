#pragma once

#include <span>

#include "life/phone.h"

/// Something that simulated players do to each other, or for each other.
struct Feud {
    std::string_view name;
    /// False when there was nothing of the kind to do.
    bool (*come)(Phone& phone, Random& luck);
};

std::span<const Feud> feuds();
