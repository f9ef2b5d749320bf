#include "mapview/armies.h"

#include "game/march/position.h"

namespace {

/// The way of another player's army on the leg that it walks, and how far along it is, in cells. The server
/// alone knows where that army walks faster.
struct Leg {
    std::vector<Vec2> way;
    double walked = 0;
};

Leg leg_of(const OtherMarch& march, double at) {
    const bool is_back = march.phase == MarchPhase::back;
    Leg leg{is_back ? march.back_path : march.path};
    if (leg.way.empty())
        leg.way = is_back ? std::vector{march.to, march.from} : std::vector{march.from, march.to};
    const auto start = static_cast<double>(is_back ? march.back_start : march.start);
    const auto end = static_cast<double>(is_back ? march.back_end : march.arrive);
    const bool walks = is_back || march.phase == MarchPhase::out || march.phase == MarchPhase::rally;
    leg.walked = geometry::length(leg.way) *
                 (walks ? math::clamp((at - start) / std::max(1.0, end - start), 0, 1) : 1);
    return leg;
}

}  // namespace

Vec2 MapArmies::place(const March& march) const { return rules::march_pos(game, march, game.sys_time()); }

Vec2 MapArmies::place(const OtherMarch& march) const {
    const Leg leg = leg_of(march, game.sys_time() - OTHERS_LAG);
    return geometry::point_along(leg.way, leg.walked);
}

std::vector<Vec2> MapArmies::way_left(const March& march) const {
    return rules::march_path_left(game, march, game.sys_time());
}

std::vector<Vec2> MapArmies::way_left(const OtherMarch& march) const {
    if (march.phase != MarchPhase::out && march.phase != MarchPhase::back) return {};
    Leg leg = leg_of(march, game.sys_time() - OTHERS_LAG);
    std::vector<Vec2> left{geometry::point_along(leg.way, leg.walked)};
    double passed = 0;
    for (std::size_t i = 1; i < leg.way.size(); ++i) {
        passed += leg.way[i].distance(leg.way[i - 1]);
        if (passed > leg.walked) left.push_back(leg.way[i]);
    }
    return left;
}
