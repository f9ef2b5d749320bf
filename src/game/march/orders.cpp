#include "game/march/orders.h"

#include "content/game.h"
#include "game/city/troops.h"
#include "game/march/fights.h"
#include "game/march/gathering.h"
#include "game/march/marches.h"
#include "game/march/position.h"
#include "game/march/refusals.h"
#include "game/march/routes.h"
#include "game/march/speed.h"
#include "game/march/targets.h"
#include "kingdom/kingdom.h"
#include "nav/city_edge.h"
#include "nav/fight_spot.h"

namespace {

constexpr std::int64_t SHORTEST = 3;  ///< seconds that any way takes

bool fights(const March& march) {
    return march.phase == MarchPhase::fight || march.phase == MarchPhase::fight_join;
}

/// With what purpose a player can send on an army that is out.
bool is_redirected(MarchKind kind) {
    return kind == MarchKind::attack || kind == MarchKind::gather || kind == MarchKind::ruins ||
           kind == MarchKind::move;
}

bool is_home(const GameState& state, Vec2 point) {
    return city_edge::in_city_edge(point, state.home_pos(), -0.1);
}

/// The way of a march from where it is, or from another place, to a target or to a mere point.
Route way_on(GameState& state, const March& march, const MarchTarget& target, Vec2 to,
             std::optional<Vec2> from = {}) {
    const MapObject* const host = from ? nullptr : rules::garrison_city(state, march);
    const auto now = static_cast<double>(state.now());
    const Vec2 start = from ? *from : host ? host->at() : rules::march_pos(state, march, now);
    std::vector<Id> free = rules::start_free(state, march, start);
    const std::vector<Id> end = target.empty() ? std::vector{Id()} : rules::free_for(target);
    free.insert(free.end(), end.begin(), end.end());
    Route route = rules::march_route(state, start, to, march.troops, free);
    if (host) route = rules::exit_edge(state, std::move(route), march.troops, free);
    return target.empty() ? route : rules::edge_path_to(state, std::move(route), march.troops, target);
}

double seconds_for(const GameState& state, std::span<const Vec2> path, const Army& army, HeroId hero,
                   std::int64_t least) {
    return static_cast<double>(rules::travel_time(state, path, rules::army_speed(state, army, hero), least));
}

}  // namespace

void OrderPoint::write_json(json::Writer& out) const {
    json::Keys keys(out);
    keys.plain("v2", at.value_or(Vec2{-1, -1}));
    keys.close();
}

bool OrderPoint::read_json(json::Reader& in) {
    Vec2 point{-1, -1};
    if (!in.object([&](std::string_view key) { return key == "v2" ? json::read(in, point) : in.skip(); }))
        return false;
    at = point.x < 0 || point.y < 0 ? std::nullopt : std::optional(point);
    return true;
}

ActionResult rules::recall(GameState& state, Id id) {
    March* const march = march_by_id(state, id);
    if (!march || march->phase == MarchPhase::back) return {};
    const bool leads_rally = march->kind == MarchKind::rally_go && march->phase == MarchPhase::out;
    if (fights(*march) || march->phase == MarchPhase::rally || leads_rally) return retreat(state, id);
    stop_gather(state, *march, state.now());
    start_return(state, *march, state.now());
    march->rally = {};
    state.commit();
    return {};
}

bool rules::can_halt(const March& march) {
    const bool moves =
        march.phase == MarchPhase::out || march.phase == MarchPhase::back || march.phase == MarchPhase::work;
    return moves && march.kind != MarchKind::scout && march.kind != MarchKind::cart && march.squads.empty();
}

ActionResult rules::retreat(GameState& state, Id id) {
    const March* const march = march_by_id(state, id);
    if (!march) return ActionResult::refused();
    if (march->phase == MarchPhase::rally) return ActionResult::refused(std::string(RALLY_LOCKED));
    const bool leads = march->kind == MarchKind::rally_go && march->phase == MarchPhase::out;
    // Of an army of several players only its leader's kingdom knows enough.
    const bool left = leads
                          ? state.mode == GameState::Mode::predicting || state.world->rally_retreat(state, id)
                          : retreat_from_fight(state, id);
    return left ? ActionResult() : ActionResult::refused();
}

ActionResult rules::halt(GameState& state, Id id) {
    March* const march = march_by_id(state, id);
    if (march && march->phase == MarchPhase::rally) return ActionResult::refused(std::string(RALLY_LOCKED));
    if (!march || !can_halt(*march)) return ActionResult::refused();
    stop_gather(state, *march, state.now());
    march->fight_centre.reset();
    march->rally = {};
    stand(state, *march, state.now());
    march->to = (march->to * 100).rounded() / 100;
    state.commit();
    return {};
}

std::string rules::redirect_block(GameState& state, Id id, const MarchTarget& target, MarchKind kind,
                                  OrderPoint to) {
    const March* const march = march_by_id(state, id);
    if (!march) return "Отряда нет";
    if (march->kind == MarchKind::scout) return "Разведчиков не перенаправить";
    if (march->phase == MarchPhase::rally) return std::string(RALLY_LOCKED);
    if (!march->squads.empty()) return "Сбор идёт к бегемоту до конца";
    if (troops_total(march->troops) <= 0) return "В отряде никого не осталось";
    if (kind == MarchKind::gather && cargo_room(state, *march) < 1)
        return "Отряд нагружен доверху — сначала верните его домой";
    if (!target.empty())
        if (std::string why = target_block(state, target); !why.empty()) return why;
    const MapObject* const object = obj(state, target);
    if (object) {
        if (object->kind == ObjectKind::boss) return "На бегемота — только сбор из города";
        if (object->kind == ObjectKind::gate) return "Проход берут только сбором альянса из города";
        if (object->kind == ObjectKind::holy) return "Святыню берут только сбором альянса из города";
        if (std::string why = foe_block(state, *object, kind); !why.empty()) return why;
    }
    if (target.is_march())
        if (std::string why = field_block(state, target, kind); !why.empty()) return why;
    const std::optional<Vec2> there = target.empty() ? to.at : obj_pos(state, target, state.sys_time());
    if (!there || !is_on_map(state, *there)) return "Нет цели";
    return ring_block_to(state, march_pos(state, *march), *there, target);
}

