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

Vec2 MapArmies::place(const March& march) const {
    return shown(key_of({}, march.id), rules::march_pos(game, march, game.sys_time()));
}

Vec2 MapArmies::place(const OtherMarch& march) const {
    const Leg leg = leg_of(march, game.sys_time() - OTHERS_LAG);
    return shown(key_of(march.uid, march.id), geometry::point_along(leg.way, leg.walked));
}

std::vector<Vec2> MapArmies::way_left(const March& march) const {
    std::vector<Vec2> way = rules::march_path_left(game, march, game.sys_time());
    if (!way.empty()) way.front() = shown(key_of({}, march.id), way.front());
    return way;
}

std::vector<Vec2> MapArmies::way_left(const OtherMarch& march) const {
    if (march.phase != MarchPhase::out && march.phase != MarchPhase::back) return {};
    const Leg leg = leg_of(march, game.sys_time() - OTHERS_LAG);
    std::vector<Vec2> left{place(march)};
    double passed = 0;
    for (std::size_t i = 1; i < leg.way.size(); ++i) {
        passed += leg.way[i].distance(leg.way[i - 1]);
        if (passed > leg.walked) left.push_back(leg.way[i]);
    }
    return left;
}

// Fights in the open.

void MapArmies::fight(Id uid, Id march, Vec2 at, FieldSoldiers soldiers) {
    fighters[key_of(uid, march)] = {.at = at, .soldiers = std::move(soldiers)};
}

FieldSoldiers* MapArmies::soldiers(Id uid, Id march) {
    const auto found = fighters.find(key_of(uid, march));
    return found == fighters.end() ? nullptr : &found->second.soldiers;
}

Vec2 MapArmies::walks_over(Id uid, Id march) const {
    const auto found = fighters.find(key_of(uid, march));
    return found == fighters.end() || !found->second.offset ? Vec2{} : -*found->second.offset;
}

Vec2 MapArmies::shown(Key key, Vec2 real) const {
    const auto found = fighters.find(key);
    if (found == fighters.end()) return real;
    const Fighter& fighter = found->second;
    return fighter.offset ? real + *fighter.offset : fighter.at;
}

std::optional<Vec2> MapArmies::real_place(Key key) const {
    const double now = game.sys_time();
    for (const March& march : game.marches)
        if (key_of({}, march.id) == key) return rules::march_pos(game, march, now);
    for (const OtherMarch& march : host.others())
        if (key_of(march.uid, march.id) == key) {
            const Leg leg = leg_of(march, now - OTHERS_LAG);
            return geometry::point_along(leg.way, leg.walked);
        }
    return {};
}

void MapArmies::pass(double seconds) {
    constexpr double SPEED = 1.25;  // cells a second
    for (auto one = fighters.begin(); one != fighters.end();) {
        const auto next = std::next(one);
        Fighter& fighter = one->second;
        if (!std::exchange(fighter.fights, false)) {
            if (const auto real = real_place(one->first)) {
                if (!fighter.offset) fighter.offset = fighter.at - *real;
                const double away = fighter.offset->length();
                *fighter.offset =
                    away <= SPEED * seconds ? Vec2{} : *fighter.offset * (1 - SPEED * seconds / away);
            } else {
                fighters.erase(one);
            }
        }
        one = next;
    }
}
