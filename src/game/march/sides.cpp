#include "game/march/sides.h"

#include "base/text.h"

bool is_undead(std::string_view name) {
    const std::string lower = text::lower(name);
    return lower.find("нежит") != lower.npos || lower.find("склеп") != lower.npos;
}