ActionResult rules::redirect(GameState& state, Id id, const MarchTarget& target, MarchKind kind,
                             OrderPoint to) {
    if (!is_redirected(kind)) return ActionResult::refused();
    if (std::string why = redirect_block(state, id, target, kind, to); !why.empty())
        return ActionResult::refused(std::move(why));
    const Vec2 there = to.at.value_or(Vec2{});
    // Nobody breaks off a fight for a way that there isn't.
    const bool is_barred =
        target.empty() && !army_flies(march_by_id(state, id)->troops) && forest_cell(state, there);
    if (is_barred) return ActionResult::refused(std::string(NO_PATH));
    if (fights(*march_by_id(state, id)) && !retreat_from_fight(state, id)) return ActionResult::refused();
    const March* const march = march_by_id(state, id);
    if (!march || troops_total(march->troops) <= 0)
        return ActionResult::refused("В отряде никого не осталось");
    if (!lead_on(state, id, target, kind, there, state.now()))
        return ActionResult::refused(std::string(NO_PATH));
    march_by_id(state, id)->rally = {};
    give_up_shield(state, target, kind);
    state.sound("march");
    state.commit();
    return {};
}

bool rules::lead_on(GameState& state, Id id, const MarchTarget& target, MarchKind kind, Vec2 to,
                    std::int64_t t) {
    March& march = *march_by_id(state, id);
    if (target.empty() && is_home(state, to)) {
        stop_gather(state, march, t);
        start_return(state, march, t);
        return true;
    }
    const Vec2 there = obj_pos(state, target, static_cast<double>(t)).value_or(to);
    const Route route = way_on(state, march, target, there);
    if (target.empty() && route.forest) return false;
    stop_gather(state, march, t);
    march.kind = target.empty() ? MarchKind::move : kind;
    march.target = target;
    march.phase = MarchPhase::out;
    march.path = route.points;
    march.to = there;
    march.start = t;
    march.arrive = t + travel_time(state, march.path, army_speed(state, march.troops, march.hero), SHORTEST);
    march.work_start = march.work_end = 0;
    march.back_path.clear();
    march.fight_centre.reset();
    return true;
}

MarchEta rules::redirect_eta(GameState& state, Id id, const MarchTarget& target, OrderPoint to,
                             std::optional<Vec2> from) {
    const March* const march = march_by_id(state, id);
    const std::optional<Vec2> there = to.at ? to.at : obj_pos(state, target, state.sys_time());
    if (!march || !there) return {};
    std::vector<Vec2> path = way_on(state, *march, target, *there, from).points;
    const MapObject* const object = obj(state, target);
    if (object && object->kind == ObjectKind::roam && !to.at)
        return roam_chase_eta(state, *object, std::move(path), march->troops, march->hero);
    const double seconds = seconds_for(state, path, march->troops, march->hero, SHORTEST);
    const double cells = geometry::length(path);
    return {seconds, cells, std::move(path)};
}

MarchEta rules::roam_chase_eta(GameState& state, const MapObject& band, std::vector<Vec2> path,
                               const Army& army, HeroId hero) {
    constexpr double MOST = 7200, MOVED = 0.6;
    constexpr double NEAR = 15;  // before that, it doesn't matter where on its round the band is
    const double now = state.sys_time();
    const double pause = std::max(1.0, data().game.nav.chase_s);
    const double ring = fight_spot::fight_ring(band.kind);
    double length = geometry::length(path), leg = seconds_for(state, path, army, hero, SHORTEST);
    double seconds = length > NEAR ? std::floor(leg * (1 - NEAR / length)) : 0;
    double walked = length * seconds / leg;
    double leg_start = 0, turned = -pause;
    Vec2 aim = band.position_at(now);
    while (seconds < MOST && path.size() > 1) {
        const double before = (seconds - leg_start) / leg, after = std::min(1.0, before + 1 / leg);
        ++seconds;
        walked += length * (after - before);
        const Vec2 here = geometry::point_along(path, length * after);
        const Vec2 there = band.position_at(now + seconds);
        if (after >= 1 || here.distance(there) <= ring) break;
        if (seconds - turned < pause || there.distance(aim) < MOVED) continue;
        aim = there;
        turned = leg_start = seconds;
        path = edge_path_to(state, march_route(state, here, there, army, std::array{band.id}), army, band.id)
                   .points;
        length = geometry::length(path);
        leg = seconds_for(state, path, army, hero, 1);
    }
    return {std::max<double>(SHORTEST, seconds), walked, {}};
}

std::pair<std::int64_t, PhaseEnd> rules::phase_eta(const March& march, std::int64_t t) {
    const auto until = [t](std::int64_t end) { return std::max<std::int64_t>(0, end - t); };
    switch (march.phase) {
        case MarchPhase::out:
        case MarchPhase::rally:
            return {until(march.arrive), PhaseEnd::arrive};
        case MarchPhase::back:
            return {until(march.back_end), PhaseEnd::home};
        case MarchPhase::work:
            return {until(march.work_end), PhaseEnd::work_end};
        case MarchPhase::idle:
        case MarchPhase::fight:
        case MarchPhase::fight_join:
        case MarchPhase::srv:
        case MarchPhase::garrison:
            break;
    }
    return {0, PhaseEnd::none};
}
