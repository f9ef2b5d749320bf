#include "screens/kingdom/minimap.h"

#include "engine/frames.h"
#include "kit/palette.h"
#include "mapview/lines.h"

namespace {

constexpr double LOOKS_EVERY = 1;  // seconds
constexpr Rect SQUARE = Rect::sized(Minimap::PAD, Minimap::PAD, Minimap::SIDE, Minimap::SIDE);

}  // namespace

Minimap::Minimap(MapView& map, Callback<bool()> on_map)
    : map_(map), on_map_(std::move(on_map)), land_(add<Control>()), view_(add<Control>()) {
    set_name("minimap");
    set_min_size({SIDE + 2 * PAD, SIDE + 2 * PAD});
    set_input(Input::TAKE);
    for (Control* const layer : {&land_, &view_}) layer->place(FULL);
    land_.set_drawing([this](Item& item, Vec2) { draw_land(item); });
    view_.set_drawing([this](Item& item, Vec2) { draw_view(item); });
    hear(map.view_changed, [this] { view_.redraw(); });
    set_visible(false);
    hear(frames::passed(), [this](double) { update(); });
}

void Minimap::update() {
    const MapLand* const shown = map_.shown_land();
    const bool wanted = on_map_() && shown && shown->is_big && map_.zoom_level() < 2;
    if (wanted != visible()) set_visible(wanted);
    if (!wanted) return;
    const bool has_new_land = kingdom_ != &shown->kingdom || has_tints_ != bool(map_.land_tints());
    if (has_new_land || frames::now() >= next_look_) {
        next_look_ = frames::now() + LOOKS_EVERY;
        const std::vector<Ally> before = std::exchange(allies_, {});
        find_allies();
        if (has_new_land || before != allies_) land_.redraw();
        kingdom_ = &shown->kingdom;
        has_tints_ = bool(map_.land_tints());
    }
    if (std::exchange(home_, shown->game.home_pos()) != shown->game.home_pos()) view_.redraw();
}

void Minimap::find_allies() {
    constexpr double CITY = 3, FLAG = 2.5;
    const GameState& game = map_.shown_land()->game;
    if (game.alliance.empty()) return;
    for (const ObjectKind kind : {ObjectKind::player, ObjectKind::flag, ObjectKind::afort})
        for (const MapObject* const object : game.kingdom->objects.of(kind))
            if (object->alliance == game.alliance && object->uid != game.uid)
                allies_.push_back({to_mini(object->at()), kind == ObjectKind::player ? CITY : FLAG});
}

Vec2 Minimap::to_mini(Vec2 cell) const {
    return Vec2{PAD, PAD} + cell * (SIDE / map_.shown_land()->kingdom.size());
}

void Minimap::draw_land(Item& item) const {
    const MapLand* const shown = map_.shown_land();
    if (!shown) return;
    Box panel;
    panel.fill = {0.04F, 0.08F, 0.17F, 0.92F};
    panel.border = UI::EDGE;
    panel.border_width = Sides(2);
    panel.radius = Box::Corners(10);
    item.draw_box({0, 0, SIDE + 2 * PAD, SIDE + 2 * PAD}, panel);
    item.draw_rect(SQUARE, Colour::hex("6f8f4f"));
    item.draw_texture_rect(map_.land_tints(), SQUARE);
    const double cells = shown->kingdom.size() / SIDE;
    const auto draw_lines = [&](std::span<const WaterLine> all, std::string_view colour, double width) {
        for (const WaterLine& line : all) {
            std::vector<Vec2> points = lines::band(line, 2 * cells, 1 / cells);
            for (Vec2& p : points) p += Vec2{PAD, PAD};
            if (points.size() >= 2) item.draw_polyline(points, Colour::hex(colour), width, true);
        }
    };
    draw_lines(shown->kingdom.terrain().ridges(), "8a8274", 3);
    draw_lines(shown->kingdom.terrain().rivers(), "4f9cc6", 2.5);
    const Vec2 middle = SQUARE.center();
    item.draw_circle(middle, 5, Colour::hex("f2c94c"));
    item.draw_ring(middle, 5, {0.2F, 0.12F, 0.02F}, 1.5);
    for (const Ally& ally : allies_) item.draw_circle(ally.at, ally.radius, Colour::hex("5bb0ff"));
}

void Minimap::draw_view(Item& item) const {
    constexpr double LEAST = 6;
    const MapLand* const shown = map_.shown_land();
    if (!shown) return;
    const Rect cells = map_.seen_cells();
    Rect seen = Rect::around(to_mini({cells.left, cells.top}), to_mini({cells.right, cells.bottom}));
    const Vec2 middle = seen.center();
    const Vec2 half{std::max(seen.width(), LEAST) / 2, std::max(seen.height(), LEAST) / 2};
    const Rect square = SQUARE.grown(1);
    seen = {std::max(middle.x - half.x, square.left), std::max(middle.y - half.y, square.top),
            std::min(middle.x + half.x, square.right), std::min(middle.y + half.y, square.bottom)};
    item.draw_rect(seen, WHITE.with_alpha(0.12F));
    item.draw_rect_outline(seen, {1, 0.97F, 0.85F}, 2);
    const Vec2 home_at = to_mini(shown->game.home_pos());
    item.draw_circle(home_at, 5.5, {0.1F, 0.06F, 0.02F});
    item.draw_circle(home_at, 4, WHITE);
}

bool Minimap::handle(const InputEvent& event) {
    const bool leads = event.kind == InputEvent::Kind::PRESS || event.kind == InputEvent::Kind::MOVE;
    if (!leads || !map_.shown_land()) return true;
    const Vec2 share = (to_local(event.position) - Vec2{PAD, PAD}) / SIDE;
    map_.look_at_cell(Vec2{math::clamp(share.x, 0, 1), math::clamp(share.y, 0, 1)} *
                      map_.shown_land()->kingdom.size());
    return true;
}
