#include "content/kinds.h"

std::optional<Troop> Troop::parse(std::string_view text) {
    const auto colon = text.find(':');
    const auto type = kind_named<TroopType>(text.substr(0, colon));
    if (!type) return std::nullopt;
    if (colon == text.npos) return Troop{*type, 1};
    const std::string_view tier = text.substr(colon + 1);
    if (tier.size() != 1 || tier[0] < '1' || tier[0] >= '1' + TIERS) return std::nullopt;
    return Troop{*type, tier[0] - '0'};
}

std::string Troop::text() const {
    std::string text(name_of(type));
    text += ':';
    text += static_cast<char>('0' + tier);
    return text;
}

double army_size(const Army& army) {
    double size = 0;
    for (const auto& [troop, count] : army) size += count;
    return size;
}
