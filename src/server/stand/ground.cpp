/*
 * Reports and changes what stands on the ground of the kingdom. Some commands deal with the forest
 * and the city of the player: they put the city among trees or look for a cell that only a
 * fallback route reaches. Others refill the map, beat camps, list what belongs to a city and check
 * the free space around cities. Changes to map objects made here go through the object store by
 * id, and the larger refills and clearings are left to the realm. The forest mask may be absent,
 * and then all ground counts as open and in reach.
 */
#include "base/clock.h"
#include "base/format.h"
#include "content/object_traits.h"
#include "content/world.h"
#include "game/march/routes.h"
#include "kingdom/city_zone.h"
#include "server/services/moving_cities.h"
#include "server/stand/command.h"

// What stands where: forest, provinces, and the ground around cities.

namespace {

using namespace stand;

Land& home_of(const Server& server) { return server.realm.home; }

// The place is kept twice, in the player's state and in the city object on the map, and both must
// change together. The player must have a city on the map, which the caller checks first.
void move_city(const Server& server, GameState& player, Vec2 place) {
    player.home_cell = place;
    home_of(server).kingdom.objects.change(server.realm.city(player.uid)->id,
                                           [place](MapObject& city) { city.put_at(place); });
}

/// The nearest forest in the same ring.
std::optional<Vec2> forest_near(const Kingdom& land, Vec2 home) {
    constexpr int NEAREST = 3, FARTHEST = 79;
    const FieldMask* const forest = land.forest();
    const Zones& zones = land.terrain().zones;
    // Circles grow one cell at a time, so the first hit is the nearest up to rounding. A circle
    // has 8 * radius points, 24 at radius 3, which puts neighbours about 0.79 cells apart at every
    // radius and leaves few cells out. Without a forest mask the loop never starts and the answer
    // is empty.
    for (int radius = NEAREST; forest && radius <= FARTHEST; ++radius)
        for (int i = 0; i < 8 * radius; ++i) {
            const Vec2 p = (home + Vec2::at_angle(math::TAU * i / (8 * radius)) * radius).rounded();
            // Tested first in the condition below, so that the mask and the zones are not asked
            // about cells off the map.
            const bool is_inside = p.x > 0 && p.y > 0 && p.x < land.size() && p.y < land.size();
            if (is_inside && !forest->is_field(p) && zones.zone_of(p) == zones.zone_of(home)) return p;
        }
    return std::nullopt;
}

// `ok` stays false when the player has no city or no forest cell was found for the move. `from` is
// filled only by a move.
struct CityAnswer {
    bool ok = false;
    double x = 0, y = 0;
    std::optional<Vec2> from;  ///< before it moved
    bool is_open = true, in_reach = true;
    std::int64_t shield_until = 0, now = 0;

    static constexpr Fields fields{field("ok", &CityAnswer::ok),
                                   field("x", &CityAnswer::x),
                                   field("y", &CityAnswer::y),
                                   field("from", &CityAnswer::from),
                                   field("field", &CityAnswer::is_open),
                                   field("reach", &CityAnswer::in_reach),
                                   field("shield_until", &CityAnswer::shield_until),
                                   field("now", &CityAnswer::now)};
};
/// Tells how the city stands. "move": it stands in the forest now, as if that had grown; "stuck": and for
/// good.
CityAnswer city_forest(Server& server, GameState& player, const std::string& order, const std::string& how) {
    // With no order it only reports. "stuck" counts only together with "move", because giving up
    // the city makes sense here only once it stands in the forest.
    const Kingdom& land = home_of(server).kingdom;
    if (!server.realm.city(player.uid)) return {};
    CityAnswer answer{.ok = true};
    if (order == "move") {
        const auto place = forest_near(land, player.home_pos());
        // Returns before anything has changed, so a failed search leaves the city where it was.
        if (!place) return {};
        answer.from = player.home_pos();
        move_city(server, player, *place);
        if (how == "stuck") server.realm.service<MovingCities>()->give_up(player);
    }
    // Read after the move, so the answer describes the new place and `from` the old one.
    const Vec2 home = player.home_pos();
    const FieldMask* const forest = land.forest();
    answer.x = home.x, answer.y = home.y;
    // A kingdom without a forest mask has no trees, so its cities stand open and in reach.
    answer.is_open = !forest || forest->is_field(home);
    answer.in_reach = !forest || forest->in_reach(home);
    answer.shield_until = player.shield_until;
    answer.now = player.now();
    return answer;
}

// `tried` counts the routes that were computed, not the cells looked at. `is_cut` is also set when
// the number of tries runs out, so false with `ok` false means that the whole map was searched.
struct PointAnswer {
    bool ok = false;
    double x = 0, y = 0;
    int tried = 0;
    bool is_cut = false;  ///< the time was over

