#include "mapview/picks.h"

#include "content/object_traits.h"
#include "game/city/sight.h"
#include "game/march/refusals.h"
#include "game/march/targets.h"
#include "mapview/home.h"
#include "mapview/icons.h"
#include "mapview/object_size.h"
#include "mapview/selection.h"

namespace {

/// How wide an army is in the whole kingdom, and a gate.
constexpr double ARMY_SIGN = 24, GATE_SIGN = 24;

/// How near to an object a finger means it; nothing for what the player doesn't see.
std::optional<double> reach_of(const MapSight& sight, const MapObject& object) {
    if (object.kind == ObjectKind::roam && !rules::obj_alive(object)) return {};
    if (traits_of(object.kind).in_fog != InFog::shown && !rules::is_revealed(sight.land.game, object.at()))
        return {};
    const double cells = 0.55 * object_size(object.kind) / sight.land.tile;
    if (!sight.is_far) return cells;
    const double sign =
        object.kind == ObjectKind::gate ? GATE_SIGN : MapIcons::width(sight.land, object, sight.zoom);
    if (sign <= 0) return {};
    return sight.reach(cells, sign);
}

bool takes_help(const GameState& game, const MapObject& object) {
    switch (object.kind) {
        case ObjectKind::player:
        case ObjectKind::flag:
        case ObjectKind::shrine:
            return object.uid != game.uid;
        case ObjectKind::afort:
            return rules::is_ally(game, object.alliance);
        default:
            return false;
    }
}

MapAim aim_of(const GameState& game, const MapObject& object) {
    return {.target = object.id,
            .kind = object.kind,
            .at = object.position_at(game.sys_time()),
            .name = rules::obj_name(object),
            .level = object.level,
            .is_alive = rules::obj_alive(object),
            .takes_help = takes_help(game, object),
            .deed = rules::march_deed(game, object)};
}

/// Whether a march of somebody else stands or walks where it can be met.
bool is_in_field(const OtherMarch& march) {
    if (march.kind == MarchKind::scout || march.kind == MarchKind::cart || march.war_ai || march.ai)
        return false;
    switch (march.phase) {
        case MarchPhase::out:
        case MarchPhase::idle:
        case MarchPhase::work:
        case MarchPhase::back:
        case MarchPhase::fight:
        case MarchPhase::fight_join:
            return true;
        case MarchPhase::rally:
        case MarchPhase::srv:
        case MarchPhase::garrison:
            break;
    }
    return false;
}

}  // namespace

double MapSight::reach(double cells, double sign) const {
    return is_far ? std::max(cells, sign / 2 / zoom / land.tile) : cells;
}

Vec2 picks::cell_on(const MapLand& land, Vec2 point) {
    const double last = land.kingdom.size() - 1;
    return {math::clamp(point.x, 0, last), math::clamp(point.y, 0, last)};
}

bool picks::is_home(const MapSight& sight, Vec2 point, double reach) {
    const double sign = MapHome::size(sight.zoom) * sight.zoom;
    return point.distance(sight.land.game.home_pos()) <= sight.reach(reach, sign);
}

const March* picks::army_at(const MapSight& sight, Vec2 point) {
    constexpr double REACH = 1.6;
    constexpr Vec2 MIDDLE{0, -0.6};  // of its picture
    const March* nearest = nullptr;
    double distance = sight.reach(REACH, ARMY_SIGN);
    for (const March& march : sight.land.game.marches) {
        if (!selection::is_touched(march)) continue;
        const double away = point.distance(sight.armies.place(march) + (sight.is_far ? Vec2{} : MIDDLE));
        if (away > distance) continue;
        nearest = &march;
        distance = away;
    }
    return nearest;
}

std::optional<MapAim> picks::aim_at(const MapSight& sight, Vec2 point) {
    constexpr double WIDEST_SIGN = 68, WIDEST = 12;  // pixels; cells, with the way of a band around its own
    const GameState& game = sight.land.game;
    const double now = game.sys_time(), reach = sight.reach(WIDEST, WIDEST_SIGN);
    const MapObject* nearest = nullptr;
    double distance = reach;
    sight.land.kingdom.objects.visit(Rect::around(point, point).grown(reach), [&](const MapObject& object) {
        const double away = point.distance(object.position_at(now));
        if (away < distance)
            if (const auto within = reach_of(sight, object); within && away <= *within) {
                nearest = &object;
                distance = away;
            }
        return false;
    });

    std::optional<MapAim> met;
    for (const OtherMarch& march : sight.host.others()) {
        if (!is_in_field(march)) continue;
        const Vec2 at = sight.armies.place(march);
        const double away = point.distance(at);
        if (away >= distance ||
            away > sight.reach(0.6 * object_size(ObjectKind::march) / sight.land.tile, ARMY_SIGN))
            continue;
        const MarchTarget target{march.uid, march.id};
        const auto known = game.world->field_obj(game, target);
        if (!known) continue;
        distance = away;
        met = MapAim{.target = target,
                     .at = at,
                     .name = rules::obj_name(*known),
                     .is_alive = known->alive,
                     .deed = rules::march_deed(game, *known)};
    }
    if (met) return met;
    if (!nearest) return {};
    return aim_of(game, *nearest);
}

MapOrder picks::order_for(const std::optional<MapAim>& aim) {
    if (aim && aim->deed && aim->is_alive) return {*aim->deed, aim->target};
    if (aim && aim->takes_help) return {{MarchKind::reinforce, "Подкрепить"}, aim->target};
    return {{MarchKind::move, "Идти сюда"}, {}};
}
