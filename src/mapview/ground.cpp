#include "mapview/ground.h"

#include <algorithm>
#include <cmath>
#include <future>

#include "base/random.h"
#include "engine/pictures.h"
#include "kingdom/kingdom.h"
#include "kit/gfx.h"
#include "kit/sprites.h"
#include "mapview/beach.h"
#include "mapview/ridges.h"

namespace {

using beach::SAND;

constexpr Colour SEA{0.11F, 0.34F, 0.52F}, BARE_GROUND = Colour::hex("5c8a3c");
constexpr double NO_PATH_WITHIN = 4, PATHS_WITHIN = 16;
constexpr std::size_t MOST_PATHS = 5;
constexpr double BEACH = 24;  ///< cells that a piece is long

/// So much larger patches are drawn than painted, which makes them repeat seldom enough to go unseen.
constexpr double PATCH_SCALE = 11;

/// Meadows and dry places, laid over all grass.
Picture painted_patches() {
    constexpr Noise NOISE{.seed = 2897, .frequency = 0.0016 * PATCH_SCALE, .octaves = 4, .gain = 0.42};
    return pictures::noise(512, NOISE,
                           {{0, {0.05F, 0.22F, 0.06F, 0.36F}},
                            {0.32, {0.08F, 0.25F, 0.06F, 0.23F}},
                            {0.5, {0.4F, 0.45F, 0.1F, 0}},
                            {0.72, {0.98F, 0.86F, 0.25F, 0.24F}},
                            {1, {1, 0.86F, 0.40F, 0.40F}}});
}
/// Takes a moment, which no frame has to wait for.
std::future<Picture>& patches_to_come() {
    static std::future<Picture> painting = std::async(std::launch::async, &painted_patches);
    return painting;
}
const Texture& patches() {
    static const Texture& kept = *new Texture(patches_to_come().get());
    return kept;
}

Texture grass(Texture::When when = Texture::When::NOW) {
    return UI::tex("assets/sprites/bg/t_grass.jpg", when);
}
Texture bush_picture(Texture::When when = Texture::When::NOW) {
    return UI::tex("assets/sprites/city/bush.png", when);
}

/// From the home to a site, with a bend that is the site's own.
std::vector<Vec2> path(Vec2 home, Vec2 site) {
    Random random(hash_of(site.x, site.y));
    double bend = random.real(1.2, 2.6);
    if (random.real() >= 0.5) bend = -bend;
    const Vec2 aside = (site - home).normalised().normal();
    std::vector<Vec2> points;
    for (int i = 0; i <= 12; ++i) {
        const double k = i / 12.0;
        points.push_back(home.lerp(site, k) +
                         aside * (math::sin(k * math::PI) * bend + math::sin(9 * k + bend) * 0.15));
    }
    return points;
}

}  // namespace

MapGround::MapGround(const MapStage& stage)
    : land_(stage.land), item_(&stage.layers.ground), shore_(&stage.layers.soil) {
    for (Item* const part : {&item_, &shore_}) part->set_subtree_material(Gfx::mat("grade"));
    shore_.set_order(1);
    draw_land();
    if (!land_.is_big) work();
    draw_bushes();
}

void MapGround::read_ahead() {
    grass(Texture::When::LATER);
    bush_picture(Texture::When::LATER);
    patches_to_come();
}

void MapGround::update(const MapFrame& frame) {
    soil_.set_visible(!frame.paint);
    paths_.set_visible(!frame.paint);
    shore_.set_visible(!frame.paint && !(land_.is_big && frame.is_far()));
    thicket_.set_visible(!frame.paint && !frame.is_far());  // from there they would be dots
    if (std::exchange(world_, frame.world) != frame.world) draw_paths();
}

void MapGround::draw_land() {
    sea_.draw_rect(land_.area_with_sea(), SEA);
    sea_.draw_rect(land_.area().grown(0.7 * land_.tile), SAND);
    const Texture green = grass();
    if (!green) return soil_.draw_rect(land_.area(), BARE_GROUND);
    soil_.draw_texture_rect(green, land_.area(), true);
    soil_.draw_set_transform({}, 0, {PATCH_SCALE, PATCH_SCALE});
    soil_.draw_texture_rect(patches(), {0, 0, land_.size.x / PATCH_SCALE, land_.size.y / PATCH_SCALE}, true);
}

