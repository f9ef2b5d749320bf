#include "screens/city/scenery.h"

#include "kit/sprites.h"
#include "screens/city/life.h"
#include "screens/city/pictures.h"
#include "screens/city/race_look.h"
#include "screens/city/shadow.h"

using city::iso;

CityLayers::CityLayers(Item& parent)
    : water(&parent), shadows(&parent), life(&parent), sorted(&parent), effects(&parent) {
    sorted.set_sorted_by_y(true);
}

CityScenery::CityScenery(CityLayers& layers, const CityPlan& plan, Race race) : layers(layers) {
    for (const CityPlan::Prop& prop : plan.decor) add(prop);
    for (const CityPlan::Prop& prop : plan.trees) add(prop);
    for (const CityPlan::WallPiece& piece : plan.walls) add_wall(piece, race);
    add_towers(plan.towers, race);
    dig_moat();
}

void CityScenery::add(const CityPlan::Prop& prop) {
    const bool tall = prop.picture.starts_with("tree") || prop.picture == "bush";
    const CitySprite& sprite = sprites.emplace_back(
        layers.sorted, CitySprite::Look{city::picture(prop.picture), iso(prop.at), prop.scale, 6, prop.mirrored});
    shadows.push_back(city::cast_shadow(sprite, layers.shadows, tall ? 0.8 : 0.6, 1.1));
}

void CityScenery::add_wall(const CityPlan::WallPiece& piece, Race race) {
    constexpr double WIDTH = 2 * 64 * 1.22, FOOT = 0.2, WALKWAY = 0.52;
    const Texture texture =
        city::picture("wall_" + std::string(name_of(race)) + (piece.along_y ? "_a" : "_b"));
    if (!texture) return;
    const double scale = WIDTH / texture.width();
    CitySprite& wall = sprites.emplace_back(
        layers.sorted,
        CitySprite::Look{texture, iso(piece.at), scale, FOOT * texture.height(), false});
    shadows.push_back(city::cast_shadow(wall, layers.shadows, 0.45, 1));
    if (!piece.guard) return;
    // In the wall's own pixels, but as large as everybody else.
    const double size = city::PEOPLE * 1.05 / scale;
    Rect guard = Rect::sized(-size / 2, -WALKWAY * texture.height() - size, size, size);
    if (piece.along_y) std::swap(guard.left, guard.right);
    wall.item.draw_texture_rect(UI::unit_tex(race, *piece.guard), guard);
}

void CityScenery::add_towers(const std::vector<Vec2>& places, Race race) {
    const Texture texture = city::picture("tower_" + std::string(name_of(race)));
    if (!texture) return;
    const auto tower = [&](Vec2 at) {
        CitySprite sprite(layers.sorted, {texture, iso(at), city::look_of(race).tower_scale, 6, false});
        shadows.push_back(city::cast_shadow(sprite, layers.shadows, 0.6, 1.1));
        return sprite;
    };
    for (const Vec2 at : places) sprites.push_back(tower(at));
    gate_towers.push_back(tower({city::N, city::N - 2.4}));
    gate_towers.push_back(tower({city::N - 2.4, city::N}));
}

void CityScenery::dig_moat() {
    Item& bridge = others.emplace_back(&layers.water);
    city::draw_bridge(bridge);
}

void city::draw_bridge(Item& item) {
    constexpr double REACH = 0.95 * MOAT_W;  // from the middle of the moat to both ends
    constexpr Vec2 a{N + MOAT - REACH, N + MOAT - REACH}, b{N + MOAT + REACH, N + MOAT + REACH}, n{0.75, -0.75};
    const Vec2 deck[] = {iso(a + n), iso(b + n), iso(b - n), iso(a - n)};
    item.draw_set_transform({14, 10});
    item.draw_colored_polygon(deck, {0, 0.05F, 0.1F, 0.35F});
    item.draw_set_transform({});
    item.draw_colored_polygon(deck, Colour::hex("8a6038"));
    for (int i = 0; i <= 12; ++i) {
        const Vec2 q = a.lerp(b, i / 12.0);
        item.draw_line(iso(q + n), iso(q - n), Colour::hex("5a3b1c"), 3);
    }
    item.draw_line(deck[0], deck[1], Colour::hex("3e2810"), 7);
    item.draw_line(deck[3], deck[2], Colour::hex("3e2810"), 7);
}
