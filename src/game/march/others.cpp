#include "game/march/others.h"

#include "base/math.h"
#include "content/heroes.h"
#include "game/city/troops.h"
#include "game/state.h"

namespace {

std::string first_name(HeroId id) {
    const Hero* const hero = data().hero(id);
    return hero ? hero->name.substr(0, hero->name.find(' ')) : "";
}

/// Whether an army can be met in the field. One of several players is fought by nobody; while it gathers, it
/// is in its leader's city.
bool is_in_field(const OtherMarch& march) {
    switch (march.phase) {
        case MarchPhase::idle:
            if (is_rally(march.kind)) return false;
            break;
        case MarchPhase::rally:
        case MarchPhase::srv:
        case MarchPhase::garrison:
            return false;
        case MarchPhase::out:
        case MarchPhase::work:
        case MarchPhase::back:
        case MarchPhase::fight:
        case MarchPhase::fight_join:
            break;
    }
    return march.kind != MarchKind::scout && march.kind != MarchKind::rally_go;
}

/// A fight or an order can break its way off: then it stands where that is nearest to `to`.
Vec2 stands_at(const OtherMarch& march) {
    const bool is_told =
        march.phase == MarchPhase::idle && (march.target.empty() || march.kind == MarchKind::move);
    if (is_told || march.path.empty()) return march.to;
    Vec2 nearest = march.path.back();
    for (std::size_t i = 1; i < march.path.size(); ++i) {
        const Vec2 point = geometry::nearest_on_segment(march.to, march.path[i - 1], march.path[i]);
        if (point.distance(march.to) < nearest.distance(march.to)) nearest = point;
    }
    return nearest;
}

}  // namespace

OtherLeg rules::leg_of(const OtherMarch& march, double at) {
    const bool is_back = march.phase == MarchPhase::back;
    OtherLeg leg{is_back ? march.back_path : march.path};
    if (leg.way.empty())
        leg.way = is_back ? std::vector{march.to, march.from} : std::vector{march.from, march.to};
    const auto start = static_cast<double>(is_back ? march.back_start : march.start);
    const auto end = static_cast<double>(is_back ? march.back_end : march.arrive);
    leg.walked = geometry::length(leg.way) * math::clamp((at - start) / std::max(1.0, end - start), 0, 1);
    return leg;
}

Vec2 rules::place_of(const OtherMarch& march, double at) {
    const bool walks =
        march.phase == MarchPhase::out || march.phase == MarchPhase::back || march.phase == MarchPhase::rally;
    if (!walks) return stands_at(march);
    const OtherLeg leg = leg_of(march, at);
    return geometry::point_along(leg.way, leg.walked);
}

OtherMarch rules::seen_by_others(const GameState& owner, const March& march) {
    return {.map = owner.map_id,
            .uid = owner.uid,
            .id = march.id,
            .kind = march.kind,
            .phase = march.phase,
            .race = owner.race,
            .name = owner.pname,
            .hero = first_name(march.hero),
            .alliance = owner.alliance,
            .tag = owner.alliance_tag,
            .shield_until = owner.shield_until,
            .count = troops_total(march.troops),
            .squads = march.kind == MarchKind::rally_go ? static_cast<int>(march.squads.size()) : 0,
            .target = march.target,
            .from = march.from,
            .to = march.to,
            .path = march.path,
            .start = march.start,
            .arrive = march.arrive,
            .back_path = march.back_path,
            .back_start = march.back_start,
            .back_end = march.back_end};
}

FieldMarch rules::field_view(const OtherMarch& march, Vec2 pos) {
    return {.id = {march.uid, march.id},
            .name = march.name,
            .tag = march.tag,
            .alliance = march.alliance,
            .race = march.race,
            .n = march.count,
            .hero = march.hero,
            .phase = march.phase,
            .works_at = march.phase == MarchPhase::work ? march.target.object : Id(),
            .pos = pos,
            .shield_until = march.shield_until,
            .alive = march.count > 0 && is_in_field(march)};
}
