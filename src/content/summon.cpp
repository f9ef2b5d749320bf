/*
 * Reads what a chest gives. The key decides between a hero, shards and plain amounts, and plain
 * amounts go on to Reward.
 */
#include "content/summon.h"

bool Give::read_json(json::Reader& in) {
    *this = {};
    return in.object([&](std::string_view key) { return read_part(in, key); });
}

bool Give::read_part(json::Reader& in, std::string_view key) {
    constexpr std::string_view SHARD = "shard_";
    const bool names_hero = key == "hero", names_shards = key.starts_with(SHARD);
    // The first test refuses any key after a hero or shards; the second refuses a hero or shards
    // after plain amounts.
    if (kind != Kind::items || ((names_hero || names_shards) && !items.empty()))
        return in.refuse("герой или знаки стоят одни");
    if (names_hero) {
        kind = Kind::hero;
        return json::read(in, rarity);
    }
    if (!names_shards) return items.read_part(in, key);
    kind = Kind::shards;
    // What follows "shard_" in the key names the rarity; the value is the number of shards.
    return json::from_text(in, key.substr(SHARD.size()), rarity) && json::read(in, shards);
}

template bool json::read(json::Reader&, SummonTable&);
