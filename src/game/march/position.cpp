#include "game/march/position.h"

#include "content/game.h"
#include "game/march/fight_places.h"
#include "game/march/fights.h"
#include "game/march/others.h"
#include "game/march/speed.h"
#include "kingdom/kingdom.h"

namespace {

/// Those of the way out and of the way home, also of marches that older versions have saved without.
std::vector<Vec2> way_out(const March& march) {
    return march.path.empty() ? std::vector{march.from, march.to} : march.path;
}
std::vector<Vec2> way_back(const March& march) {
    return march.back_path.empty() ? std::vector{march.back_from, march.from} : march.back_path;
}

}  // namespace

Territory rules::territory_of(const GameState& state) {
    Territory territory{{{state.home_pos(), data().game.territory_radius}}};
    for (const OwnLand& land : state.flags) territory.circles.push_back({{land.x, land.y}, land.r});
    return territory;
}

double rules::march_k(const March& march, double at) {
    const bool is_out = march.phase == MarchPhase::out || march.phase == MarchPhase::rally;
    const std::int64_t start = is_out ? march.start : march.back_start;
    const std::int64_t end = is_out ? march.arrive : march.back_end;
    return math::clamp(
        (at - static_cast<double>(start)) / static_cast<double>(std::max<std::int64_t>(1, end - start)), 0,
        1);
}

Vec2 rules::march_end(const March& march) { return march.path.size() > 1 ? march.path.back() : march.to; }

Vec2 rules::march_pos(const GameState& state, const March& march, double at) {
    switch (march.phase) {
        case MarchPhase::out:
            return along_cost(way_out(march), march_k(march, at), territory_of(state)).at;
        case MarchPhase::back:
            return along_cost(way_back(march), march_k(march, at), territory_of(state)).at;
        case MarchPhase::idle:
            return march.target.empty() || march.kind == MarchKind::move ? march.to : march_end(march);
        case MarchPhase::rally: {
            if (!march.army) return march.to;
            const std::vector<Vec2> way = way_out(march);
            return geometry::point_along(way, geometry::length(way) * march_k(march, at));
        }
        case MarchPhase::work:
        case MarchPhase::srv:
        case MarchPhase::garrison:
            return march_end(march);
        case MarchPhase::fight:
        case MarchPhase::fight_join: {
            const Fight* const fight = fight_of(state, march);
            return fight ? fight_slot(*fight, march.id) : march_end(march);
        }
    }
    return march.from;
}

std::vector<Vec2> rules::march_path_left(const GameState& state, const March& march, double at) {
    const bool is_out = march.phase == MarchPhase::out;
    if (!is_out && march.phase != MarchPhase::back) return {};
    std::vector<Vec2> way = is_out ? way_out(march) : way_back(march);
    const Along now = along_cost(way, march_k(march, at), territory_of(state));
    way.erase(way.begin(), way.begin() + static_cast<std::ptrdiff_t>(now.leg));
    way.front() = now.at;
    return way;
}

std::optional<Vec2> rules::obj_pos(const GameState& state, const MarchTarget& target, double at) {
    if (target.is_march()) {
        const std::optional<FieldMarch> march = state.world->field_obj(state, target);
        return march ? std::optional(march->pos) : std::nullopt;
    }
    const MapObject* const object = state.kingdom->objects.find(target.object);
    return object ? std::optional(object->position_at(at)) : std::nullopt;
}

const MapObject* rules::garrison_city(const GameState& state, const March& march) {
    if (march.phase != MarchPhase::garrison) return nullptr;
    const MapObject* const city = state.kingdom->objects.find(march.target.object);
    return city && city->kind == ObjectKind::player ? city : nullptr;
}

std::int64_t rules::travel_time(const GameState& state, std::span<const Vec2> path, double speed,
                                std::int64_t least) {
    constexpr double MINUTE = 60;
    const double seconds = path_cost(path, territory_of(state)) / speed * MINUTE;
    return std::max(least, math::to_int<std::int64_t>(seconds));
}
