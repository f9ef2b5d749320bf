#include "mapview/armies.h"

#include "game/march/position.h"
#include "game/march/status.h"
#include "mapview/field_place.h"

Vec2 MapArmies::place(const March& march) const {
    return shown(key_of({}, march.id), rules::shown_pos(game_, march));
}

Vec2 MapArmies::place(const OtherMarch& march) const {
    return shown(key_of(march.uid, march.id), rules::place_of(march, game_.sys_time() - OTHERS_LAG));
}

std::vector<Vec2> MapArmies::way_left(const March& march) const {
    std::vector<Vec2> way = rules::march_path_left(game_, march, game_.sys_time());
    if (!way.empty()) way.front() = place(march);
    return way;
}

std::vector<Vec2> MapArmies::way_left(const OtherMarch& march) const {
    if (march.phase != MarchPhase::out && march.phase != MarchPhase::back) return {};
    const OtherLeg leg = rules::leg_of(march, game_.sys_time() - OTHERS_LAG);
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
    fighters_[key_of(uid, march)] = {.at = at, .soldiers = std::move(soldiers)};
}

FieldSoldiers* MapArmies::soldiers(Id uid, Id march) {
    const auto found = fighters_.find(key_of(uid, march));
    return found == fighters_.end() ? nullptr : &found->second.soldiers;
}

Vec2 MapArmies::walks_over(Id uid, Id march) const {
    const auto found = fighters_.find(key_of(uid, march));
    if (found == fighters_.end() || !found->second.after) return {};
    return found->second.after->aim - found->second.after->offset;
}

Vec2 MapArmies::shown(Key key, Vec2 real) const {
    const auto found = fighters_.find(key);
    if (found == fighters_.end()) return real;
    const Fighter& fighter = found->second;
    return fighter.after ? real + fighter.after->offset : fighter.at;
}

std::optional<MapArmies::Real> MapArmies::real(Key key) const {
    const double now = game_.sys_time();
    for (const March& march : game_.marches)
        if (key_of({}, march.id) == key) return Real{rules::march_pos(game_, march, now), march.phase};
    for (const OtherMarch& march : host_.others())
        if (key_of(march.uid, march.id) == key)
            return Real{rules::place_of(march, now - OTHERS_LAG), march.phase};
    return {};
}

/// Who walks or works is where he really is. Who stays in the open needs ground on which nobody else stands.
void MapArmies::follow(Fighter& fighter, const Real& now, const MapLand& land) const {
    constexpr double SAME_PLACE = 0.3, JUMP = 0.6, LONGEST_WALK = 12;
    const bool is_new = !fighter.after;
    if (is_new) fighter.after = After{.real = now, .offset = fighter.at - now.at};
    After& after = *fighter.after;
    const double moved = after.real.at.distance(now.at);
    if (moved > JUMP) after.offset += after.real.at - now.at;
    // The phone has slept meanwhile.
    if (after.offset.length() > LONGEST_WALK) after.offset = {};
    fighter.is_in_open &= now.phase == MarchPhase::fight || now.phase == MarchPhase::fight_join;
    const bool stays = fighter.is_in_open || now.phase == MarchPhase::idle;
    if (stays && !is_new && after.real.phase == now.phase && moved <= SAME_PLACE) return;
    after.real = now;
    after.aim = stays ? stand_for(fighter, land) - now.at : Vec2{};
}

Vec2 MapArmies::stand_for(const Fighter& fighter, const MapLand& land) const {
    std::vector<Vec2> others;
    for (const auto& [key, other] : fighters_) {
        if (&other == &fighter) continue;
        others.push_back(other.after ? other.after->real.at + other.after->offset : other.at);
        if (other.after) others.push_back(other.after->real.at + other.after->aim);
    }
    const Vec2 real = fighter.after->real.at;
    return free_stand(land, {.wished = real,
                             .from = real + fighter.after->offset,
                             .others = others,
                             .fights = fighter.is_in_open});
}

void MapArmies::pass(double seconds, const MapLand& land) {
    constexpr double SPEED = 1.25;  // cells a second
    for (auto one = fighters_.begin(); one != fighters_.end();) {
        const auto next = std::next(one);
        Fighter& fighter = one->second;
        if (!std::exchange(fighter.fights, false)) {
            if (const auto now = real(one->first)) {
                follow(fighter, *now, land);
                After& after = *fighter.after;
                const Vec2 left = after.aim - after.offset;
                const double away = left.length(), step = SPEED * seconds;
                after.offset = away <= step ? after.aim : after.offset + left * (step / away);
            } else {
                fighters_.erase(one);
            }
        }
        one = next;
    }
}
