#include "mapview/gates.h"

#include "base/format.h"
#include "base/hash.h"
#include "game/city/sight.h"
#include "kingdom/gate_views.h"
#include "kingdom/gates.h"
#include "kit/gfx_textures.h"
#include "kit/sprites.h"
#include "mapview/colours.h"
#include "mapview/labels.h"
#include "mapview/painted_gate.h"
#include "mapview/pictures.h"
#include "mapview/seats.h"
#include "mapview/soil_kind.h"
#include "mapview/standing.h"
#include "mapview/towers.h"

namespace {

constexpr double BESIDE_SCREEN = 400;  ///< map pixels, within which a gate reaches into sight
constexpr Colour POLE = Colour::hex("3b2812"), DARK{0.1F, 0.07F, 0.04F};

std::string_view picture_name(GateKind kind) {
    switch (kind) {
        case GateKind::bridge2:
            return "bridge_tower";
        case GateKind::throne:
            return "gate_throne";
        default:
            return "gate_pass";
    }
}

Colour flag_colour(const GateLook& gate) {
    if (gate.is_held()) return gate.colour;
    return Colour::hex(gate.kind == GateKind::pass1     ? "d9b44a"
                       : gate.kind == GateKind::bridge2 ? "4f86c6"
                                                        : "c0201a");
}

void draw_cloth(Item& item, std::span<const Vec2> points, const Colour& colour, double outline) {
    item.draw_colored_polygon(points, colour);
    std::vector<Vec2> closed(points.begin(), points.end());
    closed.push_back(points.front());
    item.draw_polyline(closed, colour.darkened(0.45F), outline);
}

/// A swallow-tailed flag that belongs to the picture of a tower.
void draw_tower_flag(Item& item, const Rect& tower, const Colour& colour) {
    std::vector<Vec2> points{{0.48, 0.01}, {0.97, 0.08}, {0.84, 0.13}, {0.97, 0.20}, {0.48, 0.18}};
    for (Vec2& p : points) p = {tower.left + p.x * tower.width(), tower.top + p.y * tower.height()};
    draw_cloth(item, points, colour, std::max(1.0, 0.012 * tower.width()));
}

/// One on a pole above the wall.
void draw_wall_flag(Item& item, const Rect& gate, const Colour& colour) {
    const Vec2 foot{gate.center().x, gate.top + 0.22 * gate.height()};
    const double s = 0.11 * gate.width();
    const Vec2 top = foot - Vec2{0, 1.6 * s};
    item.draw_line(foot, top, POLE, std::max(1.5, 0.07 * s));
    const Vec2 points[] = {top, top + Vec2{s, 0.15 * s}, top + Vec2{0.75 * s, 0.4 * s},
                           top + Vec2{s, 0.65 * s}, top + Vec2{0, 0.7 * s}};
    draw_cloth(item, points, colour, std::max(1.0, 0.012 * gate.width()));
}

/// What seats a tower in painted ground.
void draw_tower_pad(Item& item, const MapLand& land, Vec2 foot, double width) {
    constexpr Colour PAVING{0.5F, 0.46F, 0.4F}, EDGE{0.3F, 0.27F, 0.23F};
    const double tile = land.tile;
    const Vec2 middle = foot * tile - Vec2{0, 0.3 * tile}, half = Vec2{0.85, 0.36} * width;
    item.draw_texture_rect(Gfx::soft(),
                           Rect::around(middle - half, middle + half).moved(Vec2{0.3, 0.15} * tile), false,
                           BLACK.with_alpha(0.5F));
    for (const auto& [down, colour] : {std::pair{0.12 * tile, EDGE}, std::pair{0.0, PAVING}}) {
        item.draw_set_transform(middle + Vec2{0, down}, 0, {1, 0.5});
        item.draw_circle({}, 0.56 * width, colour);
    }
    item.draw_set_transform({});
    draw_stones(item, middle + Vec2{0, 0.06 * tile}, Vec2{0.58, 0.3} * width, 12, hash_of(foot.x), tile);
    draw_tufts(item, middle + Vec2{0, 0.14 * tile}, Vec2{0.62, 0.32} * width, 9, hash_of(foot.y),
               soil_at(land.kingdom.terrain(), foot) != SoilKind::grass, tile);
}

/// The one of a bridge that stands there; nothing without a picture.
void draw_bridge_tower(Item& item, const GateLook& gate, Vec2 foot, double tile,
                       const MapLand* painted = nullptr) {
    constexpr double HEIGHT = 3.9;
    const Texture picture = map_picture(picture_name(gate.kind));
    if (!picture) return;
    const Standing tower = standing::upright(picture, foot * tile, HEIGHT * tile, 0.3F);
    if (painted)
        draw_tower_pad(item, *painted, foot, tower.frame.width());
    else
        standing::draw_shadows(item, {&tower, 1});
    const Rect area = tower.frame.moved(tower.foot);
    item.draw_texture_rect(picture, area);
    if (gate.is_held()) draw_tower_flag(item, area, gate.colour);
}

void draw_bridge_towers(Item& item, const GateLook& gate, double tile) {
    if (map_picture(picture_name(gate.kind))) {
        for (const Vec2 foot : GateViews::bridge_towers(gate.a, gate.b))
            draw_bridge_tower(item, gate, foot, tile);
        return;
    }
    const Vec2 along = (gate.b - gate.a).normalised(), across = along.normal();
    std::array<Vec2, 2> feet{gate.a - along * (1.04 + 0.6) + across * 1.27,
                             gate.b + along * (1.04 + 0.6) - across * 1.27};
    if (feet[0].y > feet[1].y) std::swap(feet[0], feet[1]);
    Masonry masonry(tile);
    for (const Vec2 foot : feet)
        masonry.tower(foot * tile, along, 0.6 * tile, 2.3 * tile, {0.62F, 0.6F, 0.56F}, flag_colour(gate),
                      foot.x > gate.p.x - 0.001 ? 1 : -1);
    masonry.draw(item);
}

/// A gate without a picture. It always faces the viewer: its wall leans by 25 degrees at most.
void build_gate(Masonry& masonry, const GateLook& gate, double tile) {
    constexpr double STEEPEST = math::to_radians(25);
    Vec2 along = (gate.b - gate.a).normalised().normal();
    if (along.x < 0) along = -along;
    along = Vec2::at_angle(math::clamp(along.angle(), -STEEPEST, STEEPEST));

    const bool is_throne = gate.kind == GateKind::throne;
    const Colour stone = is_throne ? Colour{0.24F, 0.21F, 0.22F} : Colour{0.62F, 0.58F, 0.5F};
    const std::optional<Colour> banners = is_throne ? std::optional(Colour::hex("a0140e")) : std::nullopt;
    const Vec2 p = gate.p * tile;
    const auto at = [&](double cells) { return p + along * (cells * tile); };
    struct Part {
        double y;
        std::function<void()> build;
    };
    std::vector<Part> parts;
    for (const int side : {-1, 1}) {
        const Vec2 foot = at(1.35 * side);
        parts.push_back({foot.y + 1, [&masonry, &gate, foot, along, tile, stone, is_throne, p] {
                             masonry.tower(foot, along, 0.75 * tile, (is_throne ? 3.2 : 2.9) * tile, stone,
                                           flag_colour(gate), foot.x > p.x - 0.001 ? 1 : -1);
                         }});
        const Vec2 from = at(side * 1.85), to = at(side * 3.8);
        parts.push_back({at(2.6 * side).y - 1, [&masonry, from, to, tile, stone, banners, side] {
                             masonry.wall({side < 0 ? to : from, side < 0 ? from : to, 0.4 * tile, 1.6 * tile,
                                           stone, false, banners});
                         }});
    }
    parts.push_back({p.y, [&] {
                         masonry.wall({at(-0.85), at(0.85), 0.48 * tile, 2 * tile, stone, true, banners});
                     }});
    std::ranges::stable_sort(parts, {}, &Part::y);
    for (const Part& part : parts) part.build();
}

struct Plate {
    double pad, height, baseline;
    Colour back, letters;
};

void draw_plate(Item& item, Vec2 at, std::string_view text, double size, const Plate& plate) {
    const double width = UI::font_body.width(text, size);
    const Vec2 corner{at.x - width / 2 - plate.pad * size, at.y};
    item.draw_rect(Rect::sized(corner.x, corner.y, width + 2 * plate.pad * size, plate.height * size),
                   plate.back);
    item.draw_string(UI::font_body, {at.x - width / 2, at.y + plate.baseline * size}, text, Item::Align::LEFT,
                     -1, size, plate.letters);
}

}  // namespace

