#include "mapview/kingdom_view.h"

#include "base/random.h"
#include "kit/gfx_textures.h"
#include "mapview/bridges.h"
#include "mapview/lines.h"
#include "mapview/props.h"
#include "mapview/ridges.h"

namespace {

/// By how much the lines of a big kingdom are broader.
double breadth(const MapLand& land) { return land.is_big ? land.kingdom.size() / 240.0 : 1; }
/// Cells between the points of its lines; 0 for all that there are.
double line_step(const MapLand& land) { return land.is_big ? 1.5 * breadth(land) : 0; }

struct Palette {
    Colour tree, tree_light, rock, rock_light, cap;
};
constexpr Palette PEACE{{0.11F, 0.3F, 0.1F},
                        {0.25F, 0.45F, 0.18F, 0.8F},
                        {0.36F, 0.33F, 0.3F},
                        {0.5F, 0.47F, 0.42F},
                        {0.95F, 0.96F, 1}},
    WAR{{0.2F, 0.18F, 0.12F},
        {0.3F, 0.26F, 0.2F, 0.8F},
        {0.25F, 0.2F, 0.18F},
        {0.36F, 0.28F, 0.22F},
        {0.95F, 0.45F, 0.15F}};

/// A few groups of tree tops, from which all woods are made.
class Copses {
  public:
    explicit Copses(const Palette& colours) {
        for (int i = 0; i < COUNT; ++i) pictures_.emplace_back(painted(colours, i));
    }

    /// `half` is half as wide as the wood.
    void draw(Item& item, Vec2 at, double half, std::uint32_t chance) const {
        const Rect area = Rect::around(at, at).grown(half);
        const bool mirrored = chance / COUNT % 2 == 1;
        item.draw_texture_rect(pictures_[chance % COUNT],
                               mirrored ? Rect{area.right, area.top, area.left, area.bottom} : area);
    }

  private:
    static constexpr int COUNT = 8, SIDE = 96;

    static void blend_disc(Picture& picture, Vec2 centre, double radius, const Colour& colour) {
        const auto place = [](double at) { return std::clamp(static_cast<int>(at), 0, SIDE); };
        const Vec2 from = centre - Vec2{radius + 1, radius + 1}, to = centre + Vec2{radius + 2, radius + 2};
        for (int y = place(from.y); y < place(to.y); ++y)
            for (int x = place(from.x); x < place(to.x); ++x) {
                const double depth = math::clamp(radius - centre.distance({x + 0.5, y + 0.5}) + 0.5, 0, 1);
                if (depth > 0)
                    picture.at(x, y) = colour.faded(static_cast<float>(depth)).pixel().over(picture.at(x, y));
            }
    }

    static Picture painted(const Palette& colours, int number) {
        Random random(number);
        struct Crown {
            Vec2 at;
            double radius;
        };
        std::vector<Crown> crowns;
        for (int i = 0; i < 13; ++i) {
            const double x = random.real(-1, 1), y = random.real(-0.7, 0.7), radius = random.real(0.13, 0.2);
            crowns.push_back({Vec2{x, y} * (0.36 * SIDE) + Vec2{0.5, 0.5} * SIDE, radius * SIDE * 0.66});
        }
        std::ranges::sort(crowns, {}, [](const Crown& crown) { return crown.at.y; });
        Picture picture(SIDE, SIDE);
        for (const auto& [at, r] : crowns)
            blend_disc(picture, at + Vec2{0.25, 0.35} * r, r, BLACK.with_alpha(0.25F));
        for (const auto& [at, r] : crowns) {
            blend_disc(picture, at, r, colours.tree);
            blend_disc(picture, at - Vec2{0.3, 0.3} * r, 0.45 * r, colours.tree_light);
        }
        return picture;
    }

