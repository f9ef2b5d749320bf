#include "game/march/encounters.h"

#include "content/game.h"
#include "game/city/troops.h"
#include "game/march/fights.h"
#include "game/march/marches.h"
#include "game/march/position.h"
#include "game/march/targets.h"
#include "kingdom/kingdom.h"
#include "nav/city_edge.h"

namespace {

constexpr double REACH = 1.5;
constexpr double WANDERS = 3.5;  ///< a band is never farther from its cell

bool can_meet_bands(const March& march) {
    const bool is_there = march.phase == MarchPhase::out || march.phase == MarchPhase::idle;
    return is_there && march.kind != MarchKind::scout && march.squads.empty() &&
           !rules::in_rally_army(march) && rules::troops_total(march.troops) > 0;
}

/// The band that meets a march in that second; empty when none does.
Id band_met(const GameState& state, const March& march, std::int64_t t) {
    const auto now = static_cast<double>(t);
    const Vec2 here = rules::march_pos(state, march, now);
    if (city_edge::in_city_edge(here, state.home_pos(), REACH)) return {};
    for (const MapObject* const band :
         state.kingdom->objects.in(Rect::around(here, here).grown(REACH + WANDERS))) {
        const bool is_target = march.phase == MarchPhase::out && march.target == MarchTarget(band->id);
        if (band->kind == ObjectKind::roam && band->position_at(now).distance(here) <= REACH &&
            rules::obj_alive(*band) && !is_target && !rules::is_fighting(state, band->id))
            return band->id;
    }
    return {};
}

/// In cells a second, at its fastest.
double speed_of(const March& march) {
    if (march.phase != MarchPhase::out) return 0;
    const auto seconds = static_cast<double>(std::max<std::int64_t>(1, march.arrive - march.start));
    return geometry::length(march.path) / seconds * (1 + data().game.kingdom.land_speed);
}

}  // namespace

void rules::check_encounters(GameState& state, std::int64_t since, std::int64_t t) {
    constexpr std::int64_t PAUSE = 2;
    // Somebody else may just have beaten the band: a client hears of the fight from its kingdom.
    if (state.mode == GameState::Mode::predicting) return;
    const std::int64_t from = t - since > PAUSE ? t : since + 1;
    for (const Id id : march_ids(state)) {
        const March* const march = march_by_id(state, id);
        if (!march || !can_meet_bands(*march)) continue;
        const bool walks = march->phase == MarchPhase::out;
        const std::int64_t last = walks ? std::min(t, march->arrive - 1) : t;
        Id band;
        for (std::int64_t at = std::max(from, march->start); at <= last && band.empty(); ++at)
            band = band_met(state, *march, at);
        if (band.empty()) continue;
        begin_fight(state, id, band, t, AfterFight::encounter);
        state.commit();
    }
}

std::int64_t rules::next_encounter(const GameState& state, std::int64_t t) {
    constexpr double SIGHT = 14;        // bands beyond are left for later
    constexpr double BAND_SPEED = 0.1;  // cells a second
    if (state.kingdom->objects.of(ObjectKind::roam).empty()) return NEVER;
    std::int64_t next = NEVER;
    for (const March& march : state.marches) {
        if (!can_meet_bands(march)) continue;
        const auto now = static_cast<double>(t);
        const Vec2 here = march_pos(state, march, now);
        double gap = SIGHT - WANDERS;
        state.kingdom->objects.visit(Rect::around(here, here).grown(SIGHT), [&](const MapObject& object) {
            const bool may_be_nearer =
                object.kind == ObjectKind::roam && object.at().distance(here) - WANDERS < gap;
            if (may_be_nearer) gap = std::min(gap, object.position_at(now).distance(here));
        });
        const double calm = (gap - REACH) / (speed_of(march) + BAND_SPEED);
        next = std::min(next, t + std::max<std::int64_t>(1, math::to_int<std::int64_t>(calm)));
    }
    return next;
}