Colour gate_colour(GateKind kind) {
    return Colour::hex(kind == GateKind::pass1 ? "c9a24a" : kind == GateKind::bridge2 ? "4f86c6" : "b0403a");
}

std::string_view gate_name(GateKind kind) {
    switch (kind) {
        case GateKind::pass1:
            return "Врата Предела";
        case GateKind::bridge2:
            return "Мост-застава";
        default:
            return "Врата Трона";
    }
}

GateLook gate_look(const GameState& game, const Bridge& bridge, const MapObject* gate) {
    GateLook look{.kind = *bridge.kind,
                  .p = bridge.p,
                  .a = bridge.a,
                  .b = bridge.b,
                  .level = gates::cfg(*bridge.kind).garrison.level};
    if (gate) {
        look.level = gate->level;
        look.alliance = gate->alliance;
        if (look.is_held()) {
            look.tag = gate->tag;
            look.colour = alliance_colour(gate->alliance, game.alliance);
        }
    }
    return look;
}

void draw_gate(Item& item, const GateLook& gate, double tile) {
    if (gate.kind == GateKind::bridge2) return draw_bridge_towers(item, gate, tile);
    Masonry masonry(tile);
    masonry.shade((gate.p + Vec2{0.3, 0.25}) * tile, Vec2{3.6, 0.35 * 3.6} * tile);
    const Texture picture = map_picture(picture_name(gate.kind));
    if (!picture) {
        build_gate(masonry, gate, tile);
        return masonry.draw(item);
    }
    masonry.draw(item);
    const double width = (gate.kind == GateKind::throne ? 8.0 : 8.4) * tile;
    const double height = width * picture.height() / picture.width(), bottom = (gate.p.y + 0.9) * tile;
    const Rect area = Rect::sized(gate.p.x * tile - width / 2, bottom - height, width, height);
    item.draw_texture_rect(picture, area);
    if (gate.is_held()) draw_wall_flag(item, area, gate.colour);
}