    static constexpr Fields fields{field("ok", &PointAnswer::ok), field("x", &PointAnswer::x, omit_empty),
                                   field("y", &PointAnswer::y, omit_empty), field("n", &PointAnswer::tried),
                                   field("cut", &PointAnswer::is_cut, omit_empty)};
};
/// Looks for a cell in the forest to which no army finds a real way.
PointAnswer fallback_point(Server& server, GameState& player, int limit) {
    // Seconds of the steady clock. Finding a route is the slow part, so both this and the number
    // of tries bound how long the command holds up its caller.
    constexpr double PATIENCE = 4;
    constexpr int USUAL = 200;
    const Kingdom& land = home_of(server).kingdom;
    const FieldMask* const forest = land.forest();
    const Zones& zones = land.terrain().zones;
    const Zone own = zones.zone_of(player.home_pos());
    const Army scouts{{{TroopType::infantry, 2}, 1}};
    const double start = clocks::steady();
    PointAnswer answer;
    // Every second cell in both directions is tried, a quarter of them all, with a margin of two
    // cells at the edges. A lone suitable cell at odd coordinates is therefore not found.
    for (int y = 2; forest && y < land.size() - 2; y += 2)
        for (int x = 2; x < land.size() - 2; x += 2) {
            const Vec2 p{1.0 * x, 1.0 * y};
            // These cheap tests come before the route: the cell must be forest, out of reach by
            // the mask and in the player's own zone. Cells dropped here do not count as tried.
            if (forest->is_field(p) || forest->in_reach(p) || zones.zone_of(p) != own) continue;
            // A limit of 0 or less means 200. The test stands before the next try, so with exactly
            // 200 suitable cells the search ends uncut, and a 201st sets `is_cut`.
            answer.is_cut =
                answer.tried >= (limit > 0 ? limit : USUAL) || clocks::steady() - start > PATIENCE;
            if (answer.is_cut) return answer;
            ++answer.tried;
            // The mask only suggests that a cell is hard to reach. The route from the player's
            // city decides, and the cell is taken when that route is marked as a fallback.
            if (!rules::march_route(player, player.home_pos(), p, scouts).fallback) continue;
            answer.ok = true;
            answer.x = p.x, answer.y = p.y;
            return answer;
        }
    return answer;
}

// What is kept in number.

struct SpawnAnswer {
    bool ok = true;
    std::string text;
    std::vector<Id> gone, added;
    std::size_t queue = 0, live = 0;
    int fog_chunk = 0;
    bool fog_upd = false;