    std::vector<Texture> pictures_;
};

/// A mountain with a lit flank and a cap.
void add_peak(ridges::Triangles& to, Vec2 foot, double h, const Palette& colours) {
    const double w = 0.9 * h;
    const Vec2 top = foot - Vec2{0, h}, left = foot - Vec2{w, 0}, right = foot + Vec2{w, 0};
    to.add(left, top, right, colours.rock);
    to.add(top, right, foot + Vec2{0.1 * w, 0}, colours.rock_light);
    const Vec2 middle = top + Vec2{0, 0.224 * h};
    to.add(top, top + Vec2{-0.32 * w, 0.32 * h}, middle, colours.cap);
    to.add(top, middle, top + Vec2{0.32 * w, 0.32 * h}, colours.cap);
}

}  // namespace

MapKingdomView::MapKingdomView(const MapStage& stage) : stage_(stage), item_(&stage.layers.kingdom) {
    draw_land();
}

void MapKingdomView::update(const MapFrame& frame) {
    item_.set_visible(frame.is_far());
    if (!frame.is_far()) {
        has_wall_ = false;  // it gives way to objects, which come and go
        return;
    }
    const MapLand& land = stage_.land;
    const bool was_painted = std::exchange(is_painted_, frame.paint != nullptr);
    if (is_painted_ != was_painted || forest_ != land.kingdom.forest_version()) draw_land();
    if (is_painted_ && frame.has_pictures && !std::exchange(has_wall_, true)) draw_wall();
    if (std::exchange(world_, frame.world) == frame.world) return;
    std::vector<GateLook> now;
    for (const WaterLine& line : land.kingdom.terrain().lines())
        for (const Bridge& bridge : line.bridges)
            if (bridge.kind) now.push_back(gate_look(land.game, bridge, stage_.objects.find(bridge.id)));
    if (now == gates_) return;
    gates_ = std::move(now);
    draw_gates();
}

void MapKingdomView::draw_land() {
    forest_ = stage_.land.kingdom.forest_version();
    for (Item* const part : {&veils_, &mountains_, &waters_}) part->clear();
    has_wall_ = false;
    if (!is_painted_) {
        if (!stage_.land.is_big) draw_scenery();
        if (stage_.land.is_ring) draw_rings();
    }
    draw_lines();
}

/// The two inner ones lie in a shade of their own.
void MapKingdomView::draw_rings() {
    constexpr Colour COLOURS[] = {{0.25F, 0.3F, 0.45F, 0.12F}, {0.12F, 0.1F, 0.1F, 0.35F}};
    const auto ridges = stage_.land.kingdom.terrain().ridges();
    for (std::size_t i = 0; i < std::min(ridges.size(), std::size(COLOURS)); ++i) {
        std::vector<Vec2> points = lines::thin(ridges[i].points, line_step(stage_.land));
        points.pop_back();
        for (Vec2& p : points) p = p * stage_.land.tile;
        veils_.draw_colored_polygon(points, COLOURS[i]);
    }
    ridges::Triangles massif;
    ridges::add_massif(stage_.land, breadth(stage_.land), massif);
    mountains_.draw_triangles(massif.points, massif.colours);
}

/// The throne's wall, as it looks from near.
void MapKingdomView::draw_wall() {
    const double side = stage_.land.kingdom.size();
    std::vector<Standing> wall;
    ridges::add_mountains(stage_.land, ridges::Part::wall, {0, 0, side, side}, wall);
    mountains_.clear();
    standing::draw_shadows(mountains_, wall);
    standing::draw_pictures(mountains_, wall);
}