void draw_gate_flag(Item& item, const GateLook& gate, double tile, std::optional<Vec2> wall_top) {
    constexpr double ABOVE_DOOR = 2.6;
    const Vec2 size = (wall_top ? 0.5 : 1) * Vec2{9.1, 6};
    const Vec2 corner = wall_top.value_or(gate.p - Vec2{0, ABOVE_DOOR}) - Vec2{size.x / 2, 0.22 * size.y};
    draw_wall_flag(item, Rect::sized(corner.x * tile, corner.y * tile, size.x * tile, size.y * tile),
                   gate.colour);
}

void draw_gate_icon(Item& item, Vec2 at, double radius, GateKind kind) {
    constexpr Colour WALLS = Colour::hex("efe3c4");
    const double w = 0.42 * radius, h = 0.8 * radius;
    item.draw_circle(at, 1.18 * radius, DARK.with_alpha(0.85F));
    item.draw_circle(at, radius, gate_colour(kind));
    for (const double left : {-0.55 * w - w, 0.55 * w})
        item.draw_rect(Rect::sized(at.x + left, at.y - 0.55 * h, w, 1.1 * h), WALLS);
    item.draw_rect(Rect::sized(at.x - 0.55 * w, at.y - 0.25 * h, 1.1 * w, 0.8 * h), WALLS);
    item.draw_circle(at + Vec2{0, 0.25 * h}, 0.45 * w, DARK.with_alpha(0.9F));
}

void draw_gate_level(Item& item, Vec2 at, const GateLook& gate, double size) {
    if (gate.level <= 0) return;
    draw_plate(item, at, text::filled("ур. %d", gate.level), size,
               {0.3, 1.2, 0.95, {0.16F, 0.1F, 0.05F, 0.8F}, Colour::hex("ffe7a8")});
}

void draw_gate_tag(Item& item, Vec2 at, const GateLook& gate, double size) {
    const std::string text = text::filled("[%s]", gate.tag);
    draw_plate(item, at, text, size,
               {0.35, 1.25, 0.98, {0.06F, 0.05F, 0.05F, 0.85F}, gate.colour.lightened(0.25F)});
    const double width = UI::font_body.width(text, size) + 0.7 * size;
    item.draw_rect(Rect::sized(at.x - width / 2, at.y + 1.13 * size, width, 0.12 * size), gate.colour);
}

MapGates::MapGates(const MapStage& stage) : stage_(stage), item_(&stage.layers.badges) {
    if (!stage.land.is_ring) return;
    for (const WaterLine& line : stage.land.kingdom.terrain().lines())
        for (const Bridge& bridge : line.bridges)
            if (bridge.kind) gates_.emplace_back().bridge = &bridge;
}

MapGates::~MapGates() = default;

