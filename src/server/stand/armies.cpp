/*
 * Stand commands that send, park and inspect marches, launch a raid on the player, and damage or
 * report his wall. They are plain functions with typed arguments; `run<>` parses these, calls the
 * function and commits the player afterwards, so none of them commits by itself. The table at the
 * end gives each its name. Arguments left out arrive empty or 0, and march, raid and wall each
 * give that a meaning: the last march, a default city, a report without damage.
 */
#include "game/city/troops.h"
#include "game/defence/raids.h"
#include "game/defence/wall.h"
#include "game/heroes/heroes.h"
#include "game/march/fight.h"
#include "game/march/marches.h"
#include "game/march/routes.h"
#include "game/march/sending.h"
#include "server/services/moving_cities.h"
#include "server/stand/command.h"

// A player's armies, and those that come to his city.

namespace {

using namespace stand;

// The reply is a done one even if the march is blocked. What `march_block()` says is its text, and
// nothing is sent.
Reply why(Server&, GameState& player, const MarchTarget& target, const Army& army, OrNone<HeroId> hero,
          MarchKind kind) {
    return Reply::done(rules::march_block(player, target, army, hero, kind, {}));
}

struct MarchAnswer {
    bool ok = false;
    March march;

    void write_json(json::Writer& out) const {
        json::Keys keys(out);
        keys("ok", ok);
        // Without a march only `ok` is written, so that default values are not taken for those of
        // a real one.
        if (ok) {
            keys("id", march.id);
            keys("phase", march.phase);
            keys("kind", march.kind);
            keys("field_join", march.field_join);
            keys("arrive", march.arrive);
            keys("back_from", march.back_from);
            keys("back_start", march.back_start);
            keys("back_end", march.back_end);
            keys("back_path", march.back_path);
        }
        keys.close();
    }
};
/// The march of that id, or the one that left last.
MarchAnswer march(Server&, GameState& player, Id id) {
    if (player.marches.empty()) return {};
    const March* const found = id.empty() ? &player.marches.back() : rules::march_by_id(player, id);
    return found ? MarchAnswer{true, *found} : MarchAnswer{};
}

/// A new army stands on a cell at once.
Reply park(Server&, GameState& player, double x, double y) {
    const Army army{{{TroopType::infantry, 1}, 800}, {{TroopType::archer, 1}, 400}};
    // The player gets these 1200 soldiers first, so that the march has an army to take.
    rules::add_to(player.troops, army);
    const auto hero = std::ranges::find_if(
        player.heroes, [&](const auto& each) { return !rules::hero_busy(player, each.first); });
    if (hero == player.heroes.end()) return Reply::refused("Нет свободного героя");
    const Vec2 cell{x, y};
    // The march is made by the usual rules, which may still refuse it; only then is it moved to
    // its cell.
    const ActionResult sent =
        rules::send_march(player, {}, army, hero->first, MarchKind::move, OrderPoint(cell), {}, false);
    if (!sent) return Reply::refused(sent.text);
    March& march = player.marches.back();
    // Start and end are the same cell and the arrival is now, so no road is left. With the idle
    // phase the army counts as standing there from this moment.
    march.path = {cell, cell};
    march.arrive = player.now();
    march.to = cell;
    march.phase = MarchPhase::idle;
    march.idle_since = player.now();
    return Reply::done();
}

struct RaidAnswer {
    bool ok = true;
    std::string text;
    std::optional<IncomingRaid> raid;
    std::vector<Vec2> thru;  ///< cities through which it leads, since there is no way around them
    static constexpr Fields fields{field("ok", &RaidAnswer::ok), field("text", &RaidAnswer::text, omit_empty),
                                   field("inc", &RaidAnswer::raid), field("route_thru", &RaidAnswer::thru)};
};
RaidAnswer raid(Server&, GameState& player, std::string city) {
    if (city.empty()) city = "raider";
    const AiCityId id(city);
    if (!player.ai.contains(id)) return {.ok = false, .text = "нет ИИ-города " + city};
    rules::launch_ai_attack(player, id, player.now(), "Набег");
    // No incoming raid after the launch means that none was sent, and the answer is a bare failure
    // without text.
    if (player.incoming.empty()) return {.ok = false};
    const IncomingRaid& sent = player.incoming.back();
    // The route is worked out here only to list the cities it crosses; the raid itself is not
    // changed.
    return {.raid = sent, .thru = rules::march_route(player, sent.from, player.home_pos(), sent.army).thru};
}

struct WallAnswer {
    bool ok = true;
    WallState wall;
    double durability = 0, max = 0;
    std::int64_t falls_at = -1, now = 0;
    Vec2 home;
    std::int64_t shield_until = 0;
    int moved = 0, moved_beside_others = 0;  ///< cities of the whole kingdom

    static constexpr Fields fields{
        field("ok", &WallAnswer::ok),          field("ws", &WallAnswer::wall),
        field("d", &WallAnswer::durability),   field("max", &WallAnswer::max),
        field("zero", &WallAnswer::falls_at),  field("now", &WallAnswer::now),
        field("home", &WallAnswer::home),      field("shield", &WallAnswer::shield_until),
        field("relocate", &WallAnswer::moved), field("fallback", &WallAnswer::moved_beside_others)};
};
/// Damages the wall, as if that ruler had done it, and tells how it is.
WallAnswer wall(Server& server, GameState& player, int durability, std::int64_t burns_s,
                const std::string& attacker) {
    const std::int64_t now = player.now();
    // Puts a new wall state in place of the whole old one. A burn of 600 seconds begun at 1000
    // lasts until 1600. With 0 seconds the wall is left alone and the command only reports it.
    if (burns_s > 0) player.wall_s = {.durability = durability, .at = now, .burns_until = now + burns_s};
    const auto players = server.realm.players();
    const auto foe = std::ranges::find(players, attacker, &GameState::pname);
    // If no player has that name, `hit_from` keeps the default it has just been given. Coordinates
    // are turned into whole numbers.
    if (burns_s > 0 && foe != players.end())
        player.wall_s.hit_from = {math::to_int((*foe)->home_pos().x), math::to_int((*foe)->home_pos().y)};
    const MovingCities::Counts moved = server.realm.service<MovingCities>()->counts();
    // A `falls_at` of -1 means that `wall_falls_at()` gave no time.
    return {.wall = player.wall_s,
            .durability = rules::wall_now(player),
            .max = rules::wall_max(player),
            .falls_at = rules::wall_falls_at(player).value_or(-1),
            .now = now,
            .home = player.home_pos(),
            .shield_until = player.shield_until,
            .moved = moved.wall,
            .moved_beside_others = moved.beside_others};
}

// The number is how many arguments must be given. `why` and `park` need all of theirs, while the
// others work with none.
constexpr Command ARMY_COMMANDS[] = {
    {"why", 4, run<&why>},   {"march", 0, run<&march>}, {"park", 2, run<&park>},
    {"raid", 0, run<&raid>}, {"wall", 0, run<&wall>},
};

}  // namespace

std::span<const Command> stand::of_armies() { return ARMY_COMMANDS; }