void MapKingdomView::draw_scenery() {
    const MapLand& land = stage_.land;
    const Palette& colours = land.is_war ? WAR : PEACE;
    const Copses copses(colours);
    ridges::Triangles peaks;
    std::vector<Decor> scenery = scenery_of(land);
    std::ranges::stable_sort(scenery, {}, [](const Decor& piece) { return piece.at.y; });
    for (const Decor& piece : scenery) {
        const Vec2 at = piece.at * land.tile;
        const double half = land.tile * (piece.mountain ? 2.8 : 2.4) * piece.scale;
        veils_.draw_texture_rect(
            Gfx::soft(), Rect::around(at, at).grown(half), false,
            piece.mountain ? Colour{0.42F, 0.38F, 0.32F, 0.55F} : Colour{0.05F, 0.2F, 0.06F, 0.55F});
        Random random(hash_of(static_cast<int>(piece.at.x), static_cast<int>(piece.at.y)));
        if (!piece.mountain) {
            copses.draw(mountains_, at, 1.1 * half, random.bits());
            continue;
        }
        for (int i = 0; i < static_cast<int>(4 * piece.scale) + 2; ++i) {
            const double x = random.real(-1, 1), y = random.real(-0.5, 0.5), h = random.real(1.8, 2.8);
            add_peak(peaks, at + Vec2{x, y} * (0.7 * half), h * land.tile, colours);
        }
    }
    if (!land.is_ring)
        for (const WaterLine& ridge : land.kingdom.terrain().ridges())
            for (std::size_t i = 0; i + (ridge.closed ? 1 : 0) < ridge.points.size(); i += 2) {
                const Vec2 p = ridge.points[i];
                const auto is_open = [p](Vec2 at, double reach) { return at.distance(p) < reach; };
                if (std::ranges::any_of(ridge.bridges, [&](const Bridge& b) { return is_open(b.p, 2.5); }) ||
                    std::ranges::any_of(ridge.gaps, [&](Vec2 gap) { return is_open(gap, 2.6); }))
                    continue;
                add_peak(peaks, p * land.tile, land.tile * (2.2 + 0.5 * static_cast<double>(i % 3)), colours);
            }
    mountains_.draw_triangles(peaks.points, peaks.colours);
}

void MapKingdomView::draw_lines() {
    const MapLand& land = stage_.land;
    const double broad = breadth(land), tile = land.tile, step = line_step(land);
    waters_.set_clip(land.area().grown(1.7 * tile));  // the sea begins there
    const auto stroke = [&](const WaterLine& line, std::string_view colour, double width) {
        waters_.draw_polyline(lines::band(line, step, tile), Colour::hex(colour), width * tile * broad, true);
    };
    if (!is_painted_) {
        // All banks first: rivers flow into each other.
        for (const WaterLine& river : land.kingdom.terrain().rivers()) stroke(river, "2a6a8e", 3.6);
        for (const WaterLine& river : land.kingdom.terrain().rivers()) stroke(river, "4f9cc6", 2.6);
    }
    for (const WaterLine& river : land.kingdom.terrain().rivers()) {
        for (const Bridge& bridge : river.bridges)
            if (land.is_big)
                waters_.draw_line(bridge.a * tile, bridge.b * tile, Colour::hex("b08850"),
                                  1.2 * tile * broad);
            else
                draw_bridge(waters_, bridge, tile);
    }
    for (const WaterLine& ridge : land.kingdom.terrain().ridges()) {
        if (!land.is_ring) {
            stroke(ridge, "5d564c", 2.2);
            stroke(ridge, "8a8274", 1.2);
        }
        for (const Bridge& bridge : ridge.bridges) {
            waters_.draw_line(bridge.a * tile, bridge.b * tile,
                              {0.55F, 0.42F, 0.25F, land.is_big ? 0.8F : 0.7F}, 1.1 * tile * broad);
            if (!land.is_ring) waters_.draw_circle(bridge.p * tile, 1.3 * tile, Colour::hex("b08850"));
        }
    }
}

void MapKingdomView::draw_gates() {
    const double tile = stage_.land.tile, broad = breadth(stage_.land);
    signs_.clear();
    for (const GateLook& gate : gates_) {
        const Vec2 at = gate.p * tile;
        draw_gate_icon(signs_, at, 2.5 * tile * broad, gate.kind);
        if (stage_.land.is_big) continue;
        draw_gate_level(signs_, at + Vec2{0, 3.1 * tile}, gate, 2 * tile);
        if (gate.is_held()) draw_gate_tag(signs_, at + Vec2{0, 5.7 * tile}, gate, 2 * tile);
    }
}