void MapGates::update(const MapFrame& frame) {
    item_.set_visible(!frame.is_far());
    for (Gate& gate : gates_) {
        for (Building& building : gate.buildings) building.foot.set_visible(!frame.is_far());
        if (gate.painted) gate.painted->set_visible(!frame.is_far());
    }
    if (frame.is_far() || !frame.has_pictures) return;
    if (frame.paint ? !views_ : views_.has_value()) {
        views_ = frame.paint ? std::optional<GateViews>(std::in_place) : std::nullopt;
        for (Gate& gate : gates_) {
            gate.buildings.clear();
            gate.is_in_ground = frame.paint && frame.paint->has_gate(*gate.bridge);
            gate.painted =
                views_ ? PaintedGate::of(stage_, *views_, *gate.bridge, gate.is_in_ground) : nullptr;
            gate.is_drawn = false;
        }
    }
    const double passed = frame.t - std::exchange(moved_at_, frame.t);
    for (Gate& gate : gates_)
        if (gate.painted) gate.painted->pass(passed);
    if (!frame.is_new) return;
    for (Gate& gate : gates_) {
        if (!frame.view.grown(BESIDE_SCREEN).contains(gate.bridge->p * stage_.land.tile)) continue;
        GateLook look = gate_look(stage_.land.game, *gate.bridge, stage_.objects.find(gate.bridge->id));
        if (!std::exchange(gate.is_drawn, true) || look != gate.look) {
            gate.look = std::move(look);
            draw(gate);
        }
        stage_.places.take(sign_area(gate), FramePlaces::badge);
    }
    add_names(frame);
}

Item* MapGates::room(Vec2 at) {
    for (Gate& gate : gates_)
        if (Item* const room = gate.painted ? gate.painted->room(at) : nullptr) return room;
    return nullptr;
}

/// In cells.
Vec2 MapGates::badge_cell(const Gate& gate) const {
    const GateLook& look = gate.look;
    const auto above = !views_             ? std::nullopt
                       : gate.is_in_ground ? views_->ground_badge_point(look.p)
                                           : views_->badge_point(look.kind, look.p, look.a, look.b);
    return above.value_or(look.p - Vec2{0, look.kind == GateKind::bridge2 ? 3.4 : 3.6});
}

/// Armies pass a bridge between its towers, and a gate without painted sides before it.
void MapGates::draw_plain(Gate& gate) {
    const double tile = stage_.land.tile;
    gate.buildings.clear();
    const auto build = [&](Vec2 foot, auto draw) {
        Building& building = gate.buildings.emplace_back(Building{Item(&stage_.layers.objects)});
        building.foot.set_position(foot * tile);
        building.walls.set_position(-foot * tile);
        draw(building.walls);
    };
    if (gate.look.kind == GateKind::bridge2 && map_picture(picture_name(gate.look.kind)))
        for (const Vec2 foot : GateViews::bridge_towers(gate.look.a, gate.look.b))
            build(foot, [&](Item& item) {
                draw_bridge_tower(item, gate.look, foot, tile, views_ ? &stage_.land : nullptr);
            });
    else
        build(gate.look.p - Vec2{0, GatePassage::BACK},
              [&](Item& item) { draw_gate(item, gate.look, tile); });
}

/// What its disc and the plates under it cover, in map pixels.
Rect MapGates::sign_area(const Gate& gate) const {
    const double half = 0.9 * stage_.land.tile;
    const Vec2 badge = badge_cell(gate) * stage_.land.tile;
    return Rect{-half, -half, half, half + (gate.look.is_held() ? 75 : 40)}.moved(badge);
}

void MapGates::draw(Gate& gate) {
    const double tile = stage_.land.tile;
    if (gate.painted)
        gate.painted->draw(gate.look);
    else
        draw_plain(gate);

    gate.sign.set_parent(&item_);
    gate.sign.clear();
    const Vec2 badge = badge_cell(gate) * tile, below = badge + Vec2{0, 0.95 * tile};
    draw_gate_icon(gate.sign, badge, 0.75 * tile, gate.look.kind);
    draw_gate_level(gate.sign, below, gate.look, 30);
    if (gate.look.is_held()) draw_gate_tag(gate.sign, below + Vec2{0, 38}, gate.look, 26);
}

void MapGates::add_names(const MapFrame& frame) {
    const MapLand& land = stage_.land;
    int number = 0;
    for (const WaterLine& line : land.kingdom.terrain().lines())
        for (const Bridge& bridge : line.bridges) {
            ++number;
            const Vec2 at = bridge.p * land.tile;
            if ((!line.ridge && !bridge.kind) || !frame.view.grown(200).contains(at) ||
                !rules::is_revealed(land.game, bridge.p))
                continue;
            stage_.labels.add(MapLabels::Text{
                .key = MapLabels::key_of({}, 2) + (std::uint64_t{1} << 40) * number,
                .at = at + Vec2{0, frame.paint && bridge.kind && line.ridge ? 1.5 * land.tile : 30},
                .text = bridge.kind ? gate_name(*bridge.kind) : "Перевал",
                .size = frame.label_size(),
                .colour = Colour::hex("ffe7a8"),
                .priority = 1});
        }
}
