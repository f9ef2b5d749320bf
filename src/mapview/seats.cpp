#include "mapview/seats.h"

#include "base/hash.h"
#include "kit/gfx_textures.h"
#include "mapview/soil_kind.h"

namespace {

constexpr Colour SHADE{0, 0.03F, 0.02F}, EARTH{0.43F, 0.34F, 0.21F};

void draw_soft(Item& item, Vec2 middle, Vec2 half, const Colour& colour) {
    item.draw_texture_rect(Gfx::soft(), Rect::around(middle - half, middle + half), false, colour);
}

/// How broad the earth under an object is, in shares of its size; 0 for none.
struct Seat {
    double breadth = 0;
    float alpha = 0;
    Colour colour = EARTH;
    int rubble = 0;
};

Seat seat_of(const MapObject& object) {
    switch (object.kind) {
        case ObjectKind::camp:
            return {0.6, 0.62F};
        case ObjectKind::node:
            if (object.sub == "gold"_id || object.sub == "stone"_id)
                return {0.56, 0.5F, {0.47F, 0.41F, 0.32F}, 9};
            if (object.sub == "wood"_id) return {0.56, 0.5F, {0.36F, 0.3F, 0.17F}};
            return {};
        case ObjectKind::mana:
            return {0.5, 0.4F, {0.4F, 0.36F, 0.27F}};
        case ObjectKind::shrine:
        case ObjectKind::holy:
        case ObjectKind::boss:
            return {};
        default:
            return {0.5, 0.4F};
    }
}

void draw_stone(Item& item, Vec2 at, double radius) {
    item.draw_circle(at + Vec2{0.35, 0.3} * radius, radius, SHADE.with_alpha(0.5F));
    item.draw_circle(at, radius, {0.47F, 0.45F, 0.41F});
    item.draw_circle(at - Vec2{0.3, 0.35} * radius, radius / 2, {0.66F, 0.64F, 0.6F});
}

}  // namespace

void draw_stones(Item& item, Vec2 middle, Vec2 radius, int count, std::uint64_t seed, double tile) {
    for (int i = 0; i < count; ++i) {
        const std::uint64_t h = hash_of(seed * 31 + static_cast<std::uint64_t>(i) * 7919);
        const Vec2 way = Vec2::at_angle(math::to_radians(static_cast<double>(h % 360)));
        const double far = 0.9 + static_cast<double>((h >> 9) % 20) / 100;
        draw_stone(item, middle + Vec2{way.x * radius.x, way.y * radius.y} * far,
                   (0.07 + static_cast<double>((h >> 3) % 5) * 0.02) * tile);
    }
}

void draw_tufts(Item& item, Vec2 middle, Vec2 radius, int count, std::uint64_t seed, bool is_dry,
                double tile) {
    const Colour dark = is_dry ? Colour{0.33F, 0.24F, 0.12F, 0.85F} : Colour{0.2F, 0.27F, 0.1F, 0.85F},
                 light = is_dry ? Colour{0.72F, 0.56F, 0.3F, 0.8F} : Colour{0.5F, 0.58F, 0.28F, 0.8F};
    for (int i = 0; i < count; ++i) {
        const std::uint64_t h = hash_of(seed * 17 + static_cast<std::uint64_t>(i) * 104729);
        const Vec2 way = Vec2::at_angle(math::PI * (0.05 + 0.9 * static_cast<double>(h % 1000) / 1000));
        const Vec2 root = middle + Vec2{way.x * radius.x, way.y * radius.y};
        const double length = (0.16 + static_cast<double>((h >> 10) % 5) * 0.03) * tile;
        for (const double leans : {-0.45, 0.0, 0.45}) {
            const Vec2 tip = root + Vec2{leans, -1}.normalised() * length;
            item.draw_line(root, tip, dark, 2.4);
            item.draw_line(root.lerp(tip, 0.45), tip, light, 1.4);
        }
    }
}

