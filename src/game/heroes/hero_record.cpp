/*
 * Writes talent keys as text and reads them back.
 */
#include "game/heroes/hero_record.h"

#include <charconv>

std::optional<TalentKey> TalentKey::parse(std::string_view text) {
    // The last colon splits, so a branch may contain colons. "war:", "war:3x" and "war:-1" are
    // refused.
    const std::size_t colon = text.rfind(':');
    if (colon == text.npos) return std::nullopt;
    const char* const end = text.data() + text.size();
    TalentKey key{BranchId(text.substr(0, colon))};
    const auto [stop, fault] = std::from_chars(text.data() + colon + 1, end, key.node);
    if (fault != std::errc() || stop != end || key.node < 0) return std::nullopt;
    return key;
}

std::string TalentKey::text() const { return std::string(branch.text()) + ':' + std::to_string(node); }
