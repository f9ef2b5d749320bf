/*
 * Fills the layers of a city with what does not depend on the player's buildings, all of it in the
 * constructor of CityScenery. Props, wall pieces and towers become sprites on the sorted layer
 * with their shadows on the layer below, while the moat and then its bridge go on the water layer.
 * The gate towers are kept in a list of their own, apart from the other sprites. The layers are
 * held by reference, so they have to outlive the scenery.
 */
#include "screens/city/scenery.h"

#include <fmt/core.h>

#include <algorithm>

#include "base/hash.h"
#include "kit/gfx_materials.h"
#include "kit/sprites.h"
#include "screens/city/life.h"
#include "screens/city/pictures.h"
#include "screens/city/race_look.h"

using city::iso;

namespace {

constexpr Colour TIMBER = Colour::hex("8a6038"), GAP = Colour::hex("5a3b1c"), BEAM = Colour::hex("3e2810");

/// No two planks are of the same shade and grain.
void draw_plank(Item& item, const Rect& plank, std::uint64_t scatter) {
    // The shade takes one of six steps, from 0 to 0.175 darker. With a scatter of 29 it is 29 % 6
    // = 5 steps, the darkest.
    const Colour wood = TIMBER.darkened(0.035F * static_cast<float>(scatter % 6));
    item.draw_rect(plank, wood);
    item.draw_rect({plank.left, plank.top, plank.right, plank.top + 3}, wood.lightened(0.2F));
    for (const double share : {0.4, 0.68}) {
        const double y = math::lerp(plank.top, plank.bottom, share);
        // Each stroke of grain uses up three bits of the scatter, so the two start at different
        // places. A scatter of 29 gives 3 and then 0, that is starts at 0.23 and 0.08 of the
        // width. The latest start is 0.43, and with a length of 0.4 the stroke still ends on the
        // plank.
        const double from = math::lerp(plank.left, plank.right, 0.08 + 0.05 * ((scatter >>= 3) % 8));
        item.draw_rect(Rect::sized(from, y, 0.4 * plank.width(), 1.5), GAP.with_alpha(0.35F));
    }
    for (const double x : {plank.left + 13, plank.right - 13})
        item.draw_circle({x, plank.center().y}, 2, BEAM);
    // Planks touch each other, so this dark lower edge is what parts one from the next.
    item.draw_rect({plank.left, plank.bottom - 2.5, plank.right, plank.bottom}, GAP);
}

void draw_pile(Item& item, Vec2 foot) {
    constexpr double WIDE = 16, TALL = 24;
    const Rect post{foot.x - WIDE / 2, foot.y - TALL, foot.x + WIDE / 2, foot.y};
    item.draw_box(post, {.fill = TIMBER.darkened(0.3F),
                         .border = BEAM.darkened(0.3F),
                         .radius = Box::Corners(3),
                         .border_width = Sides(2)});
    item.draw_rect({post.left + 2, post.top + 2, post.right - 2, post.top + 9}, TIMBER.lightened(0.2F));
}

}  // namespace

// Members are built in the order in which the class declares them, whatever this list says, so the
// stacking of the layers is changed there.
CityLayers::CityLayers(Item& parent)
    : water(&parent), shadows(&parent), life(&parent), sorted(&parent), badges(&parent), effects(&parent) {
    sorted.set_sorted_by_y(true);
}

CityScenery::CityScenery(CityLayers& layers, const CityPlan& plan, Race race)
    : layers_(layers), race_(race), flag_colour_(city::look_of(race).flag) {
    // Like pictures follow each other, so that their shadows are drawn together.
    std::vector<CityPlan::Prop> props = plan.decor;
    props.insert(props.end(), plan.trees.begin(), plan.trees.end());
    // A stable sort keeps the plan's order among props of one picture. What covers what does not
    // suffer, because the sorted layer goes by y.
    std::ranges::stable_sort(props, {}, &CityPlan::Prop::picture);
    for (const CityPlan::Prop& prop : props) add(prop);
    for (const CityPlan::WallPiece& piece : plan.walls) add_wall(piece);
    for (const Vec2 at : plan.towers) add_flag(add_tower(sprites_, at));
    // On both sides of the wall's corner at (N, N), where the bridge arrives; these two get no
    // flag.
    for (const Vec2 at : {Vec2{city::N, city::N - 2.4}, Vec2{city::N - 2.4, city::N}})
        add_tower(gate_towers, at);
    dig_moat();
}

Texture CityScenery::of_race(const std::string& name) const {
    return city::picture(name + "_" + std::string(name_of(race_)));
}

void CityScenery::add(const CityPlan::Prop& prop) {
    const bool tall = prop.picture.starts_with("tree") || prop.picture == "bush";
    const Texture texture = city::picture(prop.picture);
    sprites_
        .emplace_back(layers_.sorted, Gfx::Sprite{texture,
                                                  CitySprite::frame_of(texture, 6, prop.mirrored),
                                                  iso(prop.at),
                                                  {prop.scale, prop.scale}})
        .cast_shadow(layers_.shadows, tall ? 0.8 : 0.6, 1.1);
}