void MapGround::draw_beach(int side, double start) {
    constexpr double STEP = 0.4;
    constexpr Colour MOIST{0.16F, 0.26F, 0.08F, 0.34F};
    const double size = land_.kingdom.size();
    const auto at = [&](double along, double inside) {
        return beach::place(land_, side, along, inside) * land_.tile;
    };
    const auto breadth = [&](double along) { return beach::breadth(land_, side, along); };
    ridges::Triangles sand;
    const double end = std::min(start + BEACH, size);
    for (double from = start, a = breadth(from); from < end; from += STEP) {
        const double to = std::min(from + STEP, size), b = breadth(to);
        const auto band = [&](double near, double far, const Colour& first, const Colour& last) {
            sand.add_band(at(from, a + near), at(to, b + near), at(to, b + far), at(from, a + far), first,
                          last);
        };
        band(0, 0.9, MOIST, MOIST.with_alpha(0));
        band(-0.12, 0.1, SAND.lightened(0.16F), SAND.lightened(0.16F).with_alpha(0));
        sand.add_band(at(from, -0.1), at(to, -0.1), at(to, b - 0.12), at(from, a - 0.12), SAND,
                      SAND.lightened(0.16F));
        a = b;
    }
    beaches_.emplace_back(&shore_).draw_triangles(sand.points, sand.colours);
}

/// Only pieces in sight are drawn. A large kingdom has many, so that each frame makes one of them.
void MapGround::work() {
    const int on_each_side = static_cast<int>(std::ceil(land_.kingdom.size() / BEACH));
    if (!grass()) return;
    do {
        const int piece = static_cast<int>(beaches_.size());
        if (piece == 4 * on_each_side) return;
        draw_beach(piece / on_each_side, piece % on_each_side * BEACH);
    } while (!land_.is_big);
}

/// In fields, of which only those in sight are drawn.
void MapGround::draw_bushes() {
    constexpr int COUNT = 1400, FIELDS = 8;
    constexpr double SANDY = 3.5;  // cells from the sea
    constexpr Noise PUSH{.seed = 17, .frequency = 0.11};
    const Texture bush = bush_picture();
    if (!bush) return;
    const Rect green = Rect{0, 0, land_.size.x, land_.size.y}.grown(-SANDY * land_.tile);
    for (int i = 0; i < FIELDS * FIELDS; ++i) bushes_.emplace_back(&thicket_);
    Random random(land_.kingdom.seed() + 17);
    for (int i = 0; i < COUNT; ++i) {
        const double x = random.real(), y = random.real(), size = random.real(26, 46);
        // Pushed together here and apart there, as bushes grow
        const Vec2 even{x * land_.kingdom.size(), y * land_.kingdom.size()}, half{size / 2, 0.4 * size};
        const Vec2 pushed{PUSH.at(even.x, even.y), PUSH.at(even.y + 91, even.x)};
        const Vec2 at = (even + pushed * 7) * land_.tile;
        if (!green.contains(at)) continue;
        bushes_[static_cast<std::size_t>(y * FIELDS) * FIELDS + static_cast<std::size_t>(x * FIELDS)]
            .draw_texture_rect(bush, Rect::around(at - half, at + half), false, WHITE);
    }
}

/// The home, and then the nearest places worth a walk.
void MapGround::find_sites() {
    const Vec2 home = land_.game.home_pos();
    const auto before = [home](Vec2 a, Vec2 b) {
        return std::tuple(a.distance(home), a.x, a.y) < std::tuple(b.distance(home), b.x, b.y);
    };
    sites_.assign(1, home);
    land_.kingdom.objects.visit(Rect::around(home, home).grown(PATHS_WITHIN), [&](const MapObject& object) {
        const bool is_site = object.kind == ObjectKind::node || object.kind == ObjectKind::mana ||
                             object.kind == ObjectKind::ruins;
        const double distance = object.at().distance(home);
        if (is_site && distance > NO_PATH_WITHIN && distance < PATHS_WITHIN) sites_.push_back(object.at());
    });
    std::sort(sites_.begin() + 1, sites_.end(), before);
    sites_.resize(std::min(sites_.size(), MOST_PATHS + 1));
}

void MapGround::draw_paths() {
    find_sites();
    if (sites_ == led_to_) return;
    led_to_ = sites_;
    paths_.clear();
    for (std::size_t i = 1; i < led_to_.size(); ++i) {
        std::vector<Vec2> points = path(led_to_[0], led_to_[i]);
        for (Vec2& point : points) point = point * land_.tile;
        paths_.draw_polyline(points, {0.45F, 0.34F, 0.18F, 0.28F}, 13, true);
        paths_.draw_polyline(points, {0.72F, 0.6F, 0.38F, 0.45F}, 7, true);
    }
}
