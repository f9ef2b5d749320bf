/*
 * Draws what lies flat under the city: the land, soft patches of colour, roads, the plaza and the
 * plots that are still empty. One call of `draw` clears the four layers of the class and the
 * caller's badge layer, then records them anew from the game state and the plan. A part that is
 * named in the cut is cleared too but not recorded, so it vanishes. The helpers reckon in city
 * cells and turn them into canvas points with `iso` or `diamond` just before drawing. No helper
 * keeps state of its own, so the same input gives the same ground again.
 */
#include "screens/city/ground.h"

#include "base/hash.h"
#include "game/city/buildings.h"
#include "kit/sprites.h"
#include "screens/city/news.h"
#include "screens/city/pictures.h"
#include "screens/city/race_look.h"

namespace {

using city::diamond;
using city::iso;
using city::Slot;

constexpr Colour BARE_GROUND = Colour::hex("5c8a3c");

/// The texture lies fixed in the world, whatever polygon shows it.
void draw_ground_polygon(Item& item, std::span<const Vec2> points, const Texture& texture, const Colour& tint,
                         double scale) {
    // Without a texture the polygon gets one plain colour, and tint and scale have no effect.
    if (!texture) return item.draw_colored_polygon(points, BARE_GROUND);
    std::vector<Vec2> uvs;
    // Both axes are divided by the width, so a texture 500 wide at scale 1.4 begins again every
    // 700 canvas units. The values run far outside 0 to 1, which is why the layer must have repeat
    // switched on.
    for (const Vec2 p : points) uvs.push_back(p / (texture.width() * scale));
    item.draw_textured_polygon(points, uvs, texture, tint);
}

// Corners of a road as a flat band, in order around it. Width 1.15 gives 0.575 to each side and
// 0.345 beyond each end, so that roads that meet overlap instead of leaving a notch.
std::array<Vec2, 4> strip(const city::Road& road, double width) {
    const Vec2 way = road.way(), side = Vec2{-way.y, way.x} * (width / 2), beyond = way * (width * 0.3);
    return {iso(road.from - beyond + side), iso(road.to + beyond + side), iso(road.to + beyond - side),
            iso(road.from - beyond - side)};
}

void draw_rope(Item& item, const std::array<Vec2, 4>& corners) {
    constexpr Colour ROPE{0.93F, 0.87F, 0.7F, 0.9F};
    constexpr Vec2 HEIGHT{0, -16}, SAG{0, 9};
    for (std::size_t i = 0; i < corners.size(); ++i) {
        // The modulo leads the last rope back to the first corner.
        const Vec2 from = corners[i] + HEIGHT, to = corners[(i + 1) % corners.size()] + HEIGHT;
        // The middle hangs 9 lower than the ends, so it is 7 above the ground line while the ends
        // are 16 above it.
        const Vec2 points[] = {from, from.lerp(to, 0.5) + SAG, to};
        item.draw_polyline(points, ROPE, 2.5, true);
    }
}

void draw_post(Item& item, Vec2 foot) {
    const Vec2 top = foot + Vec2{0, -22};
    item.draw_line(foot + Vec2{2, 6}, foot + Vec2{2, -20}, {0, 0, 0, 0.25F}, 6);
    item.draw_line(foot + Vec2{0, 4}, top, Colour::hex("6b4a26"), 6);
    item.draw_circle(top, 3.5, Colour::hex("c9a46a"));
}

void draw_tufts(Item& item, const Slot& slot) {
    const std::uint32_t scatter = hash_of(slot.key.text());
    // The hash of the key stands in for random numbers: a plot keeps its tufts however often the
    // ground is recorded.
    const auto offset = [&](int shift) { return (scatter >> shift) % 9 / 4.5 - 1; };
    // `offset` gives steps from -1 to about 0.78, and the factor below keeps the tufts within 80
    // percent of the half side, inside the ropes. Tuft i takes its second coordinate from the same
    // bits as tuft i + 3 its first.
    for (int i = 0; i < 7; ++i) {
        const Vec2 at = iso(slot.at + Vec2{offset(i), offset(i + 3)} * (0.8 * slot.side / 2));
        item.draw_line(at, at + Vec2{-4, -10}, {0.2F, 0.42F, 0.1F, 0.8F}, 2.5, true);
        item.draw_line(at, at + Vec2{4, -11}, {0.25F, 0.5F, 0.12F, 0.8F}, 2.5, true);
    }
}

/// What could be built here.
void draw_badge(Item& item, const Slot& slot, const Texture& building) {
    constexpr double WIDTH = 64;
    const Vec2 at = iso(slot.at + Vec2{slot.side, slot.side} / 4);
    item.draw_circle(at + Vec2{2, 4}, 40, {0, 0, 0, 0.3F});
    item.draw_circle(at, 40, Colour::hex("e7c46a"));
    item.draw_circle(at, 35, {0.05F, 0.09F, 0.2F, 0.92F});
    // Keeps the proportions of the picture: one of 128 by 160 becomes 64 by 80.
    const double height = WIDTH * building.height() / building.width();
    item.draw_texture_rect(building, Rect::sized(at.x - WIDTH / 2, at.y - 0.56 * WIDTH, WIDTH, height));
}

void draw_empty_plot(Item& item, const Slot& slot) {
    const auto corners = diamond(slot.at, slot.side);
    item.draw_colored_polygon(corners, {0.16F, 0.3F, 0.06F, 0.2F});
    // Posts come after the ropes, so that they cover the rope ends.
    draw_rope(item, corners);
    for (const Vec2 corner : corners) draw_post(item, corner);
    draw_tufts(item, slot);
}

/// A look that the player can earn.
bool is_autumn(const GameState& game) {
    return std::ranges::find(game.daily.cosmetics, "autumn"_id) != game.daily.cosmetics.end();
}

/// The land far around, and the city's own within the walls.
void draw_land(Item& item, const Texture& grass, bool autumn) {
    constexpr double SCALE = 1.4, FAR = 120;  // more than the camera sees on a screen of any shape
    const Colour far = autumn ? Colour{1, 0.78F, 0.55F} : Colour{0.86F, 0.92F, 0.8F};
    const Colour near = autumn ? Colour{1.12F, 0.9F, 0.66F} : Colour{1.04F, 1.04F, 0.96F};
    // The wide diamond goes first and the city's own over it. Both use one scale and world
    // coordinates for the texture, so the grass runs on across the border and only the tint
    // changes.
    draw_ground_polygon(item, diamond(city::CENTRE, FAR), grass, far, SCALE);
    draw_ground_polygon(item, diamond(city::CENTRE, city::N), grass, near, SCALE);
}

void draw_road(Item& item, const city::Road& road, const Texture& gravel) {
    // The darker band below is 0.4 wider than the gravel and shows as an edge of 0.2 on each side.
    item.draw_colored_polygon(strip(road, 1.55), {0.55F, 0.42F, 0.25F, 0.35F});
    draw_ground_polygon(item, strip(road, 1.15), gravel, WHITE, 0.9);
}

void draw_plaza(Item& item, const Colour& tint) {
    constexpr double WIDTH = 8.8 * city::TW;
    const Vec2 middle = iso(city::CENTRE);
    // The picture is half as high as wide plus 12. Raising its top by 6 shares that surplus
    // between top and bottom and keeps it centred.
    item.draw_texture_rect(city::picture("plaza"),
                           Rect::sized(middle.x - WIDTH / 2, middle.y - WIDTH / 4 - 6, WIDTH, WIDTH / 2 + 12),
                           false, tint);
}

}  // namespace

