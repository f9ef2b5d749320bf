#include "staging/town.h"

#include "base/format.h"
#include "content/heroes.h"
#include "game/heroes/heroes.h"
#include "game/march/battle_report.h"
#include "game/march/reports.h"
#include "game/save.h"
#include "server/stand/command.h"

// What a player owns, and what he sees.

namespace {

using namespace stand;

/// Old battles, as long as wished, so that a player has as much as after weeks.
Count reports(Server&, GameState& player, int count, int size) {
    for (int i = 1; i <= count; ++i) {
        Report report{.kind = ReportKind::camp,
                      .side = ReportSide::defense,
                      .title = text::filled("Пробный бой %d", i),
                      .time = player.now() - 3600,
                      .win = true};
        BattleReport battle;
        battle.replay.frames.resize(1);
        std::string padding = size > 0 ? "Ыж" : "Ы";
        for (int written = 8; written <= size; written += 4) padding += "Ыж";
        battle.replay.events = {{.text = padding}};
        report.battle = std::move(battle);
        rules::add_report(player, std::move(report));
    }
    return {.n = player.reports.size()};
}

template <auto MEMBER, class Key, class Value>
Done add(Server&, GameState& player, const OrderedMap<Key, Value>& amounts) {
    for (const auto& [key, amount] : amounts) (player.*MEMBER)[key] += amount;
    return {};
}

Done wound(Server&, GameState& player, const Army& army) {
    for (const auto& [troop, count] : army) player.wounded[troop] += count;
    player.wounded.erase_if([](const auto& each) { return each.second < 1; });
    return {};
}

Done count_up(Server&, GameState& player, const OrderedMap<Counter, double>& amounts) {
    for (const auto& [counter, amount] : amounts) player.stats[counter] += amount;
    return {};
}

Done give_keys(Server&, GameState& player, const OrderedMap<Chest, int>& keys) {
    for (const auto& [chest, count] : keys) player.daily.summon.keys(chest) += count;
    return {};
}

Done gems(Server&, GameState& player, int count) {
    player.gems = count;
    return {};
}

Done slow(Server&, GameState& player, double seconds) {
    for (BuildEntry& entry : player.build_queue) entry.end += math::to_int<std::int64_t>(seconds);
    return {};
}

Done build(Server&, GameState& player, BuildingId key, int level) {
    if (data().building(key)) staging::set_level(player, key, level);
    return {};
}
Done town_hall(Server& server, GameState& player, int level) {
    return build(server, player, "town_hall", level);
}

Done open_hero(Server&, GameState& player, HeroId id) {
    if (data().hero(id)) rules::unlock_hero(player, id);
    return {};
}

Done hero_levels(Server&, GameState& player, int level) {
    for (auto& [id, hero] : player.heroes) hero.level = std::max(1, level);
    return {};
}

Done hero_stars(Server&, GameState& player, int stars) {
    for (auto& [id, hero] : player.heroes) hero.stars = math::clamp(stars, 1, rules::hero_star_max(id));
    return {};
}

Done own_look(Server&, GameState& player, Id look) {
    player.daily.cosmetics.push_back(look);
    return {};
}

Done shield_off(Server&, GameState& player) {
    player.shield_until = 0;
    return {};
}
Done shield_on(Server&, GameState& player) {
    player.shield_until = player.now() + 3600;
    return {};
}

struct FogAnswer {
    bool ok = true;
    int version = 0, size = 0, chunk = 0;
    std::string packed;
    std::size_t saved = 0;  ///< bytes of the player's record
    static constexpr Fields fields{field("ok", &FogAnswer::ok),    field("v", &FogAnswer::version),
                                   field("n", &FogAnswer::size),   field("c", &FogAnswer::chunk),
                                   field("b", &FogAnswer::packed), field("save", &FogAnswer::saved)};
};
FogAnswer fog(Server&, GameState& player, double x, double y, double radius) {
    if (radius > 0 && player.fog.reveal({x, y}, radius)) ++player.fog_v;
    return {.version = player.fog_v,
            .size = player.fog.size(),
            .chunk = player.fog.chunk(),
            .packed = player.fog.pack(),
            .saved = state_text(player, Form::store).size()};
}

constexpr Command TOWN_COMMANDS[] = {
    {"reports", 1, run<&reports>},
    {"troops", 1, run<&add<&SaveState::troops, Troop, double>>},
    {"wounded", 1, run<&wound>},
    {"res", 1, run<&add<&SaveState::resources, Resource, double>>},
    {"speedups", 1, run<&add<&SaveState::speedups, Speedup, int>>},
    {"stat", 1, run<&count_up>},
    {"summon_keys", 1, run<&give_keys>},
    {"gems", 1, run<&gems>},
    {"slow", 1, run<&slow>},
    {"th", 1, run<&town_hall>},
    {"build", 2, run<&build>},
    {"hero_open", 1, run<&open_hero>},
    {"hero_lv", 1, run<&hero_levels>},
    {"hero_star", 1, run<&hero_stars>},
    {"cosm", 1, run<&own_look>},
    {"shield_off", 0, run<&shield_off>},
    {"shield_on", 0, run<&shield_on>},
    {"fog", 0, run<&fog>},
};

}  // namespace

std::span<const Command> stand::of_town() { return TOWN_COMMANDS; }
