#include "mapview/badges.h"

#include <charconv>

#include "kit/sprites.h"

namespace {

constexpr Colour GOLD = Colour::hex("e7c46a");
constexpr double LEGIBLE = 5;         ///< radius on the screen from which on a number can be read
constexpr double SHIELD_REACH = 1.2;  ///< how far its tip lies from its middle, with a little air

void draw_number(Item& item, const MapBadges::Badge& badge) {
    constexpr double SIZE = 1.2 * MapBadges::DRAWN_RADIUS;
    char digits[12];
    const std::string_view text(digits, std::to_chars(digits, digits + sizeof digits, badge.level).ptr);
    const Vec2 at{-UI::font_body.width(text, SIZE) / 2, 0.36 * SIZE};
    item.draw_string_outline(UI::font_body, at, text, Item::Align::LEFT, -1, SIZE, 4,
                             BLACK.with_alpha(0.8F * badge.alpha));
    item.draw_string(UI::font_body, at, text, Item::Align::LEFT, -1, SIZE, WHITE.with_alpha(badge.alpha));
}

/// White, with a flat top. The middle of the sign is that of the picture.
Texture painted_shield() {
    constexpr int SIDE = 64;
    constexpr double MIDDLE = SIDE / 2.0, R = MIDDLE / SHIELD_REACH;
    constexpr Vec2 OUTLINE[] = {{MIDDLE - R, MIDDLE - R},
                                {MIDDLE + R, MIDDLE - R},
                                {MIDDLE + R, MIDDLE + 0.2 * R},
                                {MIDDLE, MIDDLE + 1.15 * R},
                                {MIDDLE - R, MIDDLE + 0.2 * R}};
    Picture picture(SIDE, SIDE);
    for (int y = 0; y < SIDE; ++y)
        for (int x = 0; x < SIDE; ++x) {
            double depth = 1;  // from the nearest edge inwards, in pixels
            for (std::size_t i = 0; i < std::size(OUTLINE); ++i) {
                const Vec2 a = OUTLINE[i], way = OUTLINE[(i + 1) % std::size(OUTLINE)] - a;
                depth = std::min(depth, way.normalised().cross(Vec2{x + 0.5, y + 0.5} - a) + 0.5);
            }
            picture.at(x, y) = WHITE.with_alpha(static_cast<float>(std::max(0.0, depth))).pixel();
        }
    return Texture(picture);
}

void draw_shield(Item& item, double size, double down, const Colour& colour) {
    // Never freed: at the end of the program the screen is gone before such a static would be.
    static const Texture& shield = *new Texture(painted_shield());
    const double half = size * SHIELD_REACH * MapBadges::DRAWN_RADIUS;
    item.draw_texture_rect(shield, Rect{-half, down - half, half, down + half}, false, colour);
}

void draw_body(Item& item, const MapBadges::Badge& badge, bool is_shield) {
    constexpr double R = MapBadges::DRAWN_RADIUS;
    const Colour shadow = BLACK.with_alpha(0.45F * badge.alpha), rim = GOLD.with_alpha(badge.alpha);
    const Colour body = badge.colour.darkened(0.15F).with_alpha(badge.alpha);
    if (is_shield) {
        draw_shield(item, 1.18, 2, shadow);
        draw_shield(item, 1.12, 0, rim);
        draw_shield(item, 1, 0, body);
        return;
    }
    item.draw_circle({0, 2}, R + 3, shadow);
    item.draw_circle({}, R + 2.5, rim);
    item.draw_circle({}, R, body);
    item.draw_circle({0, -0.3 * R}, 0.62 * R, badge.colour.lightened(0.25F).with_alpha(0.35F * badge.alpha));
}

}  // namespace

void MapBadges::begin(const MapFrame& frame) {
    ++frame_number_;
    r_ = radius(frame.zoom);
    is_shield_ = frame.level == 1;
    is_legible_ = r_ * frame.zoom >= LEGIBLE;
}

void MapBadges::end() {
    std::erase_if(all_, [this](const auto& one) { return one.second.frame != frame_number_; });
}

void MapBadges::put(Id key, Vec2 at, const Badge& badge) {
    if (badge.level <= 0) return;
    places_.take(room(at), FramePlaces::badge);
    show(key, at, badge);
}

void MapBadges::fit(Id key, Vec2 at, const Badge& badge) {
    for (const Vec2 by : {Vec2{}, Vec2{2.3, 0}, Vec2{-2.3, 0}, Vec2{0, 2.3}})
        if (const Vec2 place = at + by * r_; places_.is_free(room(place), FramePlaces::badge))
            return put(key, place, badge);
}

void MapBadges::show(Id key, Vec2 at, const Badge& badge) {
    const auto [found, is_new] = all_.try_emplace(key);
    Shown& shown = found->second;
    shown.frame = frame_number_;
    if (is_new) {
        shown.item.set_parent(layer_);
        shown.item.set_order(static_cast<int>(at.y));
    }
    if (is_new || shown.badge != badge || shown.is_shield != is_shield_) {
        shown.badge = badge;
        shown.is_shield = is_shield_;
        shown.item.clear();
        draw_body(shown.item, badge, is_shield_);
        shown.number.reset();
    }
    if (!is_legible_)
        shown.number.reset();
    else if (!shown.number)
        draw_number(shown.number.emplace(&shown.item), badge);
    shown.at = at;
    shown.item.set_position(at);
    shown.item.set_scale(r_ / DRAWN_RADIUS);
}

void MapBadges::move(Id key, Vec2 by) {
    if (const auto found = all_.find(key); found != all_.end())
        found->second.item.set_position(found->second.at + by);
}

void MapBadges::draw(Item& item, const Badge& badge, bool is_shield) {
    draw_body(item, badge, is_shield);
    draw_number(item, badge);
}
