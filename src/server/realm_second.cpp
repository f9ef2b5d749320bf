#include "base/clock.h"
#include "base/log.h"
#include "content/object_traits.h"
#include "content/world.h"
#include "game/city/buildings.h"
#include "game/defence/wall.h"
#include "game/heroes/forces.h"
#include "game/land.h"
#include "game/march/repath.h"
#include "game/progress/ruler.h"
#include "kingdom/gates.h"
#include "server/realm.h"

// What happens in each second of the kingdom.

void Realm::play(std::int64_t now) {
    while (this->now() < now) {
        const std::int64_t t = this->now() + 1;
        clock.freeze(static_cast<double>(t));
        is_playing_ = true;
        play_second(t);
        is_playing_ = false;
    }
}

void Realm::play_second(std::int64_t t) {
    steps.begin();
    late = 0;
    home.grid.stat.begin_second();
    rules::bring_back(home.kingdom, t - 1, t);
    if (war) rules::bring_back(war->kingdom, t - 1, t);
    watch_gates(t);
    play_players(t);
    steps.end("players");
    if (index_.has_marches()) {
        lead_around(home, t);
        if (war) lead_around(*war, t);
    }
    steps.end("nav_repath");
    for (const auto& service : services_) {
        service->second(t);
        steps.end(service->step());
    }
    if (t >= next_clearing_) clear_cities();
    refill(t);
    steps.end("spawn");
    play_players(t);  // what came of all that, still in this second
    steps.end("players");
    show_players(t);
    steps.end("sync");
}

/// Lets everybody play up to the second. One player's deeds can make something due for another, so this goes
/// on until nobody has anything left to do.
void Realm::play_players(std::int64_t t) {
    constexpr int MOST_ROUNDS = 1000;
    const std::size_t count = players().size();
    for (int round = 0; index_.next_due(0, t) < count; ++round) {
        if (round == MOST_ROUNDS) {
            const std::size_t first = index_.next_due(0, t);
            for (std::size_t place = first; place < count; place = index_.next_due(place + 1, t)) ++late;
            logs::error("dalvorn: second {} does not end for {} players, the first is {}", t, late,
                        players()[first]->uid.text());
            return;
        }
        for (std::size_t place = 0; (place = index_.next_due(place, t)) < count; ++place) {
            catch_up(*players()[place]);
            index_.ticked(place);
        }
    }
}

void Realm::catch_up(GameState& player) {
    const Deed deed(*this, player);
    player.last_seen = std::max(player.last_seen, now() - 1);  // nothing has happened to him until then
    rules::tick(player, now());
}

/// Marches stop at a gate that shuts, and only a tick looks after that.
void Realm::watch_gates(std::int64_t t) {
    const auto is_gate = [this](Id id) {
        const MapObject* const object = home.kingdom.objects.find(id);
        return object && object->kind == ObjectKind::gate;
    };
    const MapObjects::Changes changes = home.kingdom.objects.changes_since(gates_seen_);
    const bool is_open = gates::throne_open(t);
    const bool has_changed = std::exchange(throne_open_, is_open) != is_open;
    if (has_changed || changes.all || std::ranges::any_of(changes.ids, is_gate)) index_.wake_all();
}

/// Leads marches around what has come to stand in their way.
void Realm::lead_around(Land& land, std::int64_t t) {
    land.grid.follow(t);
    const Roadblocks added(land.grid.take_fresh());
    if (added.empty()) return;
    for (GameState* const player : players())
        if (player->nav == &land.grid) rules::repath_blocked(*player, added, t);
}

PlayerFacts Realm::facts() const {
    return {.aim_at = [this](Id object) { return is_needed(object); },
            .are_away = [this](Id uid) { return war && spawn::city_of(war->kingdom, uid); }};
}

/// Takes off the map what players have beaten or emptied, and brings others.
void Realm::refill(std::int64_t t) {
    if (!spawn::on(home.kingdom.terrain())) return;
    reaper_.reap(t, facts());
    if (!spawn.home_q.empty()) spawn::fill_home(home.kingdom, spawn, t, facts());
    if (t < next_fill_) return;
    next_fill_ = t + math::to_int<std::int64_t>(data().world.rings.spawn.pass_s);
    fill_areas(t);
}

Realm::Refilled Realm::refill_now() {
    Refilled refilled{.gone = reaper_.reap(now(), facts())};
    refilled.added = spawn::fill_home(home.kingdom, spawn, now(), facts()).added;
    const std::vector<Id> added = filler_.fill(now()).added;
    refilled.added.insert(refilled.added.end(), added.begin(), added.end());
    return refilled;
}

void Realm::fill_areas(std::int64_t t) {
    const double start = clocks::steady();
    const AreaFiller::Filled filled = filler_.fill(t);
    if (filled.added.empty() && filled.fail.empty()) return;
    std::size_t live = 0;
    for (const ObjectKind kind : kinds_with<&ObjectTraits::is_live>)
        live += home.kingdom.objects.of(kind).size();
    logs::info("dalvorn: наполнение — добавлено {}, живых {}, без места {}, {:.0f} мс", filled.added.size(),
               live, filled.fail.empty() ? "0" : json::text(filled.fail), (clocks::steady() - start) * 1000);
}

/// Lets the map show what has become of the players, and them what has become of their land.
void Realm::show_players(std::int64_t t) {
    const std::vector<std::size_t> changed = index_.take_changed();
    for (const std::size_t place : changed)
        for (const auto& service : services_) service->changed(*players()[place], t);
    for (const std::size_t place : changed) show_city(*players()[place]);

    const auto share = [this](GameState& player) {
        static const std::vector<OwnLand> NONE;
        const std::vector<OwnLand>& land =
            player.map_id == MapName::war || player.alliance.empty() ? NONE : land_.of(player.alliance);
        if (player.flags == land) return;
        player.flags = land;
        player.touch();
    };
    if (land_.follow(t))
        std::ranges::for_each(players(), [&](GameState* player) { share(*player); });
    else
        std::ranges::for_each(changed, [&](std::size_t place) { share(*players()[place]); });
}

void Realm::show_city(const GameState& player) {
    const MapObject* const city = this->city(player.uid);
    if (!city) return;
    MapObject seen = *city;
    seen.name = player.pname;
    seen.tag = player.alliance_tag;
    seen.alliance = player.alliance;
    seen.power = rules::power(player);
    seen.level = rules::building_level(player, rules::TOWN_HALL);
    seen.shield_until = player.shield_until;
    const RulerLook look = rules::ruler_prof(player);
    seen.avatar = look.avatar;
    seen.frame = look.frame;
    const bool is_damaged = !player.wall_s.empty();
    seen.wall_strength = is_damaged ? player.wall_s.durability : 0;
    seen.wall_at = is_damaged ? player.wall_s.at : 0;
    seen.burns_until = is_damaged ? player.wall_s.burns_until : 0;
    seen.wall_max = is_damaged ? rules::wall_max(player) : 0;
    if (seen == *city) return;
    land_of(player).kingdom.objects.change(city->id, [&](MapObject& object) { object = std::move(seen); });
}

bool Realm::prepare(double budget_ms) { return home.grid.begin_follow(now()) || home.grid.prep(budget_ms); }
