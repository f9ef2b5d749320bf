#include "content/summon.h"

bool Give::read_json(json::Reader& in) {
    *this = {};
    return in.object([&](std::string_view key) { return read_part(in, key); });
}

bool Give::read_part(json::Reader& in, std::string_view key) {
    constexpr std::string_view SHARD = "shard_";
    const bool names_hero = key == "hero";
    if (!names_hero && !key.starts_with(SHARD)) return kind == Kind::items && items.read_part(in, key);
    if (kind != Kind::items || !items.empty()) return in.refuse("герой или знаки стоят одни");
    if (names_hero) {
        kind = Kind::hero;
        return json::read(in, rarity);
    }
    kind = Kind::shards;
    return json::from_text(in, key.substr(SHARD.size()), rarity) && json::read(in, shards);
}

template bool json::read(json::Reader&, SummonTable&);
