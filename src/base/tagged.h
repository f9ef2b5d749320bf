#pragma once

#include "base/format.h"

namespace text {

/// "[ЛИС] Мира"; the name alone for whoever belongs to no alliance.
inline std::string tagged(std::string_view tag, std::string_view name) {
    return tag.empty() ? std::string(name) : filled("[%s] %s", tag, name);
}

}  // namespace text
