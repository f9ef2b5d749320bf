#include "kingdom/map_object.h"

#include "kingdom/obstacles.h"

std::int64_t due_at(const MapObject& object) {
    if (is_waiting(object)) return object.respawn_at;
    if (object.expire_at > 0) return object.expire_at;
    return object.built_at > 0 ? object.built_at : NEVER;
}

std::int64_t blocks_from(const MapObject& object) {
    constexpr std::int64_t ALWAYS = std::numeric_limits<std::int64_t>::min();
    if (!obstacles::is_kind(object.kind)) return NEVER;
    const bool is_source = object.kind == ObjectKind::mana || object.kind == ObjectKind::node;
    if (is_source && object.left.value_or(1) < 1) return object.respawn_at;
    if (object.alive) return ALWAYS;
    // What comes back by itself blocks from its second on, even before a rule has revived it.
    const bool comes_back = object.kind == ObjectKind::camp || object.kind == ObjectKind::boss;
    return comes_back ? object.respawn_at : NEVER;
}

Vec2 position_at(const MapObject& object, double now) {
    if (object.radius <= 0 || object.period <= 0) return object.at();
    const double angle = object.phase + math::TAU * math::mod(now, object.period) / object.period;
    const Vec2 way = Vec2::at_angle(angle) * object.radius;
    return {object.x + way.x, object.y + 0.8 * way.y};
}