    static constexpr Fields fields{field("ok", &SpawnAnswer::ok),
                                   field("text", &SpawnAnswer::text, omit_empty),
                                   field("gone", &SpawnAnswer::gone),
                                   field("added", &SpawnAnswer::added),
                                   field("q", &SpawnAnswer::queue),
                                   field("live", &SpawnAnswer::live),
                                   field("fog_chunk", &SpawnAnswer::fog_chunk),
                                   field("fog_upd", &SpawnAnswer::fog_upd)};
};
SpawnAnswer fill_up(Server& server, GameState&) {
    Realm& realm = server.realm;
    const Kingdom& land = realm.home.kingdom;
    // On terrain where spawning is off, nothing is refilled and the answer says why.
    if (!spawn::on(land.terrain()))
        return {.ok = false, .text = "служба наполнения выключена (карта < 1200)"};
    Realm::Refilled refilled = realm.refill_now();
    // Only objects that belong to an area count as live; those of a player's home have to carry an
    // area too to be counted.
    const auto is_counted = [](const MapObject& object) {
        return spawn::is_live(object.kind) && !object.area.empty();
    };
    return {.gone = std::move(refilled.gone),
            .added = std::move(refilled.added),
            .queue = realm.spawn.spawn_q.size(),
            .live = static_cast<std::size_t>(std::ranges::count_if(land.objects, is_counted)),
            .fog_chunk = land.fog_chunk(),
            .fog_upd = data().world.rings.spawn.fog_upd};
}

// `ok` means that at least one camp was beaten. `home` is filled only by the command for the
// player's own camps.
struct Killed {
    bool ok = false;
    std::vector<Id> ids;
    std::optional<Vec2> home;
    static constexpr Fields fields{field("ok", &Killed::ok), field("ids", &Killed::ids),
                                   field("home", &Killed::home)};
};
/// Beats the camps that `is_meant` names, as armies would.
template <class IsMeant>
Killed kill_camps(const Server& server, std::size_t most, IsMeant is_meant) {
    constexpr int MINUTE = 60;
    MapObjects& objects = home_of(server).kingdom.objects;
    Killed killed;
    // The ids are gathered first, so that no object changes while the list of camps is being
    // walked.
    for (const MapObject* const camp : objects.of(ObjectKind::camp))
        if (killed.ids.size() < most && camp->alive && is_meant(*camp)) killed.ids.push_back(camp->id);
    for (const Id id : killed.ids)
        objects.change(id, [&](MapObject& camp) {
            const Camp* const row = data().camp(camp.sub);
            camp.alive = false;
            // The content gives minutes: 5 makes the camp return 300 seconds from now. A camp
            // whose `sub` has no row in the content may return at once.
            camp.respawn_at = server.realm.now() + (row ? row->respawn_min : 0) * MINUTE;
        });
    killed.ok = !killed.ids.empty();
    return killed;
}
Killed kill_of_areas(Server& server, GameState&, int count) {
    // A negative count becomes 0 before the cast, which would otherwise turn it into a huge number
    // and beat every camp.
    return kill_camps(server, static_cast<std::size_t>(std::max(0, count)),
                      [](const MapObject& camp) { return !camp.area.empty(); });
}
Killed kill_of_home(Server& server, GameState& player) {
    // Serves as no real limit, yet no more than this many camps are beaten in one call.
    constexpr std::size_t ALL = 1000;
    Killed killed = kill_camps(server, ALL, [&](const MapObject& camp) { return camp.home == player.uid; });
    killed.home = player.home_pos();
    return killed;
}

// Three lists around one city: the objects that name the player as their home, the entries still
// waiting for a place, and strangers nearby. `passes` repeats `spawn_n` of the spawn record, so
// two answers can show whether it moved on.
struct ProvinceAnswer {
    struct Object {
        Id id;
        ObjectKind kind{};
        Id sub;
        double x = 0, y = 0;
        bool alive = true;
        std::int64_t born = 0;
        bool river = false, reach = true;

        static constexpr Fields fields{
            field("id", &Object::id),     field("kind", &Object::kind),   field("sub", &Object::sub),
            field("x", &Object::x),       field("y", &Object::y),         field("alive", &Object::alive),
            field("born", &Object::born), field("river", &Object::river), field("reach", &Object::reach)};
    };
    // A waiting entry together with the reasons that keep it from being placed. `home` is not
    // sent, as it is the asking player in every entry; `keyless` names it as the member without a
    // key.
    struct Waiting : HomeDue {
        OrderedMap<std::string, int> why;  ///< how many cells are no good for what reason

        static constexpr Fields fields{field("k", &Waiting::k),         field("sub", &Waiting::sub),
                                       field("level", &Waiting::level), field("x", &Waiting::x),
                                       field("y", &Waiting::y),         field("due", &Waiting::due),
                                       field("why", &Waiting::why)};
        [[maybe_unused]] static constexpr auto keyless = std::tuple{&Waiting::home};
    };
    struct Alien {
        Id id;
        ObjectKind kind{};
        Id sub, area;
        double distance = 0;
        std::int64_t born = 0;

        static constexpr Fields fields{field("id", &Alien::id),      field("kind", &Alien::kind),
                                       field("sub", &Alien::sub),    field("area", &Alien::area),
                                       field("d", &Alien::distance), field("born", &Alien::born)};
    };
    bool ok = true;
    std::vector<Object> objects;
    std::vector<Waiting> queue;
    std::vector<Alien> aliens;
    Vec2 home;
    std::int64_t now = 0, passes = 0;