void CityScenery::add_wall(const CityPlan::WallPiece& piece) {
    constexpr double WIDTH = 2 * 64 * 1.22, FOOT = 0.2, WALKWAY = 0.52;
    const Texture texture =
        city::picture(fmt::format("wall_{}_{}", name_of(race_), piece.along_y ? 'a' : 'b'));
    // Leaves before the division by the picture's width; this stretch then has neither wall nor
    // guard.
    if (!texture) return;
    // Brings a picture of whatever width to 156.16 in the world: one of 512 pixels gets a scale of
    // 0.305.
    const double scale = WIDTH / texture.width();
    CitySprite& wall = sprites_.emplace_back(
        layers_.sorted,
        Gfx::Sprite{
            texture, CitySprite::frame_of(texture, FOOT * texture.height()), iso(piece.at), {scale, scale}});
    wall.cast_shadow(layers_.shadows, 0.45, 1, piece.along_y ? city::ALONG_Y : city::ALONG_X);
    if (!piece.guard) return;
    // In the wall's own pixels, but as large as everybody else.
    const double size = city::PEOPLE * 1.05 / scale;
    // Heights count from the wall's foot, which lies 0.2 of the picture above its lower edge. The
    // guard's feet are 0.52 higher, so at 0.72 of the picture.
    Rect guard = Rect::sized(-size / 2, -WALKWAY * texture.height() - size, size, size);
    // A rectangle with its sides swapped draws mirrored, as in CitySprite::frame_of().
    if (piece.along_y) std::swap(guard.left, guard.right);
    wall.item.draw_texture_rect(UI::unit_tex(race_, *piece.guard), guard);
}

// The reference holds only until the next sprite joins the same vector, which may move its
// elements as it grows.
CitySprite& CityScenery::add_tower(std::vector<CitySprite>& to, Vec2 at) {
    const Texture texture = of_race("tower");
    const double scale = city::look_of(race_).tower_scale;
    CitySprite& tower = to.emplace_back(
        layers_.sorted, Gfx::Sprite{texture, CitySprite::frame_of(texture), iso(at), {scale, scale}});
    tower.cast_shadow(layers_.shadows, 0.6, 1.1, city::ON_CORNER);
    return tower;
}

/// In the tower's own pixels, on the tip of its roof.
void CityScenery::add_flag(CitySprite& tower) {
    if (!tower) return;
    // The frame's top edge is at 6 minus the height, so the pole starts 20 pixels below it. For a
    // picture 200 high the pole runs from -174 to -254.
    const Vec2 foot{0, 26.0 - tower.texture().height()}, top = foot - Vec2{0, 80};
    tower.item.draw_line(foot, top, Colour::hex("3a2a1a"), 5);
    Item& flag = others_.emplace_back(Gfx::flag(flag_colour_, 74, 44));
    flag.set_parent(&tower.item);
    flag.set_position(top + Vec2{2, 0});
}

void CityScenery::dig_moat() {
    Item& moat = others_.emplace_back(Gfx::water_strip(city::moat_line(), city::MOAT_W * 64 * 1.12, true));
    // The scale is set on a copy, so that other users of the water material keep theirs.
    Material water = Gfx::mat("water").copy();
    water.set("scale", 0.011);
    moat.set_material(water);
    moat.set_parent(&layers_.water);
    // Comes after all work on the moat: the bridge has to lie over the water, and adding to the
    // vector may end the reference above.
    city::draw_bridge(others_.emplace_back(&layers_.water));
}

std::array<Vec2, 5> city::moat_line() {
    // MOAT cells are added on both sides, hence twice; the first corner is repeated to close the
    // ring.
    const auto corners = diamond(CENTRE, N + 2 * MOAT);
    return {corners[0], corners[1], corners[2], corners[3], corners[0]};
}

void city::draw_bridge(Item& item) {
    constexpr double REACH = 0.95 * MOAT_W;  // from the middle of the moat to both ends
    // Both ends lie on the grid's diagonal, which runs straight down the screen, and n points
    // straight across it. The deck is therefore an upright rectangle with a - n and b + n as
    // opposite corners.
    constexpr Vec2 a{N + MOAT - REACH, N + MOAT - REACH}, b{N + MOAT + REACH, N + MOAT + REACH},
        n{0.75, -0.75};
    constexpr int PLANKS = 12, POSTS = 5;
    const Rect deck = Rect::around(iso(a - n), iso(b + n));
    item.draw_rect(deck.moved({14, 10}), {0, 0.05F, 0.1F, 0.35F});
    for (int i = 0; i < PLANKS; ++i) {
        const double high = deck.height() / PLANKS;
        // The hash of the plank's number stands in for chance, so the bridge looks the same
        // whenever it is drawn.
        draw_plank(item, Rect::sized(deck.left, deck.top + i * high, deck.width(), high), hash_of(i));
    }
    for (const double x : {deck.left, deck.right}) {
        item.draw_rect({x - 4, deck.top, x + 4, deck.bottom}, BEAM);
        item.draw_rect({x - 2, deck.top, x, deck.bottom}, BEAM.lightened(0.25F));
        for (int i = 0; i < POSTS; ++i)
            draw_pile(item, {x, math::lerp(deck.top, deck.bottom, static_cast<double>(i) / (POSTS - 1))});
    }
}
