#include "server/services/moving_cities.h"

#include "base/format.h"
#include "base/hash.h"
#include "base/log.h"
#include "content/game.h"
#include "game/city/sight.h"
#include "game/march/marches.h"
#include "game/march/reports.h"
#include "kingdom/homes.h"
#include "server/war/war_map.h"

namespace {

constexpr std::int64_t HOUR = 3600;

bool is_open(const FieldMask& forest, Vec2 p) { return forest.is_field(p) && forest.in_reach(p); }

/// Whether a city there stands closer to others than it should.
bool is_narrow(const MapObjects& objects, Vec2 p, Id city) {
    constexpr double TO_CITIES = 14, TO_OTHERS = 5;
    return !home_zone_ok(objects, p, city) || objects.visit(p, p, TO_CITIES, [&](const MapObject& object) {
        const double least = object.kind == ObjectKind::player ? TO_CITIES : TO_OTHERS;
        return object.id != city && object.at().distance(p) < least;
    });
}

}  // namespace

std::optional<Vec2> MovingCities::find_place(const GameState& player, const MapObject& city,
                                             std::int64_t t) const {
    constexpr int TRIES = 10;
    const Kingdom& land = realm_.home.kingdom;
    HomeSearch search{
        .n_players = static_cast<int>(realm_.players().size()), .race = player.race, .moving = city.id};
    for (const GameState* const ally : realm_.members(player.alliance))
        if (ally != &player && ally->map_id == MapName::home) search.near.push_back(ally->home_pos());
    const auto& from = player.wall_s.hit_from;
    std::optional<Vec2> found;
    for (int i = 0; i < TRIES; ++i) {
        search.seed = land.seed() ^ static_cast<std::int64_t>(hash_of(player.uid.text(), t, i));
        const auto home = find_home(land, search);
        if (!home) continue;
        found = home->cell;
        const Vec2 foe = from ? Vec2{1.0 * (*from)[0], 1.0 * (*from)[1]} : Vec2{};
        const bool is_far = !from || foe.distance(*found) >= data().game.wall.relocate_far;
        if (is_far && *found != city.at()) break;
    }
    return found;
}

void MovingCities::clear_out(GameState& player, std::int64_t t) {
    const MapObject* const object = realm_.city(player.uid);
    if (!object) return;
    const Id city = object->id;
    for (GameState* const other : realm_.those_aiming_at(city)) {
        if (other == &player) continue;
        for (const Id id : rules::march_ids(*other)) {
            March& march = *rules::march_by_id(*other, id);
            const bool is_inside = march.phase == MarchPhase::garrison;
            const bool comes = march.phase == MarchPhase::out || march.phase == MarchPhase::srv;
            if (march.target.object != city || !(is_inside || comes)) continue;
            rules::start_return(*other, march, t);
            other->touch();
            realm_.alert(other->uid,
                         is_inside ? text::filled("%s перенёс город, ваши войска возвращаются", player.pname)
                                   : "Цель переехала, отряд возвращается");
        }
    }
    player.incoming.clear();
    reinforcements_.count(player, t);
}

