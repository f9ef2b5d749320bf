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
    : land_(stage.land),
      paint_(paint),
      look_(stage.trials.ground),
      trees_(stage.trees),
      item_(&stage.layers.painted) {
    item_.set_visible(false);
    scenery_.set_filter(Item::Filter::MIPMAPS);
    far_view_.set_filter(Item::Filter::MIPMAPS);
    border_.set_material(Gfx::mat("grade"));
    draw_border();
}

/// The painted beach begins where the sand around the land ends: they have to pass into each other.
void MapPaintedGround::draw_border() {
    constexpr double WIDE = 1.3;  // cells
    ridges::Triangles sand;
    for (int side = 0; side < 4; ++side) {
        const auto at = [&](double along, double inside) {
            return beach::place(land_, side, along, inside) * land_.tile;
        };
        const double size = land_.kingdom.size();
        sand.add_band(at(0, 0), at(size, 0), at(size, WIDE), at(0, WIDE), beach::SAND,
                      beach::SAND.with_alpha(0));
    }
    border_.draw_triangles(sand.points, sand.colours);
}

void MapPaintedGround::update(const MapFrame& frame) {
    item_.set_visible(frame.paint);
    const bool is_new = std::exchange(set_, frame.paint) != frame.paint;
    if (std::exchange(version_, paint_.version()) != paint_.version() || is_new) begin();
    if (!frame.paint) return;
    const bool is_near = frame.zoom >= look_.fade.x;
    const bool has_ground = std::ranges::all_of(PICTURES, [&](const auto& one) {
        return one.second == PICTURES[4].second || paint_.picture(one.second);
    });
    ground_.set_visible(is_near && has_ground);
    scenery_.set_visible(is_near);
    far_view_.set_visible(frame.zoom < look_.fade.y || !has_ground);
    if (is_near && std::exchange(zoom_, frame.zoom) != frame.zoom) {
        material_.set("zoom", zoom_);
        close_look_.set("close",
                        (std::clamp(zoom_, CLOSE_FROM, CLOSE_TO) - CLOSE_FROM) / (CLOSE_TO - CLOSE_FROM));
        trees_.set_look(zoom_ > CLOSE_FROM ? close_look_ : Material());
    }
    if (is_near) show_tiles();
}

void MapPaintedGround::begin() {
    tiles_.clear();
    far_view_.clear();
    ground_.clear();
    if (!set_) return;
    far_view_.draw_texture_rect(paint_.picture("overview"), land_.area());
    material_ = Gfx::mat("painted_ground").copy();
    material_.set("cells", land_.kingdom.size());
    look_.give(material_, *set_);
    for (const auto& [parameter, name] : PICTURES) {
        const bool repeats =
            std::string_view(parameter) == "detail" || std::string_view(parameter) == "variation";
        material_.set(parameter, paint_.picture(name), repeats);
    }
    close_look_ = Gfx::mat("painted_scenery").copy();
    close_look_.set("detail", paint_.picture("splat_detail"));
    close_look_.set("cell", land_.tile);
    close_look_.set("side", PaintedLand::TILE_PIXELS + 2 * set_->rim);
    ground_.set_material(material_);
    ground_.draw_rect(land_.area(), WHITE);
    zoom_ = 0;
}

void MapPaintedGround::show_tiles() {
    const LandPaint::Window& window = paint_.window();
    std::erase_if(tiles_, [&](const auto& one) { return !window.has(one.first.first, one.first.second); });
    for (int y = window.top; y < window.bottom; ++y)
        for (int x = window.left; x < window.right; ++x) {
            const auto [found, is_new] = tiles_.try_emplace({x, y});
            Tile& tile = found->second;
            if (is_new) tile.item.set_parent(&scenery_);
            const bool is_there = static_cast<bool>(paint_.tile(x, y));
            if (is_new || is_there != tile.is_whole) {
                tile.is_whole = is_there;
                draw(tile, x, y);
            }
            tile.item.set_material(is_there ? trees_.look() : Material());
        }
}

void MapPaintedGround::draw(Tile& tile, int x, int y) {
    const double side = PaintedLand::TILE * land_.tile;
    const Rect area = Rect::sized(x * side, y * side, side, side);
    tile.item.clear();
    if (tile.is_whole) {
        const double over_the_next = set_->exact ? 0 : 2;  // map pixels
        const Texture picture = paint_.tile(x, y);
        return tile.item.draw_texture_part(picture, area.grown(over_the_next),
                                           Rect::around({}, picture.size()).grown(-set_->rim));
    }
    // What is bare shows the ground at once.
    const Texture far = paint_.picture("overview");
    if (!far || !set_->files.contains("t_" + std::to_string(x) + '_' + std::to_string(y) + ".ctex")) return;
    const double scale = far.width() / land_.size.x;
    tile.item.draw_texture_part(
        far, area, {area.left * scale, area.top * scale, area.right * scale, area.bottom * scale});
}
