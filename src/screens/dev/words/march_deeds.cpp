#include "base/format.h"
#include "engine/frames.h"
#include "game/heroes/heroes.h"
#include "game/march/actions.h"
#include "game/march/marches.h"
#include "game/march/position.h"
#include "game/march/routes.h"
#include "game/march/targets.h"
#include "kingdom/zones.h"
#include "screens/dev/player.h"
#include "screens/dev/words/deeds.h"
#include "screens/dev/words/lines.h"

// Armies where they are hard to get by hand: between many objects, and at the edge of the city.

namespace {

using dev::Player;
using dev::Said;
using dev::tell;

constexpr Troop FOOT{TroopType::infantry, 1};
constexpr double AROUND = 12;  ///< cells from the city

/// How many others stand in the way of a straight line to it.
int crowd_before(const GameState& game, const MapObject& target) {
    constexpr double BESIDE = 1.8;
    int count = 0;
    const auto is_home = [&](const MapObject& object) {
        return object.kind == ObjectKind::player && object.uid == game.uid;
    };
    game.kingdom->objects.visit(game.home_pos(), target.at(), BESIDE, [&](const MapObject& object) {
        count += object.id != target.id && !is_home(object) && object.is_obstacle(game.now());
        return false;
    });
    return count;
}

struct Crowded {
    const MapObject* target = nullptr;
    int crowd = 0;
};

Crowded most_crowded(const GameState& game) {
    constexpr double NEAREST = 18, FARTHEST = 40;
    Crowded most;
    for (const MapObject& object : game.kingdom->objects) {
        if (object.kind != ObjectKind::camp && object.kind != ObjectKind::node) continue;
        const double away = object.at().distance(game.home_pos());
        if (!object.is_obstacle(game.now()) || away < NEAREST || away > FARTHEST) continue;
        if (const int crowd = crowd_before(game, object); crowd > most.crowd) most = {&object, crowd};
    }
    return most;
}

/// The city's edge in the middle of the map.
void watch_edge(Player& player) {
    player.game().touch();
    player.screen.parts().guide.focus_map(player.game().home_pos());
    MapView& map = player.screen.map_view();
    dev::set_zoom(map, 1);
    map.set_camera(map.lens().clamped(map.camera()));
}

/// Puts it onto the map without asking whether it may go.
March& put(GameState& game, MarchKind kind, Vec2 to, double soldiers, MarchTarget target = {}) {
    const Id id = rules::add_march(
        game, {.kind = kind, .target = target, .troops = {{FOOT, soldiers}}, .to = to}, false);
    return *rules::march_by_id(game, id);
}

/// The whole second at which something comes that comes in so many seconds.
std::int64_t second_in(const GameState& game, double seconds) {
    return static_cast<std::int64_t>(std::ceil(game.sys_time() + seconds));
}

/// From where it stands now. With `seconds` it is home then, however far it goes.
void send_home(GameState& game, March& march, Vec2 from, double seconds) {
    march.phase = MarchPhase::idle;
    march.kind = MarchKind::move;
    march.target = {};
    march.to = from;
    march.idle_since = game.now();
    rules::start_return(game, march, game.now());
    if (seconds <= 0) return;
    const std::int64_t later = second_in(game, seconds) - march.back_end;
    march.back_start += later;
    march.back_end += later;
}

/// So many cells outside the wall, on the way to a place.
Vec2 outside(GameState& game, Vec2 to, double far) {
    const Army army{{FOOT, 300}};
    const Route way = rules::exit_edge(game, rules::march_route(game, game.home_pos(), to, army), army);
    const CityPicture city =
        city_wall::city_spr_at(*game.kingdom, game.home_pos(), game.home_pos(), game.race);
    const Vec2 wall = way.points.front();
    const double within = wall.distance(city_wall::edge_of_wall(city, wall));
    return geometry::point_along(way.points, std::min(far + within, geometry::length(way.points)));
}

void leave_or_return(Player& player, const Said& said, double seconds) {
    constexpr double FAR = 14, SIDES = 8;
    GameState& game = player.game();
    const bool returns = said.text() == "back";
    const double far = said.real("edgefar", 1.5);
    std::vector<std::string> sides = said.all.list("edgedirs");
    if (sides.empty()) sides = {"0", "1", "2", "3", "4", "5", "6", "7"};
    for (int i = 0; i < SIDES; ++i) {
        if (std::ranges::count(sides, std::to_string(i)) == 0) continue;
        const Vec2 to = game.home_pos() + FAR * Vec2::at_angle(2 * math::PI * i / SIDES);
        if (!returns) {
            put(game, MarchKind::move, to, 300);
            continue;
        }
        const Vec2 place = outside(game, to.rounded(), far);
        send_home(game, put(game, MarchKind::move, place, 300), place, seconds);
    }
    const double exact = returns && !game.marches.empty()
                             ? static_cast<double>(game.marches.front().back_end) - game.sys_time()
                             : seconds;
    watch_edge(player);
    tell("edgego %s: %d отрядов, приход через %.1f с (точно — через %.2f с)", said.text(),
         game.marches.size(), seconds, exact);
}

void return_from_objects(Player& player, double seconds) {
    constexpr std::size_t MOST = 4;
    GameState& game = player.game();
    const Vec2 home = game.home_pos();
    std::vector<const MapObject*> near = game.kingdom->objects.near(home, AROUND);
    std::erase_if(near, [](const MapObject* object) {
        return object->kind != ObjectKind::camp && object->kind != ObjectKind::node &&
               object->kind != ObjectKind::mana;
    });
    std::ranges::stable_sort(near, {}, [&](const MapObject* object) { return object->at().distance(home); });
    near.resize(std::min(near.size(), MOST));
    for (const MapObject* const object : near) {
        const bool fights = object->kind == ObjectKind::camp;
        March& march =
            put(game, fights ? MarchKind::attack : MarchKind::gather, object->at(), 300, object->id);
        send_home(game, march, rules::march_end(march), seconds);
        tell("edgego objback: от %s %s %s домой, путь %s", object->id.text(), name_of(object->kind),
             dev::cell(object->at()), dev::cells(march.back_path));
    }
    watch_edge(player);
}

std::vector<const MapObject*> camps_around(const GameState& game) {
    std::vector<const MapObject*> camps = game.kingdom->objects.near(game.home_pos(), AROUND);
    std::erase_if(camps, [](const MapObject* object) {
        return object->kind != ObjectKind::camp || object->is_waiting();
    });
    return camps;
}

/// An army that has only just left turns to a camp.
void turn_aside(Player& player, std::span<const MapObject* const> camps, double seconds) {
    constexpr double SLOW = 1000;
    GameState& game = player.game();
    March& march = put(game, MarchKind::move, game.home_pos() + Vec2{11, 3}, 900);
    const Id id = march.id;
    march.start = game.now() - math::to_int(math::round(SLOW / std::max(1.0, geometry::length(march.path))));
    march.arrive = march.start + static_cast<std::int64_t>(SLOW);
    const Vec2 from = rules::march_pos(game, march);
    const auto left = std::ranges::min_element(camps, {}, [](const MapObject* camp) { return camp->x; });
    const MapObject* const camp = left == camps.end() ? nullptr : *left;
    if (camp && action::redirect(game, id, camp->id, MarchKind::attack)) {
        March& turned = *rules::march_by_id(game, id);
        turned.start = game.now();
        turned.arrive = second_in(game, seconds);
        player.screen.map_view().select({id});
    }
    tell("edgego redirect: из %s на %s %s, путь %s", dev::cell(from), camp ? camp->id.text() : "-",
         dev::cell(camp ? camp->at() : Vec2()), dev::cells(rules::march_by_id(game, id)->path));
}

void fight_at_edge(Player& player, const Said& said, double seconds) {
    constexpr double USUAL = 6;
    if (seconds <= 0) seconds = USUAL;
    GameState& game = player.game();
    game.troops[FOOT] = std::max(game.troops[FOOT], 20'000.0);
    const std::vector<const MapObject*> camps = camps_around(game);
    if (said.text() == "redirect") {
        turn_aside(player, camps, seconds);
    } else {
        for (const MapObject* const camp : camps) {
            March& march = put(game, MarchKind::attack, camp->at(), 900, camp->id);
            march.start = game.now();
            march.arrive = second_in(game, seconds);
        }
    }
    watch_edge(player);
    tell("edgego %s: %d отрядов, приход через %.1f с", said.text(), game.marches.size(), seconds);
}

}  // namespace

HeroId dev::free_hero(const GameState& game) {
    for (const auto& [id, record] : game.heroes)
        if (!rules::hero_busy(game, id)) return id;
    return {};
}

Task<> dev::track(Player& player) {
    for (;; co_await frames::after(0.5)) {
        const GameState& game = player.game();
        const auto seen = std::ranges::find_if(
            game.marches, [](const March& march) { return march.kind != MarchKind::scout; });
        if (seen == game.marches.end()) continue;
        MapView& map = player.screen.map_view();
        const std::optional<Vec2> at = map.march_vis(seen->id);
        player.screen.parts().guide.focus_map(at ? map.to_cell(*at) : rules::march_pos(game, *seen));
    }
}

void dev::march_through_crowd(Player& player, const Said& said) {
    GameState& game = player.game();
    const std::string wanted = said.all.text("navto");
    Crowded found;
    if (wanted.empty())
        found = most_crowded(game);
    else if (const auto id = Id::known(wanted))
        found.target = game.kingdom->objects.find(*id);
    if (!found.target) return tell("navgo: цели нет");
    const MapObject& target = *found.target;
    Army army;
    for (const auto& [troop, count] : game.troops)
        if (troop.type == TroopType::infantry && count >= 1) army[troop] = std::trunc(count / 2);
    const bool gathers = target.kind == ObjectKind::node;
    const ActionResult sent = action::send_march(game, target.id, army, OrNone<HeroId>(dev::free_hero(game)),
                                                 gathers ? MarchKind::gather : MarchKind::attack);
    tell("navgo: %s %s %s, объектов на прямой %d, отправлен %s", target.id.text(), name_of(target.kind),
         cell(target.at()), found.crowd, yes(sent.ok));
    player.started.add(track(player));
}

void dev::play_at_edge(Player& player, const Said& said) {
    player.game().marches.clear();
    const double seconds = said.real("edgein", 0);
    const std::string mode = said.text();
    if (mode == "objback") return return_from_objects(player, seconds);
    if (mode == "fight" || mode == "redirect") return fight_at_edge(player, said, seconds);
    leave_or_return(player, said, seconds);
}