    static constexpr Fields fields{
        field("ok", &ProvinceAnswer::ok),         field("objs", &ProvinceAnswer::objects),
        field("q", &ProvinceAnswer::queue),       field("alien", &ProvinceAnswer::aliens),
        field("home", &ProvinceAnswer::home),     field("now", &ProvinceAnswer::now),
        field("spawn_n", &ProvinceAnswer::passes)};
};
/// What belongs to the player's city, what it waits for, and what else stands around it.
ProvinceAnswer province_of(Server& server, GameState& player) {
    // In cells from the city. The lower bound leaves out strangers on the home cell itself, where
    // the distance is 0.
    constexpr double NEAR = 0.5, FAR = 12.5;
    const Kingdom& land = home_of(server).kingdom;
    const SpawnRecord& record = server.realm.spawn;
    const Vec2 home = player.home_pos();
    const FieldMask* const forest = land.forest();
    ProvinceAnswer answer{.home = home, .now = player.now(), .passes = record.spawn_n};
    for (const MapObject& object : land.objects) {
        const double distance = object.at().distance(home);
        // Objects of the player are listed at any distance; the bounds apply only to the others.
        if (object.home == player.uid)
            answer.objects.push_back({.id = object.id,
                                      .kind = object.kind,
                                      .sub = object.sub,
                                      .x = object.x,
                                      .y = object.y,
                                      .alive = object.alive,
                                      .born = object.born,
                                      .river = land.terrain().water().crosses(home, object.at()),
                                      .reach = !forest || forest->in_reach(object.at())});
        else if (distance >= NEAR && distance <= FAR)
            answer.aliens.push_back({object.id, object.kind, object.sub, object.area,
                                     math::round(distance * 10) / 10, object.born});
    }
    // The reasons are worked out now against the present map, not taken from the queue.
    for (const HomeDue& entry : record.home_q)
        if (entry.home == player.uid)
            answer.queue.push_back({entry, spawn::home_faults(land, record, entry)});
    return answer;
}

// The free ground around cities.

struct ZoneAnswer {
    bool ok = true;
    std::size_t cities = 0;
    std::vector<std::string> bad;
    std::vector<Id> moved, pending;

    static constexpr Fields fields{field("ok", &ZoneAnswer::ok), field("cities", &ZoneAnswer::cities),
                                   field("bad", &ZoneAnswer::bad), field("moved", &ZoneAnswer::moved),
                                   field("pending", &ZoneAnswer::pending)};
};
// Only reads the map. A pair of cities that stand too close can appear twice, as each city is
// compared with its own neighbours.
ZoneAnswer check_zones(Server& server, GameState&) {
    constexpr double FAR = 20;
    const MapObjects& objects = home_of(server).kingdom.objects;
    ZoneAnswer answer;
    for (const MapObject* const city : objects.of(ObjectKind::player)) {
        ++answer.cities;
        for (const MapObject* const object : objects.near(city->at(), FAR)) {
            const ObjectTraits& traits = traits_of(object->kind);
            // Objects that are neither cities nor bound to keep away from them may stand close.
            if (object == city || !(traits.is_city || traits.keeps_off_cities)) continue;
            const double gap =
                city_zone::zone_gap(object->kind, object->at(), std::array{city->at()}, object->radius);
            // The small allowance keeps rounding from being reported: if the free zone were 3
            // cells, a gap of 2.9995 would pass and one of 2.99 would not.
            if (gap < city_zone::zone_free() - 0.001)
                answer.bad.push_back(text::filled("%s %s (%d,%d) у %s: %.2f кл.", name_of(object->kind),
                                                  object->id.text(), math::to_int(object->x),
                                                  math::to_int(object->y), city->name, gap));
        }
    }
    return answer;
}
// The realm does the moving. To see whether gaps remain, the check has to be run again afterwards.
ZoneAnswer clear_zones(Server& server, GameState&) {
    repair::ZoneFix fix = server.realm.clear_cities();
    return {.moved = std::move(fix.moved), .pending = std::move(fix.pending)};
}

// Only "spawn_kill" insists on an argument, its count; the orders and the limit of the others may
// be left out.
constexpr Command GROUND_COMMANDS[] = {
    {"city_forest", 0, run<&city_forest>}, {"fallback_point", 0, run<&fallback_point>},
    {"spawn_tick", 0, run<&fill_up>},      {"spawn_kill", 1, run<&kill_of_areas>},
    {"home_kill", 0, run<&kill_of_home>},  {"home_objs", 0, run<&province_of>},
    {"zone_check", 0, run<&check_zones>},  {"zone_fix", 0, run<&clear_zones>},
};

}  // namespace

std::span<const Command> stand::of_ground() { return GROUND_COMMANDS; }