void MovingCities::move(GameState& player, std::int64_t t, std::string_view why) {
    const MapObject* const city = realm_.city(player.uid);
    if (!city) return;
    const Id id = city->id;
    const Vec2 old = player.home_pos();
    const bool is_at_war = player.map_id == MapName::war;
    Kingdom& land = realm_.land_of(player).kingdom;
    std::optional<Vec2> found;
    if (is_at_war)
        found = war_map::city_place(realm_, player.war_camp);
    else if (!stay)
        found = find_place(player, *city, t);
    const Vec2 place = found.value_or(old);
    const bool narrow = is_narrow(land.objects, place, id);

    clear_out(player, t);
    if (is_at_war && place != old) war_map::make_room(land, place);
    player.home_cell = place;
    const bool has_fallen = why.empty();
    const int hours = math::to_int(data().game.wall.relocate_shield_h);
    if (has_fallen) {
        player.shield_until = std::max(player.shield_until, t + hours * HOUR);
        player.wall_s = {};
    }
    land.objects.change(id, [&](MapObject& moved) {
        moved.put_at(place);
        moved.shield_until = player.shield_until;
    });
    rules::reveal_home(player);
    for (const Id march : rules::march_ids(player))
        if (March& own = *rules::march_by_id(player, march); own.phase == MarchPhase::back)
            rules::start_return(player, own, t);

    const int x = math::to_int(place.x), y = math::to_int(place.y);
    std::string line = has_fallen
                           ? text::filled("Стена пала — город перенесён в (%d; %d), щит %d ч", x, y, hours)
                           : text::filled("%s — город перенесён в (%d; %d)", why, x, y);
    logs::info("dalvorn: {} у {} — город ({}, {}) → ({}, {}){}", has_fallen ? "стена пала" : why,
               player.pname, old.x, old.y, x, y, narrow ? " (запасное место)" : "");
    if (has_fallen) {
        ++counts_.wall;
        counts_.beside_others += narrow;
    }
    rules::add_report(
        player,
        {.kind = ReportKind::relocate,
         .side = ReportSide::defense,
         .title = has_fallen ? "Стена пала — город перенесён" : "Город перенесён",
         .time = t,
         .target = player.pname,
         .pos = place,
         .from = old,
         .extra = {line, has_fallen ? "Отряды в походе вернутся уже к новому месту. Стена снова целая."
                                    : "Отряды в походе вернутся уже к новому месту."}});
    realm_.alert(player.uid, line);
    player.touch();
    realm_.moved(player.uid, true);
}

std::string MovingCities::place_key(const GameState& player) const {
    const Vec2 home = player.home_pos();
    return text::filled("%s %d:%d", realm_.home.kingdom.forest()->digest, math::to_int(home.x),
                        math::to_int(home.y));
}

/// The forest that grows on a map can be another one than when the kingdom was stored.
void MovingCities::begin() {
    Kingdom& land = realm_.home.kingdom;
    const FieldMask* const forest = land.terrain().is_ring() ? land.forest() : nullptr;
    if (!forest) return;
    const std::int64_t t = realm_.now();
    const PlayerFacts facts{.aim_at = [this](Id object) { return realm_.is_needed(object); }};
    counts_.forest_objects = static_cast<int>(spawn::forest_out(land, realm_.spawn, t, facts).size());

    constexpr int TOLD = 8;
    std::string others;  // nobody moves these
    for (int count = 0; const MapObject& object : land.objects) {
        const bool is_moved = spawn::is_live(object.kind) || object.kind == ObjectKind::player;
        const bool may_stand = object.kind == ObjectKind::gate || object.kind == ObjectKind::roam ||
                               object.kind == ObjectKind::plot;
        if (!is_moved && !may_stand && !is_open(*forest, object.at()) && ++count <= TOLD)
            others += text::filled(" %s (%d, %d)", object.id.text(), math::to_int(object.x),
                                   math::to_int(object.y));
    }
    if (!others.empty()) logs::error("dalvorn: в лесу стоят{}", others);

    std::vector<GameState*> swallowed;
    for (const MapObject* const city : land.objects.of(ObjectKind::player))
        if (GameState* const player = realm_.player(city->uid);
            player && player->map_id == MapName::home && !is_open(*forest, city->at()))
            swallowed.push_back(player);
    OrderedMap<Id, std::string> stuck;
    for (GameState* const player : swallowed) {
        const std::string* const known = stuck_.find(player->uid);
        const bool is_known = known && *known == place_key(*player);
        if (!is_known) {
            move(*player, t, "Карта обновилась: место города оказалось в лесу или отрезано от дорог");
            ++counts_.forest;
            spawn::home_out(land, realm_.spawn, player->uid, t, facts);
        }
        if (is_open(*forest, player->home_pos())) continue;
        stuck[player->uid] = place_key(*player);
        logs::error("dalvorn: город {} стоит в лесу, места на открытой земле нет (маска {})",
                    player->uid.text().substr(0, 8), forest->digest);
    }
    stuck_ = std::move(stuck);
    counts_.forest_stuck = static_cast<int>(stuck_.size());
    if (counts_.forest_objects + counts_.forest + counts_.forest_stuck > 0)
        logs::info("dalvorn: лес {} — убрано объектов {}, перенесено городов {}, не перенесено {}",
                   forest->digest, counts_.forest_objects, counts_.forest, counts_.forest_stuck);
}
