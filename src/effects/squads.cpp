/*
 * Sorts the outer side's groups into squads, works out where each squad stands and strikes around
 * the target, and reads a battle's counts at a moment between two frames. squads_of() makes one
 * squad for each number found among the groups, with its direction from dir_of() and its points
 * from place(). Whatever reads a frame by side goes through own(), since the view's outer side can
 * be the one that the frames call b.
 */
#include "effects/squads.h"

#include <algorithm>

#include "effects/wall.h"

namespace {

/// In the battle's own frames.
SideKey own(const BattleView& view, SideKey side) { return view.outer == SideKey::a ? side : other(side); }

// A place outside the list counts as 0, so a frame may hold fewer entries than the view has
// groups.
double at(const std::vector<int>& list, int place) {
    return place >= 0 && place < std::ssize(list) ? list[static_cast<std::size_t>(place)] : 0;
}

Vec2 unit(Vec2 way) { return way.length() < 0.01 ? Vec2{-1, 0} : way.normalised(); }

/// Without a side of its own, a squad stands beside the one before it.
Vec2 dir_of(const BattleView& view, int squad, int place) {
    constexpr double STEP = 0.9;
    // Searched from the back, so the last slot wins if a squad has several.
    for (std::size_t i = view.slots.size(); i > 0; --i)
        if (view.slots[i - 1].squad == squad) return unit(view.slots[i - 1].dir);
    const Vec2 first = view.slots.empty() ? Vec2{-1, 0.35} : view.slots.front().dir;
    // Squads without a slot fan out by 0.9 radians in the order in which they were found: place 2
    // is turned by 1.8 from the first slot.
    return unit(first).rotated(STEP * place);
}

void place(BattleSquad& squad, const BattleView& view, Vec2 T, double px) {
    constexpr double FIG = BattleFigure::FIG;
    const ObjectKind kind = view.enemy.kind;
    const Vec2 d = squad.dir;
    // y grows downwards, so a squad above the target has a negative d.y and stands up to one tile
    // farther out.
    const double above = std::max(0.0, -d.y), ring = (view.ring + above) * view.tile;
    const double edge = kind == ObjectKind::boss ? 0.55 * view.size : 0.62 * view.size + 0.18 * FIG;
    double hit = edge + above * 0.5 * FIG;
    if (kind == ObjectKind::roam)
        hit -= (1.6 + std::abs(d.x * d.y)) * view.tile;
    else if (kind != ObjectKind::march && kind != ObjectKind::boss)
        hit = 0.3 * view.size;
    squad.place = T + d * ring;
    squad.blow = T + d * hit;
    squad.middle = T + d * ((edge + ring) / 2);
    if (!view.wall_tex) return;
    const auto wall = CityWall(view.wall_tex, view.wall_rect).front(d, px);
    // Where no wall lies in this direction, the points on the ring set above stay valid.
    if (!wall) return;
    // front() measures from the middle of the city, so T is added to its results.
    squad.place = T + d * wall->r;
    squad.blow = T + wall->w;
    squad.at_wall = squad.blow;
    squad.middle = T + d * (wall->r + WALL_FRONT);
}

}  // namespace

std::vector<BattleSquad> squads_of(const BattleView& view, Vec2 T, double px) {
    std::vector<BattleSquad> squads;
    for (std::size_t i = 0; i < view.ga.size(); ++i) {
        const int number = view.ga[i].squad;
        auto found = std::ranges::find(squads, number, &BattleSquad::sq);
        if (found == squads.end()) {
            BattleSquad squad{.sq = number, .dir = dir_of(view, number, static_cast<int>(squads.size()))};
            place(squad, view, T, px);
            // Inserting can move the whole vector, so `found` is taken anew from the result.
            found = squads.insert(squads.end(), std::move(squad));
        }
        found->groups.push_back(static_cast<int>(i));
    }
    return squads;
}

// A hero whose squad isn't in the list is passed over like one who doesn't match. The result
// points into `squads` and lives no longer than they do.
const BattleSquad* squad_of(std::span<const BattleSquad> squads, std::span<const BattleView::Leader> heroes,
                            std::string_view who, Id hid) {
    if (squads.empty()) return nullptr;
    for (const BattleView::Leader& hero : heroes) {
        if (hero.squad < 0 || (hero.name != who && (hid.empty() || hero.id != hid))) continue;
        const auto found = std::ranges::find(squads, hero.squad, &BattleSquad::sq);
        if (found != squads.end()) return &*found;
    }
    return &squads.front();
}

double total_of(const BattleView& view, const BattleFrame& frame, SideKey side) {
    return own(view, side) == SideKey::a ? frame.troops_a : frame.troops_b;
}

double count_of(const BattleView& view, const BattleFrame& frame, SideKey side, int group) {
    return at(own(view, side) == SideKey::a ? frame.groups_a : frame.groups_b, group);
}

const BattleExtras& extras_of(const BattleView& view, const BattleFrame& frame, SideKey side) {
    return own(view, side) == SideKey::a ? frame.extras_a : frame.extras_b;
}

// At 12.5 seconds this takes frames 12 and 13 and a share of 0.5. From the last frame on, both
// references are to that frame, so counts stand still. `passed_` is computed from `first_`, which
// must stay declared before it.
BattleMoment::BattleMoment(const BattleView& view)
    : view_(view),
      first_(math::clamp(math::to_int(std::floor(view.sec)), 0, static_cast<int>(view.frames.size()) - 1)),
      passed_(math::clamp(view.sec - first_, 0, 1)),
      now_(view.frames[static_cast<std::size_t>(first_)]),
      next_(view.frames[std::min(static_cast<std::size_t>(first_) + 1, view.frames.size() - 1)]) {}

double BattleMoment::total(SideKey side) const {
    return math::lerp(total_of(view_, now_, side), total_of(view_, next_, side), passed_);
}

double BattleMoment::count(SideKey side, int group) const {
    return math::lerp(count_of(view_, now_, side, group), count_of(view_, next_, side, group), passed_);
}

// Taken from the later frame without blending, and kept there in thousandths: 450 gives 0.45.
std::optional<double> BattleMoment::rage(SideKey side, int hero) const {
    const std::vector<int>& all = own(view_, side) == SideKey::a ? next_.rage_a : next_.rage_b;
    if (hero < 0 || hero >= std::ssize(all)) return {};
    return at(all, hero) / 1000;
}