void draw_seat(Item& item, const MapLand& land, const MapObject& object, Vec2 at, double size) {
    const Vec2 seat = at + Vec2{0, 0.36 * size};
    if (object.kind == ObjectKind::boss)
        for (const double aside : {-0.17, 0.15})
            draw_soft(item, seat + Vec2{aside, -0.02} * size, Vec2{0.15, 0.05} * size,
                      {0.02F, 0.02F, 0.01F, 0.6F});
    const Seat look = seat_of(object);
    if (look.breadth == 0) return;
    const std::uint64_t h = hash_of(static_cast<int>(7 * object.at().x), static_cast<int>(7 * object.at().y));
    for (int i = 0; i < 5; ++i) {
        const std::uint64_t g = h >> (5 * i) & 31;
        const Vec2 aside{(static_cast<double>(g % 8) - 3.5) * 0.04,
                         (static_cast<double>(g / 8) - 1.5) * 0.025};
        const double half = size * look.breadth * (i == 0 ? 1 : 0.87);
        draw_soft(item, seat + aside * size, {half, 0.4 * half},
                  look.colour.with_alpha(look.alpha * (i == 0 ? 1 : 0.45F)));
    }
    for (int i = 0; i < look.rubble; ++i) {
        const std::uint64_t hi = hash_of(h + 7919 * static_cast<std::uint64_t>(i));
        const Vec2 way = Vec2::at_angle(math::to_radians(static_cast<double>(hi % 360)));
        const double radius = size * (0.34 + static_cast<double>((hi >> 9) % 100) / 100 * 0.16);
        draw_stone(item, seat + Vec2{way.x * radius, way.y * 0.4 * radius + 0.02 * size},
                   size * (0.018 + static_cast<double>((hi >> 3) % 5) * 0.006));
    }
    draw_tufts(item, seat + Vec2{0, 0.03 * size}, Vec2{0.95, 0.4} * (size * look.breadth), 10, h,
               land.is_ring && soil_at(land.kingdom.terrain(), object.at()) != SoilKind::grass, land.tile);
}

void draw_cast_shadow(Item& item, const Texture& picture, Vec2 at, double size, float alpha) {
    constexpr Vec2 FALLS{-0.75, -0.42};  // down and to the right
    constexpr std::pair<double, float> COPIES[] = {{1, 0.2F}, {1.06, 0.15F}, {1.12, 0.1F}};
    const Vec2 foot = at + Vec2{0, 0.38 * size};
    const double breadth = picture ? size * picture.width() / std::max(1, picture.height()) : size;
    const Rect frame{-0.5 * breadth, -0.88 * size, 0.5 * breadth, 0.12 * size};
    for (int i = 0; picture && i < 3; ++i) {
        const auto [scale, dark] = COPIES[i];
        item.draw_set_transform_matrix({{scale, 0}, FALLS * scale, foot + Vec2{0.015 * size * i, 0}});
        item.draw_texture_rect(picture, frame, false, SHADE.with_alpha(dark * alpha));
    }
    if (picture) {
        item.draw_set_transform_matrix({{1, 0}, {0, 0.16}, foot});
        item.draw_texture_rect(picture, frame, false, SHADE.with_alpha(0.55F * alpha));
    }
    item.draw_set_transform({});
    draw_soft(item, foot, Vec2{0.36, 0.05} * size, SHADE.with_alpha(0.45F * alpha));
}

Rect shaded_area(const Texture& picture, Vec2 at, double size) {
    const double breadth = picture ? 1.0 * picture.width() / std::max(1, picture.height()) : 1;
    // The seat spreads to all sides, the shadow falls to the lower right.
    const double half = std::max(0.75, 0.56 * breadth + 0.1);
    return Rect{at.x - half * size, at.y + 0.08 * size, at.x + (half + 0.68) * size, at.y + 0.8 * size};
}
