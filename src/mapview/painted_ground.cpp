#include "mapview/painted_ground.h"

#include "kit/gfx_materials.h"
#include "mapview/beach.h"
#include "mapview/ridges.h"

namespace {

/// Between these two scenery is seen closer and closer than it was painted.
constexpr double CLOSE_FROM = 0.7, CLOSE_TO = 1.2;

constexpr std::pair<const char*, const char*> PICTURES[] = {{"macro", "splat_macro"},
                                                            {"weights", "splat_weights"},
                                                            {"detail", "splat_detail"},
                                                            {"variation", "splat_var"},
                                                            {"dirt", "splat_dirt"}};

}  // namespace

MapPaintedGround::MapPaintedGround(const MapStage& stage, const LandPaint& paint)
    : land(stage.land),
      paint(paint),
      look(stage.trials.ground),
      trees(stage.trees),
      item(&stage.layers.painted) {
    item.set_visible(false);
    scenery.set_filter(Item::Filter::MIPMAPS);
    far_view.set_filter(Item::Filter::MIPMAPS);
    border.set_material(Gfx::mat("grade"));
    draw_border();
}

/// The painted beach begins where the sand around the land ends: they have to pass into each other.
void MapPaintedGround::draw_border() {
    constexpr double WIDE = 1.3;  // cells
    ridges::Triangles sand;
    for (int side = 0; side < 4; ++side) {
        const auto at = [&](double along, double inside) {
            return beach::place(land, side, along, inside) * land.tile;
        };
        const double size = land.kingdom.size();
        sand.add_band(at(0, 0), at(size, 0), at(size, WIDE), at(0, WIDE), beach::SAND,
                      beach::SAND.with_alpha(0));
    }
    border.draw_triangles(sand.points, sand.colours);
}

void MapPaintedGround::update(const MapFrame& frame) {
    item.set_visible(frame.paint);
    const bool is_new = std::exchange(set, frame.paint) != frame.paint;
    if (std::exchange(version, paint.version()) != paint.version() || is_new) begin();
    if (!frame.paint) return;
    const bool is_near = frame.zoom >= look.fade.x;
    const bool has_ground = std::ranges::all_of(PICTURES, [&](const auto& one) {
        return one.second == PICTURES[4].second || paint.picture(one.second);
    });
    ground.set_visible(is_near && has_ground);
    scenery.set_visible(is_near);
    far_view.set_visible(frame.zoom < look.fade.y || !has_ground);
    if (is_near && std::exchange(zoom, frame.zoom) != frame.zoom) {
        material.set("zoom", zoom);
        close_look.set("close",
                       (std::clamp(zoom, CLOSE_FROM, CLOSE_TO) - CLOSE_FROM) / (CLOSE_TO - CLOSE_FROM));
        trees.set_look(zoom > CLOSE_FROM ? close_look : Material());
    }
    if (is_near) show_tiles();
}

void MapPaintedGround::begin() {
    tiles.clear();
    far_view.clear();
    ground.clear();
    if (!set) return;
    far_view.draw_texture_rect(paint.picture("overview"), land.area());
    material = Gfx::mat("painted_ground").copy();
    material.set("cells", land.kingdom.size());
    look.give(material, *set);
    for (const auto& [parameter, name] : PICTURES) {
        const bool repeats =
            std::string_view(parameter) == "detail" || std::string_view(parameter) == "variation";
        material.set(parameter, paint.picture(name), repeats);
    }
    close_look = Gfx::mat("painted_scenery").copy();
    close_look.set("detail", paint.picture("splat_detail"));
    close_look.set("cell", land.tile);
    close_look.set("side", PaintedLand::TILE_PIXELS + 2 * set->rim);
    ground.set_material(material);
    ground.draw_rect(land.area(), WHITE);
    zoom = 0;
}

void MapPaintedGround::show_tiles() {
    const LandPaint::Window& window = paint.window();
    std::erase_if(tiles, [&](const auto& one) { return !window.has(one.first.first, one.first.second); });
    for (int y = window.top; y < window.bottom; ++y)
        for (int x = window.left; x < window.right; ++x) {
            const auto [found, is_new] = tiles.try_emplace({x, y});
            Tile& tile = found->second;
            if (is_new) tile.item.set_parent(&scenery);
            const bool is_there = static_cast<bool>(paint.tile(x, y));
            if (is_new || is_there != tile.is_whole) {
                tile.is_whole = is_there;
                draw(tile, x, y);
            }
            tile.item.set_material(is_there ? trees.look() : Material());
        }
}

void MapPaintedGround::draw(Tile& tile, int x, int y) {
    const double side = PaintedLand::TILE * land.tile;
    const Rect area = Rect::sized(x * side, y * side, side, side);
    tile.item.clear();
    if (tile.is_whole) {
        const double over_the_next = set->exact ? 0 : 2;  // map pixels
        const Texture picture = paint.tile(x, y);
        return tile.item.draw_texture_part(picture, area.grown(over_the_next),
                                           Rect::around({}, picture.size()).grown(-set->rim));
    }
    // What is bare shows the ground at once.
    const Texture far = paint.picture("overview");
    if (!far || !set->files.contains("t_" + std::to_string(x) + '_' + std::to_string(y) + ".ctex")) return;
    const double scale = far.width() / land.size.x;
    tile.item.draw_texture_part(
        far, area, {area.left * scale, area.top * scale, area.right * scale, area.bottom * scale});
}
