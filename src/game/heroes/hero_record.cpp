#include "game/heroes/hero_record.h"

std::optional<TalentKey> TalentKey::parse(std::string_view text) {
    const std::size_t colon = text.rfind(':');
    if (colon == text.npos || text.size() != colon + 2) return std::nullopt;
    const char digit = text[colon + 1];
    if (digit < '0' || digit > '9') return std::nullopt;
    return TalentKey{BranchId(text.substr(0, colon)), digit - '0'};
}

std::string TalentKey::text() const {
    return std::string(branch.text()) + ':' + static_cast<char>('0' + node);
}
