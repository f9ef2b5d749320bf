/*
 * Derives a band's present place and the seconds at which an object changes or blocks from its
 * stored fields, so a band walks without its object being touched.
 */
#include "kingdom/map_object.h"

#include "content/object_traits.h"
#include "kingdom/obstacles.h"

Vec2 MapObject::position_at(double now) const {
    if (radius <= 0 || period <= 0) return at();
    const double angle = phase + math::TAU * math::mod(now, period) / period;
    const Vec2 way = Vec2::at_angle(angle) * radius;
    // The circle is flattened: a radius of 2 reaches 2 cells along x but 1.6 along y.
    return {x + way.x, y + 0.8 * way.y};
}

std::int64_t MapObject::due_at() const {
    if (is_waiting()) return respawn_at;
    if (expire_at > 0) return expire_at;
    return built_at > 0 ? built_at : NEVER;
}

std::int64_t MapObject::blocks_from() const {
    constexpr std::int64_t ALWAYS = std::numeric_limits<std::int64_t>::min();
    if (!obstacles::is_kind(kind)) return NEVER;
    // Has to come before the test of alive, as an emptied node may still be alive.
    if (traits_of(kind).is_gathered && left.value_or(1) < 1) return respawn_at;
    if (alive) return ALWAYS;
    // What comes back by itself blocks from its second on, even before a rule has revived it.
    return kind == ObjectKind::camp || kind == ObjectKind::boss ? respawn_at : NEVER;
}