CityGround::CityGround(Item& parent) : item(&parent) {
    // Needed by `draw_ground_polygon`, whose texture coordinates go beyond one copy of the
    // picture. The other layers draw no such polygons.
    land_.set_repeat(true);
    roads_.set_repeat(true);
}

void CityGround::draw(const GameState& game, const CityPlan& plan, const CityCut& cut, Item& badges) {
    const city::RaceLook& look = city::look_of(game.race);
    // The badge layer belongs to the caller but is emptied here too, so nothing else can keep
    // drawings in it.
    for (Item* const part : {&land_, &blobs_, &roads_, &plots_, &badges}) part->clear();

    if (!cut.contains("ground")) draw_land(land_, city::ground_picture(look.ground), is_autumn(game));
    if (!cut.contains("blobs"))
        for (const CityPlan::Blob& blob : plan.blobs) {
            // Half as high as wide, to lie flat in the slanted view.
            const Vec2 size{blob.radius, blob.radius / 2};
            blobs_.draw_texture_rect(city::soft_spot(), Rect::around(blob.centre - size, blob.centre + size),
                                     false, blob.colour);
        }
    if (!cut.contains("roads")) {
        const Texture gravel = city::ground_picture("t_road");
        for (const city::Road& road : city::ROADS) draw_road(roads_, road, gravel);
        draw_road(roads_, city::GATE_ROAD, gravel);
    }
    draw_plaza(plots_, look.plaza_tint);
    for (const Slot& slot : city::SLOTS) {
        // The town hall's slot is passed over at any level; other slots count as empty at level 0,
        // even while their building is in the queue.
        if (slot.key == rules::TOWN_HALL || rules::building_level(game, slot.key) > 0) continue;
        draw_empty_plot(plots_, slot);
        const Texture building = UI::building_tex(game.race, slot.key);
        // A locked plot still gets ropes and grass, only no badge. The picture must be there as
        // well, because the badge divides by its width.
        if (building && rules::unlocked(game, slot.key)) draw_badge(badges, slot, building);
    }
}
